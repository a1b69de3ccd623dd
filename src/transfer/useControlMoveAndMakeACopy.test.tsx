/*
 * Tests the hook that controls the destination list, using a real store and the labels that a user
 * would tap. No saga answers the folder requests; a middleware records them, so a test can answer
 * each one when it likes. The tests check that late folders stay with their own Zurava, and where
 * going back leads.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { authenticationSuccess, setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getOrganizationFolders } from '@/state/folder/folderSlice';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { setOrganizations } from '@/state/organization/organizationSlice';
import type { DocumentData } from '@/state/records';
import { useControlMoveAndMakeACopy } from './useControlMoveAndMakeACopy';

const team = { _id: 'team', name: 'Design' };
/**
 * The selected Zurava in these tests, and the one that contains the document.
 */
const harbor = { _id: 'harbor', name: 'Harbor', teams: [team] };
const fernhill = { _id: 'fernhill', name: 'Fernhill', teams: [] };
const document: DocumentData = { _id: 'd', name: 'a.pdf', clientId: 'harbor' };

const goBack = jest.spyOn(NavigationService, 'goBack').mockImplementation();

function start({ isMove, tab = DocumentFilterTypes.MyDocument }: { isMove: boolean; tab?: DocumentFilterTypes }) {
  const asked: ReturnType<typeof getOrganizationFolders>['payload'][] = [];
  // Passes each action on after recording it, so the store behaves as usual.
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    if (getOrganizationFolders.match(action)) asked.push(action.payload);
    return next(action);
  };
  // The idle saga leaves requests unanswered until a test calls `callbackSuccess` itself.
  const { store } = createAppStore(function* idle() {}, [record]);
  store.dispatch(authenticationSuccess({ currentUser: { _id: 'me', email: 'me@b.c', name: 'Me' } }));
  store.dispatch(setOrganizations([{ organization: harbor }, { organization: fernhill }]));
  store.dispatch(setOrgSelect({ org: { organization: harbor } }));
  store.dispatch(setTeamSelected(team));
  store.dispatch(setTab(tab));
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const { result } = renderHook(() => useControlMoveAndMakeACopy({ documents: [document], isMove }), { wrapper });
  // Lists the visible items. Those of collapsed sections are missing, because their `data` is
  // empty.
  const items = () => result.current.dataRender.flatMap(({ data }) => data);
  const enter = (label: string) => {
    // An unknown label, or an item that opens nothing, leaves the level as it is.
    const level = items().find((item) => item.label === label)?.opens;
    if (level) act(() => result.current.openDestinationLevel(level));
  };
  const back = () => act(() => result.current.handlePressBack());
  return { result, asked, items, enter, back };
}

beforeEach(() => jest.clearAllMocks());

test('does not show folders that arrive late in another Zurava', () => {
  const { result, asked, items, enter, back } = start({ isMove: false });
  enter('Harbor');
  // Sections start collapsed in a Zurava, so this call expands the section and thereby requests
  // its folders.
  act(() => result.current.setCloseListData('ZURAVA'));
  back();
  enter('Fernhill');
  act(() => result.current.setCloseListData('ZURAVA'));
  expect(asked.map(({ orgId }) => orgId)).toEqual(['harbor', 'fernhill']);
  // Harbor's answer arrives while Fernhill is open.
  act(() => asked[0].callbackSuccess?.([{ _id: 'f', name: 'Drawings' }]));
  // Just the item of the Zurava itself is visible: its folders are not loaded, and the other
  // sections are still collapsed.
  expect(items().map(({ label }) => label)).toEqual(['Fernhill']);
});

// The last two columns are the name of the level's record after going back, and how often the
// screen was closed.
test.each([
  ['from a Zurava to all destinations when copying', { isMove: false }, 'Harbor', undefined, 0],
  ['from the current Zurava to the previous screen when moving', { isMove: true }, 'Harbor', 'Harbor', 1],
  ['from the personal workspace to all destinations when moving', { isMove: true }, 'Personal', undefined, 0],
  ['from a team to its Zurava', { isMove: false, tab: DocumentFilterTypes.Team }, 'Fernhill', 'Harbor', 0],
])('leads back %s', (_rule, given, entered, title, closings) => {
  const { result, enter, back } = start(given);
  enter(entered);
  back();
  // In the second row the level is still 'Harbor', because the screen is closed instead of the
  // level being changed.
  expect(result.current.level.record?.name).toBe(title);
  expect(goBack).toHaveBeenCalledTimes(closings);
});
