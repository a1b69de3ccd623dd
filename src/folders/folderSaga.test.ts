/*
 * Runs the folder sagas against a fake server and checks what ends up in the store, in the dialogs
 * and in the recorded calls. A typical test starts a store with the sagas, sets the server's
 * answers, dispatches folder actions, lets the pending promises settle and then reads the state.
 * Beyond plain loading and creating, the cases cover lost responses, rejected changes, a switch of
 * workspace during a request and requests that run side by side. One group needs no server: it
 * checks how a user's role and permissions follow from the selected organization and team.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { FolderPermissions } from '@/services/folderPermissions';
import { setModeSelectTeam, setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { FetchType } from '@/state/document/documentEnums';
import { FolderType } from '@/state/folder/folderEnums';
import * as slice from '@/state/folder/folderSlice';
import type { FolderData } from '@/state/records';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../jest/featureStore';
import { folderSagas } from './folderSaga';

/**
 * The fake server and the alert spy below are shared by the whole file, so a test that counts
 * calls clears the earlier ones first.
 */
const service = new FakeService();
jest.spyOn(AlertService, 'show').mockImplementation();

/**
 * The name defaults to the id and `fields` can override it: `folder('a')` is named "a", while
 * `folder('new', { name: 'Plans' })` is named "Plans".
 */
const folder = (_id: string, fields: Partial<FolderData> = {}): FolderData => ({ _id, name: _id, ...fields });

type FolderOwner = { orgId?: string; teamId?: string };

// Rows two and three differ just by `isNotify`. Its presence, even as false, selects the
// organization's list, and without it the folder goes to the user's own list.
it.each([
  ['createFolder', {}, FolderType.MyFolder],
  ['createOrganizationFolder', { orgId: 'o', isNotify: false }, FolderType.ZuravaFolder],
  ['createPersonalFolderInOrg', { orgId: 'o' }, FolderType.MyFolder],
  ['createOrganizationTeamFolder', { teamId: 't' }, FolderType.TeamFolder],
])(
  'creates a folder with %s, and shows it only in its own workspace',
  async (operation, owner: FolderOwner, folderType) => {
    const store = await startFeature(folderSagas);
    const create = async (orgId?: string, teamId?: string) => {
      // The selection is set before the folder is created, because the saga compares it with the
      // owner in the payload once the server has answered.
      store.dispatch(setOrgSelect({ org: orgId ? { organization: { _id: orgId, name: orgId } } : undefined }));
      store.dispatch(setTeamSelected(teamId ? { _id: teamId, name: teamId } : undefined));
      store.dispatch(slice.createFolder({ name: 'Plans', color: '#f2385a', ...owner }));
      await flushPromises();
      return store.getState().folder[folderType].folders;
    };
    service.respondWith({ [operation]: { [operation]: folder('new') } });
    // The payload still names the row's owner while something else is selected, so the folder is
    // created but not listed. In the first row the owner is empty: undefined differs from 'another
    // Zurava' here and equals the cleared selection in the next call.
    expect(await create('another Zurava', 'another team')).toEqual([]);
    expect(await create(owner.orgId, owner.teamId)).toEqual([folder('new')]);
    expect(service.variablesOf(operation).at(-1)).toEqual({ input: { name: 'Plans', color: '#f2385a', ...owner } });
  },
);

const plans = { name: 'Plans', color: '#f2385a' };

it.each([
  ['createFolder', [slice.createFolder(plans), slice.createFolder(plans)]],
  ['editFolderInfo', ['a', 'b'].map((folderId) => slice.editFolderInfo({ folderId, updateProperties: plans }))],
  ['deleteFolder', ['a', 'b'].map((id) => slice.deleteFolder({ folder: folder(id) }))],
])('shows the error of a rejected %s even if the next one has started', async (operation, changes) => {
  const store = await startFeature(folderSagas);
  // The rows share the spy, so without this the alert of an earlier row would be counted too.
  jest.mocked(AlertService.show).mockClear();
  // Answers are handed out in the order of the calls: the first change is rejected with 403 and
  // the second succeeds. The second must not cancel the first, or its alert would be lost.
  const answers = [graphqlError('no_permission', 403), { [operation]: folder('b') }];
  service.respondWith({ [operation]: () => answers.shift() });
  for (const change of changes) store.dispatch(change);
  await flushPromises();
  expect(AlertService.show).toHaveBeenCalledTimes(1);
});

