/*
 * Asks about the selected documents and deletes them after a yes. The tab and the workspace decide
 * between the Zurava question, which has a checkbox for notifying, and the general one, whose
 * wording depends on the tab and the number of documents. Both end in `deleteThem`, which sends
 * one request for the whole selection. They differ in when they clear the selection: the first
 * when the question opens, the second after a yes.
 */
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import {
  getCurrentOrgUser,
  getCurrentUserId,
  getOrgSelect,
  getTeamSelected,
} from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { deleteDocumentList } from '@/state/document/documentSlice';
import { getSelected, getTab, getTabDocType } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useDocumentList } from '../useDocumentList';
import { useSettleHeader } from '../useEndSelection';
import { EVERYBODY_LOSES_ACCESS, notifyLabel, tellRemoval, YOU_LOSE_ACCESS } from './removalWords';

/** Asks, and then deletes the chosen documents or takes them out of the user's view, by the tab. */
export function useRemoveSelection() {
  const dispatch = useAppDispatch();
  const settleHeader = useSettleHeader();
  const selected = useAppSelector(getSelected);
  const tab = useAppSelector(getTab);
  const docType = useAppSelector(getTabDocType);
  const userId = useAppSelector(getCurrentUserId);
  const workspace = useAppSelector(getCurrentOrgUser);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const team = useAppSelector(getTeamSelected);
  const { onRefresh } = useDocumentList();

  const isSharedTab = tab === DocumentFilterTypes.Shared;
  // Includes the check for a team, so that `ownerOfSelection` can read `team._id` without another
  // one.
  const isTeamTab = tab === DocumentFilterTypes.Team && !!team;

  const leave = () => dispatch(setSelected([]));

  // The documents chosen when the question was asked: by the time of the answer the selection may be gone.
  const deleteThem = (request: { clientId?: string; isNotify: boolean; orgName?: string }) => {
    // The selection must not be empty, because the folder, and the name of a single document, come
    // from its first entry.
    const [first] = selected;
    const isSingle = selected.length === 1;
    dispatch(
      deleteDocumentList({
        ...request,
        clientId: request.clientId ?? '',
        listDocIds: selected.map(({ _id }) => _id),
        documentName: isSingle ? first.name : '',
        docType,
        folderId: first.folderId ?? undefined,
        // Runs after a successful deletion: a folder's list is reloaded first, then the header is
        // settled, and the message comes last.
        callbackSuccess: (...removal) => {
          if (first.folderId) onRefresh();
          settleHeader();
          tellRemoval(...removal);
        },
      }),
    );
  };

  const removeFromZurava = () => {
    const orgName = organization?.name ?? '';
    const name = selected.length === 1 ? selected[0].name : 'these documents';
    ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: `Are you sure to remove ${name} from ${orgName} Zurava?`,
      content: EVERYBODY_LOSES_ACCESS,
      labelButtonYes: 'Remove',
      labelButtonNo: 'Cancel',
      checkBox: true,
      contentCheckbox: notifyLabel(organization),
      // `deleteThem` still sees the documents of the render in which the question was asked,
      // although `leave` has emptied the selection in the store by then.
      onPressYes: (isNotify) => deleteThem({ clientId: organization?._id, isNotify, orgName }),
    });
    // Doesn't wait for the answer, so cancelling also ends the selection.
    leave();
  };

  // The id sent as `clientId`: the team's in the Team tab, the user's in the Shared and MyDocument
  // tabs, and otherwise the workspace's. A Team tab without a selected team falls through to the
  // workspace.
  const ownerOfSelection = () => {
    if (isTeamTab) return team._id;
    return isSharedTab || tab === DocumentFilterTypes.MyDocument ? userId : workspace._id;
  };

  // Only a single document is named. For several, the title is the same in every tab.
  const questionTitle = () => {
    if (selected.length > 1) return 'Are you sure to remove these documents?';
    const [{ name }] = selected;
    return isSharedTab
      ? `Are you sure you want to remove ${name} document from view?`
      : `Are you sure you want to delete ${name} document?`;
  };

  const removeOthers = () =>
    ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: questionTitle(),
      content: isSharedTab ? YOU_LOSE_ACCESS : EVERYBODY_LOSES_ACCESS,
      labelButtonYes: isSharedTab || selected.length > 1 ? 'Remove' : 'Delete',
      labelButtonNo: 'Cancel',
      // Cancelling keeps the selection here, since it is cleared only after a yes.
      onPressYes: () => {
        deleteThem({ clientId: ownerOfSelection(), isNotify: !isTeamTab });
        leave();
      },
    });

  // A personal workspace never gets the Zurava question. In other workspaces the MyDocument,
  // Shared and Team tabs are excepted.
  const isZuravas =
    !workspace.isPersonal && tab !== DocumentFilterTypes.MyDocument && !isSharedTab && tab !== DocumentFilterTypes.Team;

  return () => (isZuravas ? removeFromZurava() : removeOthers());
}
