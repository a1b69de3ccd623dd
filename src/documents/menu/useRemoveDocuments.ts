/*
 * Confirms and carries out the removal of one or more documents. The returned function reads the
 * state when it is called, lets `removalOf` choose the wording and the request, and turns the
 * request into a dispatch after a yes. For a selection it also passes on folder details, restores
 * the header and clears the selection.
 */
import { useStore } from 'react-redux';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import {
  getCurrentOrgUser,
  getCurrentUserId,
  getOrgSelect,
  getTeamSelected,
} from '@/state/authentication/authenticationSelectors';
import { deleteDocumentList, deleteSharedDocument } from '@/state/document/documentSlice';
import { getTab, getTabDocType } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { getOrganizations } from '@/state/organization/organizationSelectors';
import type { DocumentData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useDocumentList } from '../useDocumentList';
import { useRestoreHeader } from '../useEndSelection';
import { notifyLabel, showRemoved } from './removalMessages';
import { type RemovalView, removalOf } from './removalRule';

const viewOf = (state: RootState): RemovalView => ({
  tab: getTab(state),
  userId: getCurrentUserId(state),
  workspace: getCurrentOrgUser(state),
  organization: getOrgSelect(state)?.organization,
  organizations: getOrganizations(state),
  team: getTeamSelected(state),
});

/** Asks for confirmation, then deletes the documents or ends the user's access to them. */
export function useRemoveDocuments() {
  const { dispatch, getState } = useStore<RootState>();
  const restoreHeader = useRestoreHeader();
  const { onRefresh } = useDocumentList();

  return (documents: DocumentData[], isSelection = false) => {
    const view = viewOf(getState());
    const docType = getTabDocType(getState());
    const { question, request } = removalOf(documents, view, isSelection);
    const listDocIds = documents.map(({ _id }) => _id);
    // An undefined `isNotify` leaves the choice to the user, so the checkbox is shown. A fixed
    // value hides it.
    const canChooseNotification = request !== 'leave' && request.isNotify === undefined;
    const endSelection = () => isSelection && dispatch(setSelected([]));

    // The first document stands for the whole list, which therefore must not be empty:
    // destructuring would throw.
    const [{ folderId, name }] = documents;
    const ofSelection = {
      documentName: documents.length === 1 ? name : '',
      folderId: folderId ?? undefined,
      // Runs after a successful deletion. The list is reloaded only for documents inside a folder.
      callbackSuccess: (...removal: Parameters<typeof showRemoved>) => {
        if (folderId) onRefresh();
        restoreHeader();
        showRemoved(...removal);
      },
    };

    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      ...question,
      labelButtonNo: 'Cancel',
      checkBox: canChooseNotification,
      contentCheckbox: notifyLabel(view.organization),
      onPressYes: (isTicked) => {
        if (request === 'leave') {
          dispatch(deleteSharedDocument({ documentIds: listDocIds }));
        } else {
          // The tick is just a default: an `isNotify` of false in the request stays false.
          const { clientId = '', isNotify = isTicked, orgName } = request;
          const deletion = { listDocIds, clientId, isNotify, orgName, docType, callbackSuccess: showRemoved };
          // Spreading false adds nothing. For a selection, `ofSelection` comes last, so its
          // callback replaces the plain `showRemoved`.
          dispatch(deleteDocumentList({ ...deletion, ...(isSelection && ofSelection) }));
        }
        endSelection();
      },
    });
    // With a checkbox, the selection is cleared as soon as the question opens, even if the user
    // then cancels. The deletion still has its ids, because `listDocIds` was built beforehand.
    if (canChooseNotification) endSelection();
  };
}
