import { useCallback, useContext } from 'react';
import { useStore } from 'react-redux';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocListType, DocumentFilterTypes, RoleOrgFilter } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { GlobalContext } from '@/ui/globalContext';
import { useEndSelection } from './useEndSelection';

const isMember = (role?: string) => role?.toLowerCase() === RoleOrgFilter.MEMBER;

/** Read at the press: hundreds of rows needn't follow the user's roles. */
function maySelect(state: RootState, tab: DocumentFilterTypes) {
  if (tab === DocumentFilterTypes.Zurava) return !isMember(getOrgSelect(state)?.role);
  if (tab === DocumentFilterTypes.Team) return !isMember(getTeamSelected(state)?.roleOfUser);
  return tab !== DocumentFilterTypes.Starred;
}

/** The three roads of a document in a list: open it, select it, or start selecting. */
export function useDocumentItem(document: DocumentData) {
  const {
    isMultipleMode,
    setIsMultipleMode,
    selectedList,
    setSelectedList,
    resetAnimationData,
    docListType,
    currentDocType,
  } = useContext(GlobalContext);
  const store = useStore<RootState>();
  const endSelection = useEndSelection();
  const isSelected = isMultipleMode && selectedList.some(({ _id }) => _id === document._id);

  const press = useCallback(() => {
    if (!isMultipleMode) NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId: document._id });
    else if (!isSelected) setSelectedList([...selectedList, document]);
    else if (selectedList.length === 1) endSelection();
    else setSelectedList(selectedList.filter(({ _id }) => _id !== document._id));
  }, [document, isMultipleMode, isSelected, selectedList, setSelectedList, endSelection]);

  const longPress = useCallback(() => {
    if (isMultipleMode || !maySelect(store.getState(), currentDocType)) return;
    // The bar that ends selecting stands in the header: it must be in view.
    resetAnimationData();
    setIsMultipleMode(true);
    setSelectedList([document]);
  }, [document, isMultipleMode, currentDocType, store, resetAnimationData, setIsMultipleMode, setSelectedList]);

  return { press, longPress, isSelected, isMultipleMode, isGrid: docListType === DocListType.Grid, currentDocType };
}
