/*
 * Tests the folder reducer through its public actions. Each test replays a series of actions from
 * `initialState` with `stateWith` and then compares ids, names or stars in the resulting lists.
 * The helpers build records whose name follows from the id, so a list can be written as a few
 * letters. The first group covers the folder lists, the second the documents and search results of
 * the open folder.
 */
import { DocType, FetchType } from '../document/documentEnums';
import type { DocumentData, FolderData } from '../records';
import { FolderDocType, FolderType } from './folderEnums';
import * as slice from './folderSlice';
import { type FolderState, initialState } from './folderState';

const folder = (id: string, fields: Partial<FolderData> = {}): FolderData => ({ _id: id, name: id, ...fields });
/**
 * The `.pdf` ending matters to the rename test, which expects it to survive.
 */
const document = (id: string, fields: Partial<DocumentData> = {}): DocumentData => ({
  _id: id,
  name: `${id}.pdf`,
  ...fields,
});

/**
 * Applies the actions in the order given. Nothing is kept between calls, so tests can't affect
 * each other.
 */
const stateWith = (...actions: Parameters<typeof slice.folderReducer>[1][]): FolderState =>
  actions.reduce(slice.folderReducer, initialState);

const folders = (folderType: FolderType, ...ids: string[]) =>
  slice.setFoldersData({ folders: ids.map((id) => folder(id)), folderType });

const ids = (state: FolderState, folderType: FolderType) => state[folderType].folders.map(({ _id }) => _id);

/**
 * Holds actions, not state: they put `a` and `b` into three lists, to show which of them a change
 * reaches.
 */
const everywhere = [FolderType.MyFolder, FolderType.StarredFolder, FolderType.SearchFolder].map((type) =>
  folders(type, 'a', 'b'),
);

describe('folder lists', () => {
  it('adds a new folder, but does not change a known one', () => {
    const add = (id: string) =>
      slice.updateFoldersData({ type: 'add', folder: folder(id, { name: 'new' }), folderType: FolderType.MyFolder });
    // `b` is known, so its new name is ignored. `c` is unknown and goes to the front, which gives
    // `new`, `a`, `b`.
    const state = stateWith(...everywhere, add('b'), add('c'));
    expect(state.myFolders.folders.map(({ name }) => name)).toEqual(['new', 'a', 'b']);
  });

  // Each row gives the behavior, the list named in the action, and the ids expected in My folders,
  // Starred and the search results. Removing `a` with `delete` empties it from all three, while
  // `star` takes it from Starred alone.
  it.each([
    ['delete', FolderType.MyFolder, ['b'], ['b'], ['b']],
    ['star', FolderType.StarredFolder, ['a', 'b'], ['b'], ['a', 'b']],
  ] as const)('removes a folder with behavior %s from %s', (behavior, folderType, mine, starred, found) => {
    const removal = slice.updateFoldersData({ type: 'delete', folder: { _id: 'a' }, folderType, behavior });
    const state = stateWith(...everywhere, removal);
    expect(ids(state, FolderType.MyFolder)).toEqual(mine);
    expect(ids(state, FolderType.StarredFolder)).toEqual(starred);
    expect(ids(state, FolderType.SearchFolder)).toEqual(found);
  });

  it('toggles the star of a folder, and removes the folder from Starred', () => {
    // Leaves out `isStarred` on purpose, so that the reducer toggles.
    const star = slice.updateStarFolderLocal({ userId: 'me', folderId: 'a' });
    const state = stateWith(...everywhere, star);
    expect(state.myFolders.folders[0].listUserStar).toEqual(['me']);
    expect(state.searchFolders.folders[0].listUserStar).toEqual(['me']);
    expect(ids(state, FolderType.StarredFolder)).toEqual(['b']);
    // The same action a second time takes the star away again.
    expect(slice.folderReducer(state, star).myFolders.folders[0].listUserStar).toEqual([]);
  });
});

describe('documents of the open folder', () => {
  // A search key sends the page to the search results; without one it goes to the folder's own
  // documents.
  const page = (fetchBehavior: FetchType, documentIds: string[], searchKey = '') =>
    slice.getDocumentsInFolderSuccess({
      input: documentIds.map((id) => document(id)),
      cursor: '',
      hasNextPage: false,
      fetchBehavior,
      searchKey,
      folderDocType: searchKey ? FolderDocType.FolderSearchDocs : FolderDocType.FolderDocs,
    });
  const documentIds = (state: FolderState, list: FolderDocType = FolderDocType.FolderDocs) =>
    state[list].documents.map(({ _id }) => _id);
  const opened = page(FetchType.Fetch, ['a', 'b']);

  it('stores documents page by page, and search results separately', () => {
    // The second search page repeats `b`, to show that overlapping pages don't store a document
    // twice.
    const state = stateWith(opened, page(FetchType.Fetch, ['b'], 'b'), page(FetchType.FetchMore, ['b', 'c'], 'b'));
    expect(documentIds(state)).toEqual(['a', 'b']);
    expect(documentIds(state, FolderDocType.FolderSearchDocs)).toEqual(['b', 'c']);
    // A second `Fetch` replaces `a` and `b` instead of adding to them.
    expect(documentIds(stateWith(opened, page(FetchType.Fetch, ['c'])))).toEqual(['c']);
  });

  it('removes only documents that are in the folder', () => {
    const state = stateWith(opened, slice.removeDocsList(['x', 'y']));
    expect(documentIds(state)).toEqual(['a', 'b']);
    // An unknown id in the same request doesn't keep `a` from being removed.
    expect(documentIds(stateWith(opened, slice.removeDocsList(['x', 'a'])))).toEqual(['b']);
  });

  it('updates stars and names in the search results too', () => {
    const state = stateWith(
      opened,
      page(FetchType.Fetch, ['a'], 'a'),
      slice.updateFolderDocStarLocal({ clientId: 'me', documentId: 'a' }),
      slice.renameDocumentFolderStart({ documentId: 'a', newDocumentName: 'Plan', docType: DocType.MyDocs }),
    );
    const expected = document('a', { name: 'Plan.pdf', listUserStar: ['me'] });
    expect(state.folderDocs.documents[0]).toEqual(expected);
    expect(state.folderSearchDocs.documents[0]).toEqual(expected);
  });
});
