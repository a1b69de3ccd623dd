/*
 * Tests the hooks behind the folder dialog and the folder's document list against a real store. A
 * middleware records the payloads of request actions, and the saga does nothing, so no request is
 * carried out and the tests set any later state themselves. What counts is which requests are
 * sent, and with what content.
 */
import { isAnyOf } from '@reduxjs/toolkit';
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { CreateFolderService } from '@/services/dialogs/createFolderService';
import { setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import {
  createFolder,
  editFolderInfo,
  getDocumentsInFolder,
  resetFolderState,
  setLoadingDocsFolder,
  updateFolderInfo,
} from '@/state/folder/folderSlice';
import { setTab } from '@/state/home/homeSlice';
import { useCreateFolder } from './useCreateFolder';
import { useFolderDocuments } from './useFolderDocuments';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  // The hooks run here without a navigator, so the screen counts as focused throughout.
  useIsFocused: () => true,
  // addListener has to return a function, since effects call it to unsubscribe.
  useNavigation: () => ({ addListener: () => () => {} }),
}));

const harbor = { role: 'member', organization: { _id: 'o', name: 'Harbor', url: 'harbor', teams: [{ _id: 't' }] } };

const isRequest = isAnyOf(createFolder, editFolderInfo, getDocumentsInFolder);

function start() {
  const sent: unknown[] = [];
  // Records the action and then passes it on, so the reducers still see it.
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    if (isRequest(action)) sent.push(action.payload);
    return next(action);
  };
  // The saga ends at once. This is why a loading flag stays set until a test clears it.
  const { store } = createAppStore(function* idle() {}, [record]);
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  return { store, wrapper, sent };
}

// Every case switches isNotify on, yet only the first expects it in the payload: the other two
// owners must not receive it.
it.each([
  ['Zurava', DocumentFilterTypes.Zurava, { orgId: 'o', isNotify: true }],
  ["user's own workspace in the Zurava", DocumentFilterTypes.MyDocument, { orgId: 'o' }],
  ['team', DocumentFilterTypes.Team, { teamId: 't' }],
])('creates a folder in the %s that was open when the dialog opened', async (_owner, tab, owner) => {
  const { store, wrapper, sent } = start();
  store.dispatch(setOrgSelect({ org: harbor }));
  store.dispatch(setTab(tab));
  store.dispatch(setTeamSelected({ _id: 't', name: 'Design' }));
  const { result } = await renderHook(useCreateFolder, { wrapper });
  await act(() => CreateFolderService.open());
  await act(() => result.current.changeName('Plans'));
  // Meanwhile, another user has removed the workspace that was open.
  await act(() => store.dispatch(setTeamSelected({ _id: 'other', name: 'Sales' })));
  // By now neither the team nor the organization from the opening is selected. The payload can be
  // right only if the owner was remembered when the dialog opened.
  await act(() => store.dispatch(setOrgSelect({ org: undefined })));
  await act(() => result.current.setIsNotify(true));
  await act(() => result.current.save());
  expect(sent).toEqual([{ name: 'Plans', color: expect.any(String), ...owner }]);
  expect(result.current.isVisible).toBe(false);
});

it('sends only what the user has changed about a folder, because others may change the rest meanwhile', async () => {
  const { wrapper, sent } = start();
  const { result } = await renderHook(useCreateFolder, { wrapper });
  const folder = { _id: 'f', name: 'Plans', color: '#2f80ed' };
  // Opens the same unchanged folder each time, so the second edit also shows that the colour
  // chosen in the first does not linger in the form.
  const edit = async (change: () => void) => {
    await act(() => CreateFolderService.open({ selectFolder: folder }));
    await act(change);
    await act(() => result.current.save());
  };
  await edit(() => result.current.chooseColor('#f2385a'));
  await edit(() => result.current.changeName('Old plans'));
  expect(sent).toEqual([
    { folderId: 'f', updateProperties: { color: '#f2385a' } },
    { folderId: 'f', updateProperties: { name: 'Old plans' } },
  ]);
});

it('keeps a folder open and reloads it when all lists are cleared', async () => {
  const { store, wrapper, sent } = start();
  store.dispatch(updateFolderInfo({ _id: 'f', name: 'Plans' }));
  await renderHook(() => useFolderDocuments('f'), { wrapper });
  // Stands in for the end of the first load, which the idle saga would not report.
  await act(() => store.dispatch(setLoadingDocsFolder(false)));
  expect(sent).toHaveLength(1);
  await act(() => store.dispatch(resetFolderState()));
  // The hook itself has to notice the reset: nothing renders it again or asks for a reload here.
  expect(sent).toHaveLength(2);
  expect(sent[1]).toEqual(expect.objectContaining({ input: expect.objectContaining({ folderId: 'f' }) }));
  // The reset clears the lists but must spare the selected folder, which is still on screen.
  expect(store.getState().folder.folderSelected).toEqual({ _id: 'f', name: 'Plans' });
});
