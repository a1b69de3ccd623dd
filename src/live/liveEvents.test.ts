/*
 * Feeds live document and folder events to their handlers and checks the lists that result in a
 * Redux store built from the app's root reducer. Each test gets its own store, which the handlers
 * reach through storeAccess and not as an argument. The queue in uploadGroups belongs to its
 * module and outlives a store, so both tests that start an upload flush it before they end.
 */
import type { NavigationState } from '@react-navigation/native';
import { configureStore } from '@reduxjs/toolkit';
import { fileStore } from '@/platform/files/fileStore';
import { api } from '@/services/rest/restClient';
import { setStoreAccess } from '@/services/storeAccess';
import { authenticationSuccess, setOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes, DocumentInfoAction, DocumentListAction } from '@/state/document/documentEnums';
import { setDocumentDetail } from '@/state/document/documentSlice';
import { setUploadingDocument } from '@/state/documentUpload/documentUploadSlice';
import { FolderSubscriptionAction } from '@/state/folder/folderEnums';
import { getOrganizationFolders, updateFolderInfo } from '@/state/folder/folderSlice';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData, FolderData } from '@/state/records';
import { rootReducer } from '@/state/rootReducer';
import { uploadThumbnail } from '@/upload/uploadThumbnail';
import { changeOpenFolder, changeTabLists } from './documentListEvents';
import { addCreatedFolder, changeFolder } from './folderEvents';
import { uploadGroups } from './uploadGroups';
import { removeDocuments } from './useDeleteDocumentSubscription';
import { changeDocumentName } from './useUpdateDocumentInfoSubscription';

const { UPLOAD_PERSONAL_DOCUMENT, DOCLIST_STAR } = DocumentListAction;

const open = () =>
  configureStore({
    reducer: rootReducer,
    // Both checks would walk through the state or the actions on each dispatch. No saga middleware
    // is added, so an action that requests data reaches only the reducers and loads nothing.
    middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }),
  });

let store = open();

/**
 * Without an id no Zurava is selected, which stands for the personal workspace:
 * isInSelectedWorkspace then compares undefined with undefined for a document that has no
 * workspaceId.
 */
const select = (orgId?: string) =>
  store.dispatch(setOrgSelect({ org: orgId ? { organization: { _id: orgId, name: orgId } } : undefined }));

/**
 * Belongs to the signed-in user and, without belongsTo, to the personal workspace. The spread
 * comes last, so a test can override each default.
 */
const document = (id: string, more: Partial<DocumentData> = {}): DocumentData => ({
  _id: id,
  name: id,
  documentType: 'PERSONAL',
  ownerId: 'me',
  ...more,
});

/**
 * Status 200 marks the event as successful.
 */
const receive = (type: string, changed: DocumentData) => changeTabLists({ statusCode: 200, type, document: changed });

/**
 * Keeps the order of the list, so the tests also check where a new document is inserted.
 */
const namesOf = (list: 'myDocs' | 'starredDocs' | 'zuravaDocs') =>
  store.getState().document[list].documents.map(({ _id }) => _id);

beforeEach(() => {
  store = open();
  store.dispatch(authenticationSuccess({ currentUser: { _id: 'me' } }));
  // The handlers read and dispatch through this access. Without this call they would keep using
  // the store of the previous test.
  setStoreAccess(store);
});

test('keeps a thumbnail that was uploaded before its document arrives', async () => {
  select();
  // Neither the file nor the network is touched: the form part is an empty blob, and the answer to
  // the upload is just the path of the picture.
  jest.spyOn(fileStore, 'toFormPart').mockResolvedValue(new Blob());
  jest.spyOn(api, 'post').mockResolvedValue({ data: '/pictures/a' });
  // At this point no list contains document a, so the path has to be remembered until the event
  // below brings the document. That event carries no thumbnail itself.
  await uploadThumbnail('a', 'file:///a.jpeg');
  receive(UPLOAD_PERSONAL_DOCUMENT, document('a'));
  expect(store.getState().document.myDocs.documents).toMatchObject([{ _id: 'a', thumbnail: '/pictures/a' }]);
});

