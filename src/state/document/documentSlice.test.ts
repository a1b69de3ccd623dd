/*
 * Checks the document reducer from the outside: the tests build a state by running actions from
 * the initial state and then compare lists, details, bookmarks and people with the expected
 * result. Small helpers create documents, pages and states, so that a test only spells out what
 * matters to it. Many tests put the same document in several lists, which shows both where a
 * change arrives and where it must not. One longer test runs a repeatable pseudo-random sequence
 * of changes against a simple model made of plain arrays.
 */
import type { DocumentData } from '../records';
import { DocType, FetchType } from './documentEnums';
import * as slice from './documentSlice';
import { type DocumentState, initialState } from './documentState';

/**
 * Only an id and a name derived from it, so two calls with the same id give equal records.
 * `fields` can override both.
 */
const document = (id: string, fields: Partial<DocumentData> = {}): DocumentData => ({
  _id: id,
  name: `${id}.pdf`,
  ...fields,
});

/**
 * Runs the actions in the order of the arguments, starting from the initial state.
 */
const stateWith = (...actions: Parameters<typeof slice.documentReducer>[1][]): DocumentState =>
  actions.reduce(slice.documentReducer, initialState);

/**
 * Reports that more pages follow, so a list filled by this helper counts as not loaded once it is
 * emptied. Tests that need a last page call setDocsList directly. The empty default of `searchKey`
 * means no search.
 */
const page = (
  docType: DocType,
  documents: DocumentData[],
  fetchBehavior: FetchType = FetchType.ReFetch,
  searchKey = '',
) => slice.setDocsList({ input: documents, cursor: 'c', hasNextPage: true, fetchBehavior, docType, searchKey });

const ids = (state: DocumentState, docType: DocType = DocType.MyDocs) => state[docType].documents.map(({ _id }) => _id);

describe('storing a page', () => {
  const stored = page(DocType.MyDocs, [document('a'), document('b')]);

  it.each([
    ['replaces the documents of another workspace with a first page', FetchType.Fetch, ['b', 'c']],
    ['replaces all documents on a refresh', FetchType.ReFetch, ['b', 'c']],
    ['appends a further page, and keeps known documents unchanged', FetchType.FetchMore, ['a', 'b', 'c']],
  ])('%s', (_rule, kind, expected) => {
    // Contains b, which is already stored, and c twice, to cover duplicates both across pages and
    // within one page.
    const next = page(DocType.MyDocs, [document('b', { name: 'later.pdf' }), document('c'), document('c')], kind);
    const state = stateWith(stored, next);
    expect(ids(state)).toEqual(expected);
    expect(state.myDocs).toMatchObject({ cursor: 'c', hasNextPage: true, hasFirstLoaded: true });
    // The name tells which copy of b survived: the stored "b.pdf" after a further page, or
    // "later.pdf" after a replacement.
    const kept = state.myDocs.documents.find(({ _id }) => _id === 'b');
    expect(kept?.name).toBe(kind === FetchType.FetchMore ? 'b.pdf' : 'later.pdf');
  });

  it('stores search results separately, and copies the response', () => {
    const answer = [document('x', { shareSetting: { permission: 'VIEWER', linkType: 'ANYONE' } })];
    const state = stateWith(stored, page(DocType.SearchDocs, answer, FetchType.Fetch, 'plan'));
    expect(ids(state)).toEqual(['a', 'b']);
    expect(state.searchDocs).toMatchObject({ searchKey: 'plan', hasFirstLoaded: true });
    expect(state.searchDocs.documents[0]).toEqual(answer[0]);
    // Equal but not the same object, so changing the response afterwards cannot alter the state.
    expect(state.searchDocs.documents[0].shareSetting).not.toBe(answer[0].shareSetting);
  });
});

