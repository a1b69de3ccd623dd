/*
 * Lets two signed-in users work on one document in a live service and checks what happens when
 * their page changes, annotations, bookmarks and uploads cross. The page revision is the number of
 * page changes so far, and a request can state the revision that its page numbers refer to. The
 * tests choose this number by hand to play a client that is behind. The document is new for each
 * test, while the service and both clients are shared, so the hooks join the new room and empty
 * the lists of received page changes. Results are read from answers, from events and directly from
 * the service's records.
 */
import type { Socket } from 'socket.io-client';
import type { PageChange } from '@/xfdf/pageSteps';
import { newDocument } from '../database/newRecords';
import type { StoredDocument } from '../database/records';
import { type TestApp, TestService, waitFor } from '../testing/TestApp';

const maya = 'maya.lindqvist@fernhill.example';
const tomas = 'tomas.herrera@harborpine.example';

type Client = { app: TestApp; socket: Socket; heard: PageChange[] };

let running: TestService;
let mine: Client;
let theirs: Client;
let document: StoredDocument;

async function start(email: string): Promise<Client> {
  const app = await running.signIn(email);
  const socket = await app.connect();
  const client: Client = { app, socket, heard: [] };
  socket.on('manipulationChanged', (change) => client.heard.push(change));
  return client;
}

beforeAll(async () => {
  running = await TestService.start();
  [mine, theirs] = await Promise.all([maya, tomas].map(start));
});
afterAll(async () => {
  await Promise.all([mine, theirs].map(({ app }) => app.close()));
  await running.service.close();
});

beforeEach(async () => {
  const { storage, database } = running.service;
  const remoteId = storage.newKey('documents', 'pdf');
  // Not a valid PDF: the service can't count its pages and accepts any page number.
  storage.put(remoteId, { bytes: Buffer.from('%PDF-first'), mimeType: 'application/pdf' });
  const location = { type: 'PERSONAL' as const, personId: mine.app.id };
  document = newDocument(database, { name: 'Plan.pdf', ownerId: mine.app.id, location, remoteId });
  document.sharees.set(tomas, 'EDITOR');
  for (const client of [mine, theirs]) {
    await client.socket.emitWithAck('connection', { roomId: document._id, user: {} });
    // Page changes received during the previous test would otherwise be counted in this one, for
    // example by the checks that wait for a certain length.
    client.heard.length = 0;
  }
});

const step = ({ socket }: Client, type: string, option: object, more: object = {}) =>
  socket.emitWithAck('sendManipulationChanged', { type, roomId: document._id, option, ...more });
/**
 * Steps and bookmarks count pages from 1, but the page attribute of an annotation counts from 0.
 * Removing page 1 therefore deletes annotations with page="0" and turns page="2" into page="1".
 */
const removeFirst = (client: Client, more?: object) => step(client, 'REMOVE_PAGE', { pagesRemove: [1] }, more);

const squareOn = (page: number, id: string) =>
  `<xfdf><add><square name="${id}" page="${page}" title="${maya}" date="D:20260102030405Z" rect="1,1,9,9"/></add></xfdf>`;
const annotate = (id: string, xfdf: string, more: object = {}) =>
  mine.socket.emitWithAck('annotationChanged', { roomId: document._id, annotationId: id, xfdf, ...more });
/**
 * A deleted annotation keeps its entry, but its command has no page attribute, so its value here
 * is undefined. toEqual treats such a property as absent, so some expectations below leave deleted
 * annotations out and others list them as undefined.
 */
const pagesOfAnnotations = () =>
  Object.fromEntries([...document.annotations].map(([id, { xfdf }]) => [id, /page="\d+"/.exec(xfdf)?.[0]]));

/**
 * The revision is passed beside the GraphQL variables, not in the input. Answers report the
 * current one in their extensions.
 */
const bookmark = (page: number, message: string, pageRevision?: number) =>
  mine.app.request(
    'mutation ($input: UpdateBookmarksInput!) { updateBookmarks(input: $input) { statusCode } }',
    { input: { documentId: document._id, bookmarks: [{ page, message }] } },
    { pageRevision },
  );