test('shows a document only in its own workspace', () => {
  select('harbor');
  // Harbor is selected, so this workspace is not the one on screen. The star of the user would
  // otherwise qualify the document for Starred.
  const elsewhere = { belongsTo: { type: 'PERSONAL', workspaceId: 'castell' }, listUserStar: ['me'] };
  receive(UPLOAD_PERSONAL_DOCUMENT, document('elsewhere', elsewhere));
  receive(DOCLIST_STAR, document('elsewhere', elsewhere));
  // The workspace only hides the user's own documents. This one has the same workspaceId but
  // another owner, and it's expected in Starred.
  receive(DOCLIST_STAR, document('shared', { ...elsewhere, ownerId: 'other' }));
  receive(UPLOAD_PERSONAL_DOCUMENT, document('here', { belongsTo: { type: 'PERSONAL', workspaceId: 'harbor' } }));
  expect(namesOf('myDocs')).toEqual(['here']);
  expect(namesOf('starredDocs')).toEqual(['shared']);
});

test('renames the open document, but not when another one is renamed', () => {
  store.dispatch(setDocumentDetail(document('open', { roleOfDocument: 'EDITOR' })));
  // The order matters: if the second event also changed the open document, its name would end up
  // as Spring.
  for (const renamed of [document('open', { name: 'Winter' }), document('other', { name: 'Spring' })]) {
    changeDocumentName({ updateDocumentInfo: { statusCode: 200, type: DocumentInfoAction.RENAME, document: renamed } });
  }
  // The event has no roleOfDocument, so the role only survives if the handler changes the open
  // document and doesn't replace it.
  expect(store.getState().document.documentDetail).toMatchObject({ name: 'Winter', roleOfDocument: 'EDITOR' });
});

test('adds new documents in groups during an upload, but shows stars at once', () => {
  store.dispatch(setUploadingDocument(true));
  // A group holds five documents. Adding the sixth flushes 1 to 5 with the newest first, and 6
  // stays in the queue.
  for (let number = 1; number <= 6; number++) receive(UPLOAD_PERSONAL_DOCUMENT, document(`${number}`));
  expect(namesOf('myDocs')).toEqual(['5', '4', '3', '2', '1']);
  // A star isn't an upload, so it must show without waiting for a group.
  receive(DOCLIST_STAR, document('3', { listUserStar: ['me'] }));
  store.dispatch(setTab(DocumentFilterTypes.Starred));
  // While Starred is on screen, 7 goes straight into My Documents and not into the queue, where 6
  // is still waiting. It must not appear in Starred.
  receive(UPLOAD_PERSONAL_DOCUMENT, document('7'));
  expect(namesOf('starredDocs')).toEqual(['3']);
  expect(namesOf('myDocs')).toEqual(['7', '5', '4', '3', '2', '1']);
  // Now 6 is added on top, above 7, although it arrived earlier: a flush puts its group at the
  // start of the list.
  uploadGroups.flush();
  expect(namesOf('myDocs')).toEqual(['6', '7', '5', '4', '3', '2', '1']);
});

test('updates documents that wait for their group, and drops them on a workspace change', () => {
  select('harbor');
  store.dispatch(setUploadingDocument(true));
  const here = { belongsTo: { type: 'PERSONAL', workspaceId: 'harbor' } };
  // Two documents are fewer than a group, so both are still waiting when the deletion arrives.
  for (const id of ['deleted', 'renamed']) receive(UPLOAD_PERSONAL_DOCUMENT, document(id, here));
  const type = DocumentListAction.REMOVE_ORIGIN_DOCUMENT;
  // The deletion first flushes the whole queue, because one of its ids is waiting there, and then
  // removes that document. If it didn't flush, the document would be added after its own deletion.
  removeDocuments({
    deleteOriginalDocument: { statusCode: 200, type, documentList: [{ documentId: 'deleted' }] },
  });
  expect(namesOf('myDocs')).toEqual(['renamed']);
  receive(UPLOAD_PERSONAL_DOCUMENT, document('late', here));
  // The document was queued for harbor. After the switch, findList has no list for it any more, so
  // the flush discards it and doesn't add it to the list of castell.
  select('castell');
  uploadGroups.flush();
  expect(namesOf('myDocs')).not.toContain('late');
});

