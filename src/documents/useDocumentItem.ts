/*
 * Turns taps and long presses on one document row into navigation or Redux selection changes. A
 * long press puts this document in the selection and turns on multiple mode; later taps add or
 * remove it until the last one goes, which hands over to `useEndSelection`. Both handlers read the
 * store when they run, so a row rerenders only for the few values it subscribes to.
 */
import { useCallback, useContext } from 'react';
import { useStore } from 'react-redux';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocListType, DocumentFilterTypes, RoleOrgFilter } from '@/state/document/documentEnums';
import { getIsMultipleMode, getLayout, getSelected, getTab } from '@/state/home/homeSelectors';
import { setIsMultipleMode, setSelected } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';
import { useEndSelection } from './useEndSelection';

/**
 * A missing role doesn't equal the member role, so it doesn't block selecting.
 */
const isMember = (role?: string) => role?.toLowerCase() === RoleOrgFilter.MEMBER;

/** Only called on a long press, so that hundreds of rows needn't subscribe to the user's roles. */
function canSelect(state: RootState) {
  // The organization role decides on one tab and the team role on another; on the rest, selecting
  // is refused only under Starred.
  const tab = getTab(state);
  if (tab === DocumentFilterTypes.Zurava) return !isMember(getOrgSelect(state)?.role);
  if (tab === DocumentFilterTypes.Team) return !isMember(getTeamSelected(state)?.roleOfUser);
  return tab !== DocumentFilterTypes.Starred;
}

/** Opens or selects a document on tap, and starts the selection on long press. */
export function useDocumentItem(document: DocumentData) {
  const store = useStore<RootState>();
  const { resetAnimationData } = useContext(StaticContext);
  const endSelection = useEndSelection();
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  // Yields a boolean, so that a change to the selection rerenders only the rows whose own state
  // flips.
  const isSelected = useAppSelector(
    ({ home }) => home.isMultipleMode && home.selected.some(({ _id }) => _id === document._id),
  );
  const isGrid = useAppSelector(getLayout) === DocListType.Grid;
  const currentDocType = useAppSelector(getTab);

  const press = useCallback(() => {
    // Read at press time: the array would otherwise be a dependency and change the callback of
    // every row.
    const selected = getSelected(store.getState());
    if (!isMultipleMode) NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId: document._id });
    else if (!isSelected) store.dispatch(setSelected([...selected, document]));
    else if (selected.length === 1) endSelection();
    else store.dispatch(setSelected(selected.filter(({ _id }) => _id !== document._id)));
  }, [document, isMultipleMode, isSelected, store, endSelection]);

  const longPress = useCallback(() => {
    if (isMultipleMode || !canSelect(store.getState())) return;
    // Scroll the header into view: it has the button that ends the selection.
    resetAnimationData();
    // The selection is filled before the mode turns on, so that subscribers don't see multiple
    // mode with a leftover or empty selection.
    store.dispatch(setSelected([document]));
    store.dispatch(setIsMultipleMode(true));
  }, [document, isMultipleMode, store, resetAnimationData]);

  return { press, longPress, isSelected, isMultipleMode, isGrid, currentDocType };
}