/** Uploads a file. Returns the function that makes it the document's content. */
async function upload({ app }: Client, content: string) {
  const { getPresignedUrlForUploadDoc: given } = await app.get<{
    getPresignedUrlForUploadDoc: { document: { url: string }; encodedUploadData: string };
  }>(
    `query ($input: GetPresignedUrlForUploadDocInput!) {
      getPresignedUrlForUploadDoc(input: $input) { document { url } encodedUploadData }
    }`,
    { input: { documentKey: document.remoteId } },
  );
  await fetch(given.document.url, { method: 'PUT', body: content, headers: { 'Content-Type': 'application/pdf' } });
  // Uploading and storing are separate so that a test can put other changes between them. The
  // function can also be called repeatedly with the same upload data, to try a refused request
  // again or to repeat an accepted one.
  return async (more: object = {}) => {
    const body = JSON.stringify({ documentId: document._id, encodedUploadData: given.encodedUploadData, ...more });
    const url = `${running.url}/document/v2/sync-file-s3`;
    const response = await fetch(url, { method: 'POST', headers: app.headers, body });
    return response.ok ? 'stored' : (await response.json()).error.code;
  };
}
const storedFile = () => Buffer.from(running.service.storage.getAtOnce(document.remoteId)?.bytes ?? []).toString();

const read = () =>
  mine.app.request<{ document: { manipulationStep: string; thumbnail: string } }>(
    'query ($id: ID!) { document(documentId: $id) { manipulationStep thumbnail } }',
    { id: document._id },
  );

test('accepts only one of two simultaneous deletions of the same page', async () => {
  await annotate('gone', squareOn(0, 'gone'));
  await annotate('behind', squareOn(2, 'behind'));
  document.bookmarks.set(1, new Map([[maya, 'Gone']])).set(3, new Map([[maya, 'Prices']]));
  const answers = await Promise.all([
    removeFirst(mine, { pageRevision: 0, changeId: 'mine', userId: 'somebody' }),
    removeFirst(theirs, { pageRevision: 0, changeId: 'theirs' }),
  ]);
  // Both requests name revision 0, so the one handled first wins and the other is behind. Which
  // one that is isn't fixed, so the expectations are built from the index of the winner.
  const taken = answers.findIndex(({ statusCode }) => statusCode === 200);
  expect(answers[1 - taken]).toMatchObject({ statusCode: 409, code: 'pages_changed' });
  for (const { heard } of [mine, theirs]) {
    await waitFor(() => heard.length);
    // The user id must be that of the signed-in sender. The 'somebody' sent along by the first
    // client may not get through.
    expect(heard).toEqual([
      {
        type: 'REMOVE_PAGE',
        roomId: document._id,
        option: { pagesRemove: [1] },
        userId: [mine, theirs][taken].app.id,
        changeId: ['mine', 'theirs'][taken],
        deletedAnnotIds: ['gone'],
        pageRevision: 1,
      },
    ]);
  }
  // The page attribute goes from 2 to 1 and the bookmark from 3 to 2, while the annotation and the
  // bookmark on the removed page disappear.
  expect(pagesOfAnnotations()).toEqual({ behind: 'page="1"' });
  expect([...document.bookmarks.keys()]).toEqual([2]);
});

