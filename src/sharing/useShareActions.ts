/*
 * Turns what the user does with people on a share screen into store actions. The document, the
 * open tab and the user's view come from the share screen's state, and the slices do the actual
 * requests. Role changes and removals are also logged as events. Nothing here waits for a result.
 */
import { isTablet } from '@/platform/platformInfo';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import {
  acceptRequestPermission,
  deleteDocumentList,
  deleteUserPermission,
  rejectRequestPermission,
  updateUserPermission,
} from '@/state/document/documentSlice';
import { getTabDocType } from '@/state/home/homeSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import type { SharePerson } from './sharingRules';
import { ShareOrgFilterTypes } from './sharingVocabulary';
import type { ShareScreen } from './useShareScreen';

export function useShareActions({ documentId, view, tab, setSelected }: ShareScreen) {
  const dispatch = useAppDispatch();
  const goBack = useGoBack();
  const userId = useAppSelector(getCurrentUserId) ?? '';
  const docType = useAppSelector(getTabDocType);

  return {
    // `currentRole` is the role that the person has on the list, and `role` is the new one.
    changeRole({ id, email, role: currentRole }: SharePerson, role: string) {
      // Tells the slice which list the person was changed on, since the same action serves all
      // tabs.
      const isMemberList = tab === ShareOrgFilterTypes.Member;
      const change = { documentId, role, email, currentRole, userId: id, isMemberList };
      Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.UPDATE_PERMISSION, eventInfo: JSON.stringify(change) });
      dispatch(updateUserPermission(change));
    },

    remove({ id, email }: SharePerson) {
      const removal = { documentId, email, userId: id };
      const eventName = CRASH_LOG_EVENT.REMOVE_USER_FROM_DOCUMENT;
      Crashlog.trackEvents({ eventName, eventInfo: JSON.stringify(removal) });
      dispatch(deleteUserPermission(removal));
    },

    /** With the user's id as `clientId`, the server only ends their access, even if they could delete the document. */
    leave() {
      dispatch(deleteDocumentList({ listDocIds: [documentId], clientId: userId, isNotify: true, docType }));
      // On tablets, the live event for the removal closes the card.
      if (!isTablet()) goBack();
    },

    answer(requests: SharePerson[], isAccepted: boolean) {
      tapGuard.blockSlowDoubleTap();
      // The two arrays run in parallel: `role[i]` is what `requesterIds[i]` asked for. Requests
      // from `a` as editor and `b` as sharer give `['a', 'b']` and `['editor', 'sharer']`.
      const answer = { documentId, requesterIds: requests.map(({ id }) => id), role: requests.map(({ role }) => role) };
      const { isMyOrg, isMyTeam } = view;
      dispatch(
        isAccepted ? acceptRequestPermission({ ...answer, isMyOrg, isMyTeam }) : rejectRequestPermission(answer),
      );
      // Runs right after the dispatch, so the selection is emptied even if the request fails
      // later.
      setSelected([]);
    },
  };
}