describe('live updates of a document', () => {
  // Document b is in four lists, so each test can show which of them an action reaches.
  const filled = [
    page(DocType.MyDocs, [document('a'), document('b')]),
    page(DocType.SharedDocs, [document('b')]),
    page(DocType.StarredDocs, [document('b')]),
    page(DocType.SearchDocs, [document('b')], FetchType.Fetch, 'b'),
  ];

  it('adds a new document on top, and removes its older copy', () => {
    const state = stateWith(
      ...filled,
      slice.updateDocsList({ type: 'add', params: document('b', { name: 'new.pdf' }), docType: DocType.MyDocs }),
    );
    // b was second and moves to the top with its new name. Only the named list changes, so the
    // shared list keeps the older copy.
    expect(state.myDocs.documents.map(({ name }) => name)).toEqual(['new.pdf', 'a.pdf']);
    expect(state.sharedDocs.documents[0].name).toBe('b.pdf');
  });

  it('updates a document in its own list, the shared list and the search results', () => {
    // Has no name on purpose: the update is merged into the record, so "b.pdf" must survive.
    const update = { _id: 'b', thumbnail: 'new' };
    const state = stateWith(
      ...filled,
      slice.updateDocsList({ type: 'update', params: update, docType: DocType.MyDocs }),
    );
    expect(state.myDocs.documents[1]).toEqual(document('b', { thumbnail: 'new' }));
    expect(state.searchDocs.documents[0].thumbnail).toBe('new');
    expect(state.sharedDocs.documents[0].thumbnail).toBe('new');
    // Starred was not the named list, so its copy stays as it was.
    expect(state.starredDocs.documents[0].thumbnail).toBeUndefined();
  });

  it.each([
    ['delete', []],
    ['star', ['b']],
  ] as const)('removes a document with behavior %s, leaving %j in the search results', (behavior, found) => {
    const removal = slice.updateDocsList({ type: 'delete', docId: 'b', docType: DocType.StarredDocs, behavior });
    const state = stateWith(...filled, removal);
    expect(ids(state, DocType.StarredDocs)).toEqual([]);
    expect(ids(state, DocType.SearchDocs)).toEqual(found);
    // My Documents is not touched by a removal from Starred, whatever the behavior.
    expect(ids(state)).toEqual(['a', 'b']);
  });

  it.each([
    ['milliseconds', String],
    ['dates', (time: number) => new Date(time).toISOString()],
  ])('sorts Starred by the last access in %s, and keeps an emptied list as loaded', (_form, write) => {
    // Writes the same moment either as a string of milliseconds or as an ISO date. With a at 30, b
    // at 10 and c at 20, c must land between the other two in both forms.
    const opened = (id: string, lastAccess: number) => document(id, { lastAccess: write(lastAccess) });
    // There is no further page, which is why the list still counts as loaded after its last
    // document is removed.
    const stored = { input: [opened('a', 30), opened('b', 10)], cursor: '', hasNextPage: false };
    const list = { ...stored, fetchBehavior: FetchType.Fetch, docType: DocType.StarredDocs };
    const add = { type: 'add', params: opened('c', 20), docType: DocType.StarredDocs } as const;
    const state = stateWith(slice.setDocsList(list), slice.updateDocsList(add));
    expect(ids(state, DocType.StarredDocs)).toEqual(['a', 'c', 'b']);
    // Names My Documents although the documents are in Starred, because a removal clears Starred
    // and the search results as well.
    const removal = slice.removeDocumentsFromList({ documentIds: ['a', 'b', 'c'], docType: DocType.MyDocs });
    expect(slice.documentReducer(state, removal).starredDocs).toMatchObject({ documents: [], hasFirstLoaded: true });
  });

  it.each([true, false])('reloads an emptied list only if there are more pages: %s', (hasNextPage) => {
    const [input, fetchBehavior] = [[document('a')], FetchType.Fetch];
    const state = stateWith(
      slice.setDocsList({ input, cursor: 'a', hasNextPage, fetchBehavior, docType: DocType.MyDocs }),
      slice.removeDocumentsFromList({ documentIds: ['a'], docType: DocType.MyDocs }),
    );
    // With more pages on the server, an empty list must be fetched again. Without them, empty is
    // the final result.
    expect(state.myDocs.hasFirstLoaded).toBe(!hasNextPage);
  });

  it('adds uploaded documents on top without duplicates', () => {
    // a is already in the list. It must move up behind c instead of appearing twice.
    const docs = [document('c'), document('a')];
    expect(ids(stateWith(...filled, slice.addDocsListAfterUpload({ docs, docType: DocType.MyDocs })))).toEqual([
      'c',
      'a',
      'b',
    ]);
  });
});