test('moves late annotations and bookmarks with their page, and rejects them if it is deleted', async () => {
  const heard: object[] = [];
  theirs.socket.on('annotationChanged', (change) => heard.push(change));
  const bookmarkNews = await mine.app.subscribe(
    'subscription ($input: UpdateDocumentBookmarkInput!) { updateBookmark(input: $input) { bookmarks { page } } }',
    { input: { clientId: mine.app.id, documentId: document._id } },
  );
  await removeFirst(theirs, { pageRevision: 0 });
  // The sender still counts pages as before the removal. Its page="2" is stored and passed on as
  // page="1", together with revision 1.
  expect(await annotate('late', squareOn(2, 'late'), { pageRevision: 0, changeId: 'a' })).toMatchObject({
    statusCode: 200,
  });
  expect(await waitFor(() => heard[0])).toMatchObject({ changeId: 'a', pageRevision: 1, xfdf: squareOn(1, 'late') });
  expect(await annotate('lost', squareOn(0, 'lost'), { pageRevision: 0 })).toMatchObject({ code: 'page_deleted' });
  // The same page="0" that was refused a line earlier is accepted here, because at revision 1 it
  // means the page that moved up.
  expect(await annotate('new', squareOn(0, 'new'), { pageRevision: 1 })).toMatchObject({ statusCode: 200 });
  // A deletion names no page, so it goes through with the old revision although page="0" of
  // revision 0 is gone.
  await annotate('new', '<xfdf><delete><id>new</id></delete></xfdf>', { pageRevision: 0 });
  expect(pagesOfAnnotations()).toEqual({ late: 'page="1"', new: undefined });

  // Bookmark 3 of revision 0 becomes 2. The refused update after it must leave this bookmark in
  // place.
  expect((await bookmark(3, 'Prices', 0)).errors).toBeUndefined();
  expect((await bookmark(1, 'Lost', 0)).errors?.[0].extensions.code).toBe('page_deleted');
  expect([...document.bookmarks.keys()]).toEqual([2]);
  const news = { updateBookmark: { bookmarks: [{ page: 2 }] }, extensions: { pageRevision: 1 } };
  expect(await waitFor(() => bookmarkNews[0])).toEqual(news);
  const stored = await mine.app.request('query ($id: ID!) { getAnnotations(documentId: $id) { xfdf } }', {
    id: document._id,
  });
  expect(stored.extensions).toEqual({ pageRevision: 1 });
});

test('sends a reconnecting client the page changes that it missed', async () => {
  await removeFirst(theirs, { pageRevision: 0, changeId: 'first' });
  await (await upload(theirs, '%PDF-second'))({ pageRevision: 1, pageChange: 'STORE_FILE' });
  await step(theirs, 'ROTATE_PAGE', { rotatePages: [1] }, { pageRevision: 2 });
  await waitFor(() => mine.heard.length === 3);
  const join = (pageRevision?: number) =>
    mine.socket.emitWithAck('connection', { roomId: document._id, user: {}, pageRevision });
  // The removal, the stored file and the rotation make revisions 1, 2 and 3. A client that knows
  // revision 1 gets the last two, and one that names no revision gets none.
  expect(await join(1)).toMatchObject({ statusCode: 200, pageRevision: 3, pageChanges: mine.heard.slice(1) });
  expect(await join()).toMatchObject({ pageRevision: 3, pageChanges: [] });
  // The first step is already part of the stored file.
  const { data, extensions } = await read();
  expect(JSON.parse(data.document.manipulationStep)).toMatchObject([{ type: 'ROTATE_PAGE' }]);
  expect(extensions).toEqual({ pageRevision: 3 });
});

test.each([
  ['with page revisions', { pageRevision: 0, pageChange: 'NEW_CONTENT' }],
  ['without page revisions', {}],
])('rejects an older file after a redaction by an app %s', async (_by, more) => {
  // This file is uploaded before the redaction but stored after it. Its revision 0 is then behind
  // revision 1, so it can't bring the redacted content back.
  const storeOld = await upload(mine, '%PDF-old');
  expect(await (await upload(theirs, '%PDF-redacted'))(more)).toBe('stored');
  expect(await storeOld({ pageRevision: 0, pageChange: 'STORE_FILE' })).toBe('pages_changed');
  expect(storedFile()).toBe('%PDF-redacted');
  await waitFor(() => mine.heard.length);
  expect(mine.heard).toMatchObject([{ type: 'NEW_CONTENT', userId: theirs.app.id, pageRevision: 1 }]);
  // The refused file must not count as a page change, or the revisions of the clients would no
  // longer match.
  expect(document.pageChanges).toHaveLength(1);
});

