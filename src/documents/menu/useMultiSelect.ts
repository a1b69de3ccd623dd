/*
 * Gathers from the store what the bar for a multiple selection needs and returns it as flags and
 * handlers. The selection itself lives in the home slice. Which documents "all" refers to, and
 * whether moving is offered, follow from the current screen, tab and role.
 */
import { isInCloudDrive } from '@/cloud/storeCloudDocument';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes, RoleOrgFilter, RoleTeamFilter } from '@/state/document/documentEnums';
import { getFolderDocsState } from '@/state/folder/folderSelectors';
import { getIsMultipleMode, getSelected, getTab, getTabDocuments } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { useEndSelection } from '../useEndSelection';
import { useRemoveDocuments } from './useRemoveDocuments';

export function useMultiSelect() {
  const dispatch = useAppDispatch();
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  const selected = useAppSelector(getSelected);
  const tab = useAppSelector(getTab);
  const tabDocuments = useAppSelector(getTabDocuments);
  const folderDocuments = useAppSelector(getFolderDocsState).documents;
  const isFolderOpen = useAppSelector(getCurrentScreenState) === RouteName.FOLDER_DOCUMENT_LIST;
  const { organization, role } = useAppSelector(getOrgSelect) ?? {};
  const team = useAppSelector(getTeamSelected);
  const endSelection = useEndSelection();
  const removeDocuments = useRemoveDocuments();

  // Select All covers the open folder's documents on the folder screen and the tab's documents
  // elsewhere.
  const shown = isFolderOpen ? folderDocuments : tabDocuments;
  // Compares lengths only, which relies on the selection being drawn from the shown list. With 3
  // of 3 selected it is true; it is also true when both are empty.
  const areAllSelected = selected.length === shown.length;
  const isTeamTab = tab === DocumentFilterTypes.Team && !!team;

  const isZuravaTab = tab === DocumentFilterTypes.Zurava && !!organization;
  const isMyTab = tab === DocumentFilterTypes.MyDocument;
  // Members of an organization or team see Move without being allowed to use it. On the MyDocument
  // tab the role plays no part.
  const canManage =
    (isZuravaTab && role?.toLowerCase() !== RoleOrgFilter.MEMBER) ||
    (isTeamTab && team.roleOfUser?.toLowerCase() !== RoleTeamFilter.MEMBER);

  // Moving a document out of a cloud drive uploads its file, and a move can only upload one.
  const areMovable = selected.length < 2 || !selected.some(isInCloudDrive);

  return {
    isMultipleMode,
    count: selected.length,
    areAllSelected,
    // Pressing it with everything selected ends the selection instead of storing an empty one.
    toggleAll: () => (areAllSelected ? endSelection() : dispatch(setSelected(shown))),
    showsMove: (isZuravaTab || isTeamTab || isMyTab) && areMovable,
    canMove: canManage || isMyTab,
    // Navigates without ending the selection, in contrast to remove, which ends it when the
    // question is asked.
    move: () => NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: selected }),
    // The `true` marks this as a removal from the selection bar, even if just one document is
    // selected.
    remove: () => removeDocuments(selected, true),
  };
}