it('finds every document after any sequence of changes', () => {
  // Lists share index tables. Results must match those of a plain search.
  let random = 7;
  // The sequence is the same in every run, so a failing step can be repeated. From 7 the first
  // value is 7 * 48271 = 337897, which gives id 37 with a limit of 45. The products stay below
  // 2^53 and are therefore exact.
  const next = (limit: number) => {
    random = (random * 48271) % 2147483647;
    return random % limit;
  };
  let state = stateWith(
    page(
      DocType.MyDocs,
      Array.from({ length: 30 }, (_, index) => document(String(index))),
    ),
  );
  let expected = ids(state);
  for (let step = 0; step < 600; step++) {
    // The list starts with ids 0 to 29, so ids from 30 to 44 also test changes to documents that
    // it does not contain.
    const id = String(next(45));
    // Kind 3 has no branch below: the list stays as it is and only the star checks run.
    const kind = next(4);
    // Kept so that the star can also be applied to the state before this step.
    const earlier = state;
    const change = { docType: DocType.MyDocs, params: document(id) };
    if (kind === 0) {
      state = slice.documentReducer(state, slice.updateDocsList({ type: 'add', ...change }));
      expected = [id, ...expected.filter((other) => other !== id)];
    } else if (kind === 1) {
      state = slice.documentReducer(state, slice.updateDocsList({ type: 'delete', ...change }));
      expected = expected.filter((other) => other !== id);
    } else if (kind === 2) {
      state = slice.documentReducer(state, page(DocType.MyDocs, [document(id)], FetchType.FetchMore));
      // A further page does not move or replace a document that is already stored.
      if (!expected.includes(id)) expected = [...expected, id];
    }
    const star = { clientId: 'me', documentId: id, docType: DocType.MyDocs };
    // The result is not assigned to `state`, so stars do not add up and at most one document has a
    // star in each check.
    const starred = slice.documentReducer(state, slice.updateDocumentStarLocal(star)).myDocs.documents;
    expect(ids(state)).toEqual(expected);
    expect(starred.filter(({ listUserStar }) => listUserStar).map(({ _id }) => _id)).toEqual(
      expected.includes(id) ? [id] : [],
    );
    // Changes to an older state must still find the right document.
    const before = slice.documentReducer(earlier, slice.updateDocumentStarLocal(star)).myDocs.documents;
    expect(before.some(({ listUserStar }) => listUserStar)).toBe(ids(earlier).includes(id));
  }
});

it('toggles a star, even in the search results', () => {
  const search = page(DocType.SearchDocs, [document('a', { listUserStar: ['me', 'you'] })], FetchType.Fetch, 'a');
  // Without `isStarred` the action toggles. The first run turns ['me', 'you'] into ['you'], and
  // the second appends 'me' again. Naming the search list, which is always included anyway, must
  // not toggle it twice.
  const star = slice.updateDocumentStarLocal({ clientId: 'me', documentId: 'a', docType: DocType.SearchDocs });
  expect(stateWith(search, star).searchDocs.documents[0].listUserStar).toEqual(['you']);
  expect(stateWith(search, star, star).searchDocs.documents[0].listUserStar).toEqual(['you', 'me']);
});

// In "Plan 2.1" the part after the dot belongs to the name and must not be taken for an extension.
// "notes" has no extension, so its list record gets none.
it.each([
  ['Q3 report.pdf', 'Budget', 'Budget.pdf'],
  ['Plan 2.0.pdf', 'Plan 2.1', 'Plan 2.1.pdf'],
  ['notes', 'memo', 'memo'],
])('renames %s to %s as %s', (name, newDocumentName, expected) => {
  const list = page(DocType.MyDocs, [document('a', { name })]);
  const detail = slice.setDocumentDetail(document('a', { name, mimeType: 'application/pdf' }));
  const rename = { documentId: 'a', newDocumentName };
  const state = stateWith(list, detail, slice.renameDocumentStart({ ...rename, docType: DocType.MyDocs }));
  expect(state.myDocs.documents[0].name).toBe(expected);
  // The detail gets ".pdf" from its MIME type, even where the name in the list has no extension.
  expect(state.documentDetail.name).toBe(`${newDocumentName}.pdf`);
  // Without a list type the rename is ignored.
  expect(stateWith(list, detail, slice.renameDocumentStart(rename)).myDocs.documents[0].name).toBe(name);
});