test('deletes the annotations named by a redaction, and ignores late changes to them', async () => {
  await annotate('under', squareOn(0, 'under'));
  await annotate('beside', squareOn(0, 'beside'));
  const store = await upload(theirs, '%PDF-redacted');
  const pageChange = { type: 'NEW_CONTENT', deletedAnnotIds: ['under'] };
  // Revision 7 is ahead of the document, which is still at 0. The request is refused as a whole,
  // so the annotation it names must survive.
  expect(await store({ pageRevision: 7, pageChange })).toBe('pages_changed');
  expect(pagesOfAnnotations()).toEqual({ under: 'page="0"', beside: 'page="0"' });
  expect(await store({ pageRevision: 0, pageChange })).toBe('stored');
  // Turns the opening and the closing tag into a modification of the annotation, which must not
  // bring it back.
  await annotate('under', squareOn(0, 'under').replaceAll('add>', 'modify>'), { pageRevision: 0 });
  expect(pagesOfAnnotations()).toEqual({ under: undefined, beside: 'page="0"' });
});

test('deletes annotations in a redacted area by users who have not seen the redaction', async () => {
  const squareAt = (id: string, rect: string, more = '') =>
    squareOn(1, id).replace('rect="1,1,9,9"', `rect="${rect}"${more}`);
  const heard: { annotationId: string }[] = [];
  theirs.socket.on('annotationChanged', (change) => heard.push(change));
  const store = await upload(theirs, '%PDF-redacted');
  // The square from 1 to 9 overlaps the redacted box, which goes from 5 to 10 in both directions.
  // The one called 'beside' starts at x = 10 and just touches the edge, so it is kept.
  await annotate('meanwhile', squareAt('meanwhile', '1,1,9,9'), { pageRevision: 0 });
  // Lies at 50 to 60, far from the box, and is deleted because it replies to an annotation that
  // is.
  await annotate('reply', squareAt('reply', '50,50,60,60', ' inreplyto="meanwhile"'), { pageRevision: 0 });
  await annotate('beside', squareAt('beside', '10,1,19,9'), { pageRevision: 0 });
  const redactedAreas = [{ pageIndex: 1, boxes: [[5, 5, 10, 10]], pageRevision: 0 }];
  expect(await store({ pageRevision: 0, pageChange: { type: 'NEW_CONTENT', redactedAreas } })).toBe('stored');
  // Three events come from the annotations drawn above and two from the deletions that the
  // redaction causes, hence the slice from 3.
  await waitFor(() => heard.length === 5);
  expect(heard.slice(3)).toMatchObject([{ annotationId: 'meanwhile' }, { annotationId: 'reply' }]);

  await removeFirst(theirs, { pageRevision: 1 });
  const refused = { statusCode: 409, code: 'annotation_deleted' };
  // The redaction and the removal have made revision 2, and the redacted page now has page="0". A
  // square drawn at revision 0 on page="1" still has to be matched with the area on that page.
  expect(await annotate('offline', squareAt('offline', '1,1,9,9'), { pageRevision: 0 })).toMatchObject(refused);
  // Both the revision and the new position would be fine here. The change is refused because this
  // annotation has been deleted, and the sender has to learn that.
  expect(await annotate('meanwhile', squareAt('meanwhile', '90,1,99,9'), { pageRevision: 2 })).toMatchObject(refused);
  await annotate('offline beside', squareAt('offline beside', '90,1,99,9'), { pageRevision: 0 });
  // Covers the same spot as the refused 'offline', but names revision 2. Its author knew of the
  // redaction, so drawing there is allowed.
  await annotate('informed', squareAt('informed', '1,1,9,9').replace('page="1"', 'page="0"'), { pageRevision: 2 });
  const kept = Object.entries(pagesOfAnnotations()).flatMap(([id, page]) => (page ? id : []));
  expect(kept).toEqual(['beside', 'offline beside', 'informed']);
});