test('closes the screens of a document that is no longer shared, but not the request for access', () => {
  const screens = [RouteName.VIEWER, RouteName.REQUEST_ACCESS_DOCUMENT, RouteName.DOCUMENT_INFO];
  // The key equals the name here, so the expected call below can be written with a route name
  // although goBack receives the key.
  const routes = screens.map((name) => ({ key: name, name, params: { documentId: 'lost' } }));
  jest.spyOn(NavigationService, 'getRouteStack').mockReturnValue({ routes } as NavigationState);
  const close = jest.spyOn(NavigationService, 'goBack').mockReturnValue();
  const type = DocumentListAction.REMOVE_SHARE_DOCUMENT;
  removeDocuments({ deleteOriginalDocument: { statusCode: 200, type, documentList: [{ documentId: 'lost' }] } });
  // Only the information screen closes. The viewer isn't among the screens that this handler
  // closes, and the request for access is left out on purpose.
  expect(close.mock.calls).toEqual([[RouteName.DOCUMENT_INFO]]);
});

test('shows a document in a folder only there, and removes it from Starred when deleted', () => {
  // Makes this the open folder, which changeOpenFolder compares the document with.
  store.dispatch(updateFolderInfo({ _id: 'folder' }));
  const inFolder = document('inside', { folderId: 'folder', listUserStar: ['me'] });
  receive(UPLOAD_PERSONAL_DOCUMENT, inFolder);
  // The same event goes to both handlers: changeTabLists must ignore it because of the folderId,
  // and changeOpenFolder must add it.
  changeOpenFolder({ statusCode: 200, type: UPLOAD_PERSONAL_DOCUMENT, document: inFolder });
  receive(DOCLIST_STAR, inFolder);
  expect(namesOf('myDocs')).toEqual([]);
  expect(store.getState().folder.folderDocs.documents).toHaveLength(1);
  // The documentFolder leads to the branch for folders. Starred is cleared before that branch, so
  // both lists must be empty afterwards.
  removeDocuments({
    deleteOriginalDocument: {
      statusCode: 200,
      type: DocumentListAction.REMOVE_ORIGIN_DOCUMENT,
      documentList: [{ documentId: 'inside', documentFolder: 'folder' }],
    },
  });
  expect(store.getState().folder.folderDocs.documents).toEqual([]);
  expect(namesOf('starredDocs')).toEqual([]);
});

test('shows a folder only in its own workspace, and removes it when deleted', () => {
  select('harbor');
  // For a folder of a Zurava, the id of its location decides: plans lies in harbor, which is
  // selected, and letters lies elsewhere.
  const folder = (id: string, locationId: string): FolderData => ({
    _id: id,
    name: id,
    belongsTo: { type: 'ORGANIZATION', location: { _id: locationId } },
  });
  addCreatedFolder(folder('plans', 'harbor'));
  addCreatedFolder(folder('letters', 'castell'));
  const names = () => store.getState().folder.zuravaFolders.folders.map(({ _id }) => _id);
  expect(names()).toEqual(['plans']);
  changeFolder(folder('plans', 'harbor'), FolderSubscriptionAction.SUB_DELETE_FOLDER_EVENT);
  expect(names()).toEqual([]);
});

test('reloads the folders to find out if a new personal folder belongs to the workspace', () => {
  select('harbor');
  // The spy starts after select, so it doesn't record that dispatch. It still passes actions on to
  // the store.
  const dispatched = jest.spyOn(store, 'dispatch');
  // The location is the user, and there is no workspaceId, so the event can't tell which workspace
  // the folder is in.
  addCreatedFolder({ _id: 'own', name: 'own', belongsTo: { type: 'PERSONAL', location: { _id: 'me' } } });
  // Comparing all calls also proves that the folder isn't added directly: the only action is the
  // request to reload.
  expect(dispatched.mock.calls).toEqual([
    [
      expect.objectContaining({
        type: getOrganizationFolders.type,
        payload: expect.objectContaining({ orgId: 'harbor' }),
      }),
    ],
  ]);
});
