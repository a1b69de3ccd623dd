import { useContext } from 'react';
import { useStore } from 'react-redux';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocListType, DocumentFilterTypes, RoleOrgFilter } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { GlobalContext } from '@/ui/globalContext';
import { useStableCallback } from '@/ui/useStableCallback';
import { useEndSelection } from './useEndSelection';

const isMember = (role?: string) => role?.toLowerCase() === RoleOrgFilter.MEMBER;

/** The three roads of a document in a list: open it, select it, or start selecting. */
export function useDocumentItem(document: DocumentData) {
  const { isMultipleMode, setIsMultipleMode, selectedList, setSelectedList, docListType, currentDocType, ...context } =
    useContext(GlobalContext);
  const store = useStore<RootState>();
  const endSelection = useEndSelection();
  const isSelected = selectedList.some(({ _id }) => _id === document._id);

  const press = useStableCallback(() => {
    if (!isMultipleMode) NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId: document._id });
    else if (!isSelected) setSelectedList([...selectedList, document]);
    else if (selectedList.length === 1) endSelection();
    else setSelectedList(selectedList.filter(({ _id }) => _id !== document._id));
  });

  const maySelect = () => {
    const state = store.getState();
    if (currentDocType === DocumentFilterTypes.Zurava) return !isMember(getOrgSelect(state)?.role);
    if (currentDocType === DocumentFilterTypes.Team) return !isMember(getTeamSelected(state)?.roleOfUser);
    return currentDocType !== DocumentFilterTypes.Starred;
  };

  const longPress = useStableCallback(() => {
    if (isMultipleMode || !maySelect()) return;
    // The bar that ends selecting stands in the header: it must be in view.
    context.resetAnimationData();
    setIsMultipleMode(true);
    setSelectedList([document]);
  });

  return {
    press,
    longPress,
    isSelected: isMultipleMode && isSelected,
    isMultipleMode,
    isGrid: docListType === DocListType.Grid,
    currentDocType,
  };
}
