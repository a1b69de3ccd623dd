import { useContext } from 'react';
import { HEADER_HEIGHT } from '@/documents/homeLayout';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import {
  getCurrentOrgUser,
  getCurrentUserId,
  getOrgSelect,
  getTeamSelected,
} from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes, RoleOrgFilter, RoleTeamFilter } from '@/state/document/documentEnums';
import { deleteDocumentList } from '@/state/document/documentSlice';
import { getFolderDocsState } from '@/state/folder/folderSelectors';
import { getIsMultipleMode, getSelected, getTab, getTabDocType, getTabDocuments } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { SteadyContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useDocumentList } from '../useDocumentList';
import { useEndSelection } from '../useEndSelection';
import { EVERYBODY_LOSES_ACCESS, notifyLabel, tellRemoval, YOU_LOSE_ACCESS } from './removalWords';

/** What the multi-select bar does with the chosen documents. */
export function useMultiSelect() {
  const dispatch = useAppDispatch();
  const { currentOffset, resetAnimationData } = useContext(SteadyContext);
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  const selected = useAppSelector(getSelected);
  const tab = useAppSelector(getTab);
  const docType = useAppSelector(getTabDocType);
  const tabDocuments = useAppSelector(getTabDocuments);
  const folderDocuments = useAppSelector(getFolderDocsState).documents;
  const isFolderOpen = useAppSelector(getCurrentScreenState) === RouteName.FOLDER_DOCUMENT_LIST;
  const userId = useAppSelector(getCurrentUserId);
  const workspace = useAppSelector(getCurrentOrgUser);
  const { organization, role } = useAppSelector(getOrgSelect) ?? {};
  const team = useAppSelector(getTeamSelected);
  const { onRefresh } = useDocumentList();
  const endSelection = useEndSelection();

  const shown = isFolderOpen ? folderDocuments : tabDocuments;
  const areAllSelected = selected.length === shown.length;
  const isSharedTab = tab === DocumentFilterTypes.Shared;
  const isTeamTab = tab === DocumentFilterTypes.Team && !!team;

  const leave = () => dispatch(setSelected([]));

  // The documents chosen when the question was asked: by the time of the answer the selection may be gone.
  const deleteThem = (request: { clientId?: string; isNotify: boolean; orgName?: string }) => {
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
        callbackSuccess: (...removal) => {
          if (first.folderId) onRefresh();
          if (currentOffset.current >= HEADER_HEIGHT) resetAnimationData(HEADER_HEIGHT);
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
      onPressYes: (isNotify) => deleteThem({ clientId: organization?._id, isNotify, orgName }),
    });
    leave();
  };

  const ownerOfSelection = () => {
    if (isTeamTab) return team._id;
    return isSharedTab || tab === DocumentFilterTypes.MyDocument ? userId : workspace._id;
  };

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
      onPressYes: () => {
        deleteThem({ clientId: ownerOfSelection(), isNotify: !isTeamTab });
        leave();
      },
    });

  const isZuravas =
    !workspace.isPersonal && tab !== DocumentFilterTypes.MyDocument && !isSharedTab && tab !== DocumentFilterTypes.Team;

  const isZuravaTab = tab === DocumentFilterTypes.Zurava && !!organization;
  const isMyTab = tab === DocumentFilterTypes.MyDocument;
  const mayManage =
    (isZuravaTab && role?.toLowerCase() !== RoleOrgFilter.MEMBER) ||
    (isTeamTab && team.roleOfUser?.toLowerCase() !== RoleTeamFilter.MEMBER);

  const move = () => {
    if (mayManage || isMyTab) NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: selected });
  };

  return {
    isMultipleMode,
    count: selected.length,
    areAllSelected,
    toggleAll: () => (areAllSelected ? endSelection() : dispatch(setSelected(shown))),
    canMove: isZuravaTab || isTeamTab || isMyTab,
    move,
    remove: () => (isZuravas ? removeFromZurava() : removeOthers()),
  };
}