it('moves an opened document to the top of My Documents and of Starred', () => {
  const lists = [DocType.MyDocs, DocType.SharedDocs].map((type) => page(type, [document('a'), document('b')]));
  const state = stateWith(...lists, slice.moveToTopDocsList('b'));
  expect(ids(state)).toEqual(['b', 'a']);
  // `lastAccess` is a string of milliseconds, hence the conversion. The margin of one second
  // allows for the time the test takes.
  expect(Number(state.myDocs.documents[0].lastAccess)).toBeGreaterThan(Date.now() - 1000);
  expect(ids(state, DocType.SharedDocs)).toEqual(['a', 'b']);
});

describe('bookmarks', () => {
  // One page is a number and the other a string. Both forms must be found by a numeric page.
  const stored = JSON.stringify([
    { page: 1, bookmark: [{ email: 'you', message: 'Start' }] },
    {
      page: '3',
      bookmark: [
        { email: 'you', message: 'Sum' },
        { email: 'me', message: 'Mine' },
      ],
    },
  ]);
  // Bookmarks are stored as JSON text. If there is none, the result is read as an empty list.
  const result = (bookmarks: string | undefined, change: { type: string }) =>
    JSON.parse(
      stateWith(slice.setDocumentDetail(document('a', { bookmarks })), change).documentDetail.bookmarks || '[]',
    );
  // An empty message removes the user's bookmark from the page.
  const own = (page: number, message = 'Note') =>
    slice.setBookmarks({ documentId: 'a', bookmarks: [{ email: 'me', page, message }] });

  it("changes only the user's own bookmark of a page", () => {
    expect(result(stored, own(1))[0].bookmark).toHaveLength(2);
    expect(result(stored, own(3))[1].bookmark).toEqual([
      { email: 'you', message: 'Sum' },
      { email: 'me', message: 'Note' },
    ]);
    expect(result(stored, own(3, ''))[1].bookmark).toEqual([{ email: 'you', message: 'Sum' }]);
    // Text that cannot be parsed is replaced by a new list instead of causing an error.
    expect(result('no list', own(5))).toEqual([{ page: 5, bookmark: [{ email: 'me', message: 'Note' }] }]);
    expect(result(undefined, own(5, ''))).toEqual([]);
  });

  it('moves bookmarks with their pages', () => {
    const step = (type: string, option: Record<string, unknown>) =>
      slice.changePagesOfDetail({ documentId: 'a', pageChange: { type, option } });
    const pages = (change: { type: string }) => result(stored, change).map(({ page }: { page: number }) => page);
    // The bookmark of the removed page 1 disappears, and page 3 becomes page 2.
    expect(pages(step('REMOVE_PAGE', { pagesRemove: [1] }))).toEqual([2]);
    // The document grows from 3 to 5 pages, so the bookmark on page 3 moves by 2 to page 5, while
    // page 1 lies before the insertion and stays.
    expect(pages(step('MERGE_PAGE', { positionToMerge: 2, totalPagesBeforeMerge: 3, totalPages: 5 }))).toEqual([1, 5]);
  });
});

// The same address is in both lists, so a change that reached the wrong one would show. Sharees
// keep the document role in `permission`, and their `role` must stay "member". Invited people keep
// it in `role`.
it('changes the role of a user only in the list that shows it', () => {
  const people = [
    slice.setShareesDocument([{ userId: '1', email: 'a@b.c', permission: 'viewer', role: 'member' }]),
    slice.setPeopleInvitedList([{ _id: '2', email: 'a@b.c', role: 'viewer' }]),
  ];
  const change = { email: 'a@b.c', role: 'editor' };
  const member = stateWith(...people, slice.updateUserPermissionStart({ ...change, isMemberList: true }));
  expect(member.shareesDocument[0]).toMatchObject({ permission: 'editor', role: 'member' });
  expect(member.peopleInvitedList[0].role).toBe('viewer');
  const invited = stateWith(...people, slice.updateUserPermissionStart(change));
  expect(invited.shareesDocument[0].permission).toBe('viewer');
  expect(invited.peopleInvitedList[0].role).toBe('editor');
});

it('clears the lists for another workspace, but keeps the open document', () => {
  const state = stateWith(page(DocType.MyDocs, [document('a')]), slice.setDocumentDetail(document('a')));
  const reset = slice.documentReducer(state, slice.resetDocumentState());
  expect(reset).toEqual({ ...initialState, documentDetail: document('a') });
  // Setting an empty detail returns the very same state object, so the open document is kept.
  expect(slice.documentReducer(reset, slice.setDocumentDetail({}))).toBe(reset);
});