test('signs images only while a stamp shows them, and deletes those of redacted stamps', async () => {
  const { storage } = running.service;
  const images = ['deleted', 'redacted'].map((name) => `images/${document._id}/${name}.png`);
  const stamp = (id: string) => squareOn(0, id).replaceAll('square', 'stamp');
  const signedImages = async () => {
    const query = 'query ($id: ID!) { document(documentId: $id) { imageSignedUrls } }';
    const detail = await theirs.app.get<{ document: { imageSignedUrls: object } }>(query, { id: document._id });
    return Object.keys(detail.document.imageSignedUrls);
  };
  // The image ids lie in the document's own images folder, which imageOf requires of an image that
  // the document doesn't know yet. Each also serves as the id of its stamp.
  for (const imageRemoteId of images) {
    storage.put(imageRemoteId, { bytes: new Uint8Array([1]), mimeType: 'image/png' });
    await annotate(imageRemoteId, stamp(imageRemoteId), { imageRemoteId });
  }
  expect(await signedImages()).toEqual(images);

  // Dated one second after the stamp, 03:04:06 against 03:04:05, because the later of two changes
  // wins.
  await annotate(images[0], `<xfdf><delete><id date="D:20260102030406Z">${images[0]}</id></delete></xfdf>`);
  const store = await upload(theirs, '%PDF-redacted');
  await store({ pageRevision: 0, pageChange: { type: 'NEW_CONTENT', deletedAnnotIds: [images[1]] } });
  expect(await signedImages()).toEqual([]);
  // Undo can still bring the deleted stamp back.
  expect(images.map((remoteId) => storage.has(remoteId))).toEqual([true, false]);
});

test('rejects a redaction that deletes annotations if the user only has an edit link', async () => {
  await annotate('kept', squareOn(0, 'kept'));
  document.sharees.clear();
  // With the shares cleared, the second user can still edit, but only through the link. That isn't
  // enough to delete another user's annotations by a redaction, whether it names an area or the
  // ids.
  document.link = { linkType: 'ANYONE', permission: 'EDITOR' };
  const redactedAreas = [{ pageIndex: 0, boxes: [[0, 0, 99, 99]], pageRevision: 0 }];
  const store = await upload(theirs, '%PDF-redacted');
  for (const removed of [{ redactedAreas }, { deletedAnnotIds: ['kept'] }]) {
    expect(await store({ pageRevision: 0, pageChange: { type: 'NEW_CONTENT', ...removed } })).toBe('no_permission');
  }
  // An ordinary page step that carries a redacted area must not delete annotations either.
  await step(theirs, 'ROTATE_PAGE', { rotatePages: [1] }, { redactedAreas });
  expect(pagesOfAnnotations()).toEqual({ kept: 'page="0"' });
});

test('treats an announced upload without a page revision as a save, not as new content', async () => {
  await removeFirst(mine);
  // Announcing the upload is what marks it as a save here. Without the announcement and without a
  // revision, a file counts as new content, as in the redaction test above.
  const status = { roomId: document._id, isSyncing: true };
  await mine.socket.emitWithAck('statusSyncFileToS3', status);
  await (await upload(mine, '%PDF-second'))();
  await mine.socket.emitWithAck('statusSyncFileToS3', { ...status, isSyncing: false });
  await waitFor(() => theirs.heard.length === 2);
  expect(theirs.heard.map(({ type }) => type)).toEqual(['REMOVE_PAGE', 'STORE_FILE']);
  // A client without page revisions doesn't receive its own step.
  expect(mine.heard.map(({ type }) => type)).toEqual(['STORE_FILE']);
  // The saved file already contains the removal, so no step is left for a reader to apply.
  expect((await read()).data.document.manipulationStep).toBe('');
});

test('treats inserted pages and their file as one change, and moves later annotations', async () => {
  await annotate('behind', squareOn(1, 'behind'));
  // Two pages are inserted, 5 - 3, and they take the place of the second page. The annotation
  // there moves from page="1" to page="3".
  const option = { positionToMerge: 2, totalPagesBeforeMerge: 3, totalPages: 5 };
  const store = await upload(mine, '%PDF-merged');
  // An incomplete option is refused before anything changes, so the same upload can be stored with
  // a complete one afterwards.
  expect(await store({ pageChange: { type: 'MERGE_PAGE', option: {} } })).toBe('invalid_input');
  expect(await store({ pageRevision: 0, changeId: 'merge', pageChange: { type: 'MERGE_PAGE', option } })).toBe(
    'stored',
  );
  expect(pagesOfAnnotations()).toEqual({ behind: 'page="3"' });
  await waitFor(() => mine.heard.length);
  expect(mine.heard).toMatchObject([{ type: 'MERGE_PAGE', option, changeId: 'merge', pageRevision: 1 }]);
  expect((await read()).data.document.manipulationStep).toBe('');
});