it.each([
  ['already created', [folder('new', { name: 'Plans' })], 1],
  ['not created, next to a folder of the same name', [], 2],
])('creates only one folder if no response arrives (%s)', async (_case, found, times) => {
  const store = await startFeature(folderSagas);
  const earlier = folder('earlier', { name: 'Plans' });
  // The saga remembers the ids listed before it creates anything. That is how it tells 'new' from
  // 'earlier', although both are named "Plans".
  store.dispatch(slice.setFoldersData({ folders: [earlier], folderType: FolderType.MyFolder }));
  service.calls.length = 0;
  // The first call fails without a response, so the saga has to look in the list. If 'new' is
  // there, one call is enough. If just 'earlier' is there, the create is sent again and takes the
  // second answer.
  const answers = [new TypeError('Failed to fetch'), { createFolder: folder('new', { name: 'Plans' }) }];
  service.respondWith({
    createFolder: () => answers.shift(),
    getPersonalFolders: { getPersonalFolders: [...found, earlier] },
  });
  // Timers are faked before the dispatch, so that a wait started by the saga falls under the 1000
  // ms advanced below.
  jest.useFakeTimers();
  store.dispatch(slice.createFolder(plans));
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(store.getState().folder.myFolders.folders.map(({ _id }) => _id)).toEqual(['new', 'earlier']);
  expect(service.variablesOf('createFolder')).toHaveLength(times);
});

it('removes a folder that another user has already deleted', async () => {
  const store = await startFeature(folderSagas);
  store.dispatch(slice.setFoldersData({ folders: [folder('a')], folderType: FolderType.MyFolder }));
  // The folder is gone, which is what the user wanted, so this error has to lead to the same
  // removal as a success.
  service.respondWith({ deleteFolder: graphqlError('not_found', 404) });
  store.dispatch(slice.deleteFolder({ folder: folder('a'), currentDocType: 'MY_DOCUMENT' }));
  await flushPromises();
  expect(store.getState().folder.myFolders.folders).toEqual([]);
});

it('restores a starred folder if removing its star fails', async () => {
  const store = await startFeature(folderSagas);
  const starred = [folder('a', { listUserStar: ['me'] }), folder('b', { listUserStar: ['me'] })];
  store.dispatch(slice.setFoldersData({ folders: starred, folderType: FolderType.MyFolder }));
  store.dispatch(slice.setFoldersData({ folders: starred, folderType: FolderType.StarredFolder }));
  service.respondWith({
    getFolderDetail: { getFolderDetail: starred[0] },
    starFolder: graphqlError('forbidden_resource'),
  });
  store.dispatch(slice.starFolder({ folderId: 'a', isStarred: false }));
  // Checked before any promise settles: the star disappears from both lists as soon as the action
  // is dispatched.
  expect(store.getState().folder.starredFolders.folders).toEqual([starred[1]]);
  expect(store.getState().folder.myFolders.folders[0].listUserStar).toEqual([]);
  await flushPromises();
  // Both lists must match the start exactly, so 'a' has to return to index 0, in front of 'b', and
  // not to the end.
  expect(store.getState().folder).toMatchObject({
    starredFolders: { folders: starred },
    myFolders: { folders: starred },
  });
});

const byDate = { createdAt: 'DESC' } as const;

// The last column is the one list that may be filled. Search and move requests fill their own
// lists whatever `folderType` says, and `disableUpdateState` fills none.
it.each([
  ['getOrganizationTeamFolders', { folderType: FolderType.TeamFolder, teamId: 't' }, FolderType.TeamFolder],
  ['getPersonalFoldersInOrg', { folderType: FolderType.MyFolder }, FolderType.MyFolder],
  ['getOrganizationFolders', { folderType: FolderType.StarredFolder }, FolderType.StarredFolder],
  ['getOrganizationFolders', { folderType: FolderType.ZuravaFolder, searchKey: 'x' }, FolderType.SearchFolder],
  ['getOrganizationFolders', { folderType: FolderType.ZuravaFolder, isMoveType: true }, FolderType.MoveFolder],
  ['getOrganizationFolders', { folderType: FolderType.ZuravaFolder, disableUpdateState: true }, undefined],
])('loads folders with %s for %j', async (operation, request, filled) => {
  const store = await startFeature(folderSagas);
  const callbackSuccess = jest.fn();
  service.respondWith({ [operation]: { [operation]: [folder('f')] } });
  const load = { orgId: 'o', sortOptions: byDate, fetchBehavior: FetchType.Fetch, callbackSuccess, ...request };
  store.dispatch(slice.getOrganizationFolders(load));
  expect(store.getState().folder.loadingFolder).toBe(true);
  await flushPromises();
  const state = store.getState().folder;
  // The values of `FolderType` are also the keys of the lists in the state, so this finds a list
  // that was filled by mistake as well.
  const lists = Object.values(FolderType).filter((type) => state[type].folders.length > 0);
  expect(lists).toEqual(filled ? [filled] : []);
  expect(state.loadingFolder).toBe(false);
  // The callback gets the folders in every row, including the one that stores nothing.
  expect(callbackSuccess).toHaveBeenCalledWith([folder('f')]);
});

