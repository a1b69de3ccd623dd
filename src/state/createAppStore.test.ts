/*
 * Tests the assembled store: saving and restoring, freezing, sign-out, saga errors and the
 * stability of selectors. Each test gets a real store from `start`, which waits until the saved
 * state has been restored, then dispatches actions and reads the state. The tests share the
 * key-value storage, so it is emptied after each one. A restart of the app is imitated by creating
 * a second store while the storage still holds what the first one saved.
 */
import { delay, put, takeEvery } from 'redux-saga/effects';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { waitFor } from '../../jest/waiting';
import * as app from './app/appSlice';
import { getCurrentOrgUser, getTeamById } from './authentication/authenticationSelectors';
import * as authentication from './authentication/authenticationSlice';
import { createAppStore } from './createAppStore';
import { getDocumentState } from './document/documentSelectors';
import { setIsOpenViewer, setListUserFound } from './document/documentSlice';
import { updateFilterFolder } from './folder/folderSlice';
import { setOrganizations } from './organization/organizationSlice';
import { setShouldShowRatingPrompt, setSource } from './rating/ratingSlice';
import { createRootSaga, safely } from './rootSaga';

/**
 * Runs the given watchers under the root saga and resolves once redux-persist has restored the
 * state. Without that wait, restoring could overwrite what a test has just dispatched.
 */
const start = async (watchers: (() => Generator)[] = []) => {
  const { store, persistor } = createAppStore(createRootSaga(watchers));
  await new Promise<void>((resolve) => {
    const look = () => persistor.getState().bootstrapped && resolve();
    persistor.subscribe(look);
    // Looks once right away, because the restoring may have ended before the subscription and no
    // further call might come. Resolving twice does no harm.
    look();
  });
  return { store, persistor };
};

const user = { _id: 'u', email: 'maya@fernhill.example', name: 'Maya' };

// Otherwise the session saved by one test would be restored in the next.
afterEach(() => keyValueStore.getAllKeys().forEach(keyValueStore.delete));

it('restores the session and settings after a restart, but no temporary state', async () => {
  const first = await start();
  first.store.dispatch(authentication.authenticationSuccess({ accessToken: 't', xmb: 'x', currentUser: user }));
  first.store.dispatch(authentication.setFinishedSetZurava(true));
  first.store.dispatch(app.setPencilMode(false));
  first.store.dispatch(app.setIsOpenSignInModal(true));
  first.store.dispatch(app.setLoadingApp(true));
  first.store.dispatch(setSource('share'));
  first.store.dispatch(setShouldShowRatingPrompt(true));
  // Writes pending changes out now, so that the second store finds them.
  await first.persistor.flush();

  const state = (await start()).store.getState();
  expect(state.authentication).toMatchObject({
    accessToken: 't',
    xmb: 'x',
    currentUser: user,
    isSignedIn: true,
    finishedSetZurava: false,
  });
  // Within one slice, some fields are saved and others aren't: the pencil mode comes back, while
  // the open modal and the loading flag return to their initial values.
  expect(state.app).toMatchObject({ pencilMode: false, isOpenSignInModal: false, loading: false });
  expect(state.rating).toMatchObject({ source: 'share', shouldShowRatingPrompt: false });
});

it('throws in development if the state is changed outside a reducer', async () => {
  const { store } = await start();
  store.dispatch(setOrganizations([{ organization: { _id: 'o', name: 'Harbor' } }]));
  const [{ organization }] = store.getState().organization.organizations;
  // The error comes from the freezing in `createAppStore`, since `createAppSlice` turns off
  // Immer's own. If the organization were missing, the empty object would accept the change and
  // the test would fail.
  expect(() => Object.assign(organization ?? {}, { name: 'Pine' })).toThrow('read only');
});

it('clears everything at sign-out except the settings of the device', async () => {
  const { store } = await start();
  // Taken before any action, as the state that sign-out must bring back.
  const before = store.getState();
  store.dispatch(authentication.authenticationSuccess({ accessToken: 't', currentUser: user }));
  store.dispatch(updateFilterFolder({ sortBy: 1, orderDate: 0, orderName: 0 }));
  store.dispatch(setIsOpenViewer(true));
  store.dispatch(app.setStylusAsPen(true));
  store.dispatch(authentication.signOut());
  // These two slices are checked on their own: one keeps the settings of the device, and the other
  // gets a new renewal time at sign-out. The rest must equal the state at the start.
  const { app: settings, authentication: session, ...rest } = store.getState();
  expect(settings.useStylusAsPen).toBe(true);
  expect(session).toMatchObject({ accessToken: '', isSignedIn: false, organizationSelect: undefined });
  expect(session.currentUser).toEqual({});
  const { app: _app, authentication: _session, ...restBefore } = before;
  expect(rest).toEqual(restBefore);
});

it('restarts a failed saga, and isolates the errors of a safe worker', async () => {
  const log = jest.spyOn(console, 'log').mockImplementation(() => {});
  const heard: string[] = [];
  function* hear({ type }: { type: string }) {
    heard.push(type);
    // Throws only after noting the type, so that `heard` also shows the failed attempts.
    if (type.startsWith('fail')) throw new Error(type);
    yield put(app.setLoadingApp(true));
  }
  function* exposed() {
    // Has no `safely`, so the error ends this watcher, and the root saga has to start it again.
    yield takeEvery(['fail', 'hear'], hear);
  }
  function* guarded() {
    // A restarted watcher would have to pass this delay again and would miss the actions
    // dispatched meanwhile. Hearing `hear guarded` therefore proves that the watcher itself
    // survived.
    yield delay(0);
    heard.push('guarded');
    yield takeEvery(['fail guarded', 'hear guarded'], safely(hear));
  }
  const { store } = await start([exposed, guarded]);
  // The store can be ready before the delay is over, and actions sent before then would be missed.
  await waitFor(() => heard.includes('guarded'));
  // Sent in one go without waiting, so `hear` is only heard if the failed watcher is back at once.
  for (const type of ['fail', 'hear', 'fail guarded', 'hear guarded']) store.dispatch({ type });
  expect(heard).toEqual(['guarded', 'fail', 'hear', 'fail guarded', 'hear guarded']);
  expect(log.mock.calls).toEqual([
    ['root saga error => ❌', new Error('fail')],
    ['root saga error => ❌', new Error('fail guarded')],
  ]);
  log.mockRestore();
});

it('returns the same object from a selector while its content is unchanged', async () => {
  const { store } = await start();
  // Builds new objects on each call, so that the content is equal but the references differ.
  const selection = () => ({
    org: { role: 'member', organization: { _id: 'o', name: 'Harbor', teams: [{ _id: 't', name: 'Sales' }] } },
  });
  store.dispatch(authentication.setOrgSelect(selection()));
  store.dispatch(setOrganizations([selection().org]));
  const workspace = getCurrentOrgUser(store.getState());
  expect(workspace).toMatchObject({ _id: 'o', role: 'member', isPersonal: false });
  expect(getTeamById(store.getState(), 't')?.name).toBe('Sales');

  store.dispatch(authentication.setOrgSelect(selection()));
  // `toBe` compares references: the equal selection must not produce a new workspace object.
  expect(getCurrentOrgUser(store.getState())).toBe(workspace);

  const found = () => setListUserFound({ userFound: [{ _id: 'a', email: 'a@b.c' }] });
  store.dispatch(found());
  const documents = getDocumentState(store.getState());
  store.dispatch(found());
  expect(getDocumentState(store.getState())).toBe(documents);
});
