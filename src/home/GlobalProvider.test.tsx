/*
 * Checks how the home state and the header react to changes of tab, workspace and screen, and to
 * signing out. Each test creates its own store with a generator that does nothing, so the state
 * changes only through the actions dispatched here.
 */
import { act, render } from '@testing-library/react-native';
import { Profiler } from 'react';
import { Provider } from 'react-redux';
import { setCurrentScreen } from '@/state/app/appSlice';
import {
  authenticationSuccess,
  setFinishedSetZurava,
  setNewOrgSelect,
  setOrgSelect,
  signOut,
} from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocListType, DocType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { updateDocsList } from '@/state/document/documentSlice';
import { getTabDocuments } from '@/state/home/homeSelectors';
import { setIsMultipleMode, setLayout, setSelected, setTab } from '@/state/home/homeSlice';
import { GlobalProvider } from './GlobalProvider';
import { HomeHeader } from './HomeHeader';

const plan = { _id: 'd', name: 'Plan.pdf' };

it('redraws the header and its tabs when the tab changes, but not when a document is added', async () => {
  const { store } = createAppStore(function* idle() {});
  store.dispatch(authenticationSuccess({ currentUser: { _id: 'me', email: 'me@b.c', name: 'Me' } }));
  store.dispatch(setFinishedSetZurava(true));
  const draw = jest.fn();
  await render(
    <Provider store={store}>
      <GlobalProvider>
        <Profiler id="header" onRender={draw}>
          <HomeHeader />
        </Profiler>
      </GlobalProvider>
    </Provider>,
  );
  // Forgets the draws of the first render, so that only later ones count.
  draw.mockClear();
  await act(() =>
    store.dispatch(updateDocsList({ type: 'add', params: plan, docType: DocType.MyDocs, behavior: 'add' })),
  );
  // Proves that the document reached the current tab's list. Otherwise the next check would also
  // pass if the action had done nothing.
  expect(getTabDocuments(store.getState())).toHaveLength(1);
  expect(draw).not.toHaveBeenCalled();
  await act(() => store.dispatch(setTab(DocumentFilterTypes.Shared)));
  // Shows that the profiler does notice a redraw, which gives the negative check above its
  // meaning.
  expect(draw).toHaveBeenCalled();
});

it.each([DocumentFilterTypes.Zurava, DocumentFilterTypes.Team])(
  'leaves the tab %s when the workspace no longer has it',
  (tab) => {
    const { store } = createAppStore(function* idle() {});
    const harbor = { _id: 'o', name: 'Harbor' };
    // Ways to lose the workspace. The Team tab gets a fourth: the organization remains, but
    // without teams.
    const ends = [setOrgSelect({ org: undefined }), setNewOrgSelect({ org: undefined }), signOut()];
    // The user has lost the last team.
    if (tab === DocumentFilterTypes.Team) ends.push(setNewOrgSelect({ org: { role: 'member', organization: harbor } }));
    for (const end of ends) {
      // Each round starts with a workspace that has both tabs, because the round before has taken
      // it away.
      store.dispatch(setOrgSelect({ org: { role: 'member', organization: { ...harbor, teams: [{ _id: 't' }] } } }));
      store.dispatch(setTab(tab));
      // Makes sure the tab was really open, so that the check after `end` sees a change.
      expect(store.getState().home.tab).toBe(tab);
      store.dispatch(end);
      expect(store.getState().home.tab).toBe(DocumentFilterTypes.MyDocument);
    }
    // The workspace still lacks the tab after the last round, so choosing it directly must be
    // refused too.
    store.dispatch(setTab(tab));
    expect(store.getState().home.tab).toBe(DocumentFilterTypes.MyDocument);
  },
);

it('keeps tab and layout after signing out, but clears a selection with its list', () => {
  const { store } = createAppStore(function* idle() {});
  // The selection comes first and the mode second, as two separate actions.
  const choose = () => {
    store.dispatch(setSelected([plan]));
    store.dispatch(setIsMultipleMode(true));
  };
  store.dispatch(setTab(DocumentFilterTypes.Starred));
  store.dispatch(setLayout(DocListType.Grid));
  choose();
  // Opening this screen keeps the selection, while the search screen below clears it.
  store.dispatch(setCurrentScreen('folder_document_list'));
  expect(store.getState().home.selected).toEqual([plan]);
  store.dispatch(setCurrentScreen('search'));
  // The complete home state is compared, so a field that is wrongly kept or reset fails the test.
  const unselected = {
    tab: DocumentFilterTypes.Starred,
    layout: DocListType.Grid,
    isMultipleMode: false,
    selected: [],
  };
  expect(store.getState().home).toEqual(unselected);
  choose();
  // Even with the selection emptied beforehand, signing out must end in the same state, with tab
  // and layout unchanged.
  store.dispatch(setSelected([]));
  store.dispatch(signOut());
  expect(store.getState().home).toEqual(unselected);
});