test('applies a change only once if it is sent again', async () => {
  const store = await upload(mine, '%PDF-second');
  const file = { pageRevision: 0, pageChange: 'NEW_CONTENT', changeId: 'file' };
  // After the first call the document is at revision 1, so revision 0 alone would be refused the
  // second time. The change id identifies it as a repetition, which is answered like the original.
  expect([await store(file), await store(file)]).toEqual(['stored', 'stored']);
  const { thumbnail } = document;
  const drawn = { pageRevision: 1, changeId: 'drawn' };
  await annotate('drawn', squareOn(0, 'drawn'), drawn);
  const removal = { pageRevision: 1, changeId: 'removal' };
  expect([await removeFirst(mine, removal), await removeFirst(mine, removal)]).toMatchObject([
    { statusCode: 200 },
    { statusCode: 200 },
  ]);
  // The same change was accepted before the page was deleted, so repeating it isn't an error.
  expect(await annotate('drawn', squareOn(0, 'drawn'), drawn)).toMatchObject({ statusCode: 200 });
  // Two more things have happened since, yet the repetition is still recognised. It must not add a
  // page change or set a new thumbnail, which the lines below check.
  expect(await store(file)).toBe('stored');
  expect(document.pageChanges.map(({ type }) => type)).toEqual(['NEW_CONTENT', 'REMOVE_PAGE']);
  // The drawing went with its page, and the repeated command must not have restored it.
  expect(pagesOfAnnotations()).toEqual({});
  expect(document.thumbnail).toBe(thumbnail);
});

test('rejects invalid page changes and files, and moves bookmarks with their page', async () => {
  expect(await (await upload(mine, 'no PDF'))()).toBe('invalid_file_type');
  expect(document.pageChanges).toEqual([]);
  // The files used so far can't have their pages counted, so page 99 would be accepted there. This
  // sample document has a known number of pages.
  document = running.documentNamed('Summer House Renovation.pdf');
  document.bookmarks.set(3, new Map([[maya, 'Prices']]));
  expect(await step(mine, 'REMOVE_PAGE', { pagesRemove: [99] })).toMatchObject({ code: 'invalid_input' });
  expect(await step(mine, 'FOLD_PAGE', { pagesRemove: [1] })).toMatchObject({ code: 'invalid_input' });
  expect(document.pageChanges).toEqual([]);
  // Page 3 goes to the front, so its bookmark becomes 1 and the old pages 1 and 2 become 2 and 3.
  // The other key, 3, is a bookmark that the sample document already had on page 2.
  await step(mine, 'MOVE_PAGE', { pagesToMove: 3, insertBeforePage: 1 });
  expect([...document.bookmarks.keys()]).toEqual([3, 1]);
});

test('copies a document with the page changes that its file lacks', async () => {
  // This file contains the changes up to its own, and the removal below comes after it. The copy
  // therefore needs just the removal.
  await (await upload(mine, '%PDF-second'))({ pageRevision: 0, pageChange: 'STORE_FILE' });
  await removeFirst(mine, { pageRevision: 1 });
  const { duplicateDocument } = await mine.app.get<{ duplicateDocument: { _id: string } }>(
    'mutation ($input: DuplicateDocumentInput!) { duplicateDocument(input: $input) { _id } }',
    {
      input: {
        documentId: document._id,
        newDocumentData: { destinationId: mine.app.id, destinationType: 'PERSONAL', documentName: 'Copy' },
      },
    },
  );
  const copy = running.service.database.documents.get(duplicateDocument._id);
  // The copy counts from the start again: its file is at revision 0 and the removal is its first
  // page change.
  expect(copy).toMatchObject({ pageChanges: [{ type: 'REMOVE_PAGE' }], fileRevision: 0 });
});