it('opens a folder without the documents of the previous one', async () => {
  const store = await startFeature(folderSagas);
  const input = { folderId: 'a', filter: {}, query: { minimumQuantity: 15, searchKey: '' } };
  const open = (answer: object) => {
    service.respondWith({ getDocumentsInFolder: answer });
    store.dispatch(
      slice.getDocumentsInFolder({ input: input as slice.FolderDocumentsRequest, fetchBehavior: 'fetch' }),
    );
    return flushPromises();
  };
  store.dispatch(slice.updateFolderInfo(folder('a')));
  // The answer has a null cursor and no `hasNextPage`, and the state must still hold a string and
  // a boolean.
  await open({ getDocuments: { documents: [{ _id: 'd', name: 'd.pdf' }], cursor: null } });
  expect(store.getState().folder.folderDocs).toMatchObject({
    documents: [{ _id: 'd' }],
    cursor: '',
    hasNextPage: false,
  });
  // The id is unchanged, so a rename keeps the loaded documents. A different id, as below, drops
  // them.
  store.dispatch(slice.updateFolderInfo(folder('a', { name: 'Renamed' })));
  expect(store.getState().folder.folderDocs.documents).toHaveLength(1);
  store.dispatch(slice.updateFolderInfo(folder('b')));
  // The load fails, so nothing overwrites the list. It is empty because opening 'b' cleared it.
  await open(new Error('Network request failed'));
  expect(store.getState().folder).toMatchObject({ loadingDocsFolder: false, folderDocs: { documents: [] } });
});

it.each([
  ['personal', {}, undefined, 'OWNER'],
  ['personal', { ownerId: 'you' }, undefined, 'SHARED'],
  ['organization', {}, 'organization_admin', 'MANAGER'],
  ['organization', {}, 'billing_moderator', 'MANAGER'],
  ['organization', {}, 'team_admin', 'MEMBER'],
  ['team', {}, 'member', 'MEMBER'],
] as const)(
  'returns the role of the user for the folder type %s (%j, %s): %s',
  async (type, fields, role, expected) => {
    const store = await startFeature(folderSagas);
    store.dispatch(setOrgSelect({ org: { organization: { _id: 'o', name: 'Harbor' }, role } }));
    store.dispatch(setTeamSelected({ _id: 't', name: 'Sales', roleOfUser: 'admin' }));
    const permissions = new FolderPermissions({
      type,
      folder: Object.keys(fields).length ? folder('f', fields) : null,
    });
    expect(permissions.getRole()).toBe(expected);
    expect(permissions.hasPermission('CREATE')).toBe(['OWNER', 'MANAGER'].includes(expected));
    expect(permissions.hasPermission('STAR')).toBe(false);
    store.dispatch(setModeSelectTeam(true));
    // The same object is asked again after the mode has changed, so the role must be read from the
    // store at each call. The team role 'admin' now decides, except for personal folders.
    expect(permissions.getRole()).toBe(type === 'personal' ? expected : 'MANAGER');
  },
);

it('returns the folders of several simultaneous requests to their callers', async () => {
  const store = await startFeature(folderSagas);
  const found: (string | undefined)[] = [];
  service.respondWith({
    getPersonalFoldersInOrg: { getPersonalFoldersInOrg: [folder('own')] },
    getOrganizationFolders: { getOrganizationFolders: [folder('of the Zurava')] },
  });
  // Neither request stores its result, so their keys include the folder type. With a common key
  // the second would cancel the first, and 'own' would never be reported.
  for (const folderType of [FolderType.MyFolder, FolderType.ZuravaFolder]) {
    const callbackSuccess = (folders: FolderData[]) => found.push(folders[0].name);
    const request = { folderType, orgId: 'o', sortOptions: byDate, disableUpdateState: true, callbackSuccess };
    store.dispatch(slice.getOrganizationFolders(request));
  }
  await flushPromises();
  expect(found).toEqual(['own', 'of the Zurava']);
});
