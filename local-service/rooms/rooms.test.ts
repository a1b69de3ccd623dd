/*
 * Runs room events through real socket connections against one started service and checks the
 * acknowledgement's status code, the stored records and what other users hear. Four users sign in
 * once and keep their sockets open for the whole run. Nothing resets the documents between tests,
 * so annotation ids are picked per test, and rows of a table can depend on the rows before them.
 * The last test takes away one user's access to the shared document, so tests that need this user
 * there have to come before it.
 */
import type { Socket } from 'socket.io-client';
import { readFileContent } from '../documents/fileContent';
import { type TestApp, TestService, waitFor } from '../testing/TestApp';

let running: TestService;
let documentId: string;
/**
 * Filled in `beforeAll` under the keys of `people`, so a test can name a user by key.
 */
const apps: Record<string, TestApp> = {};
const sockets: Record<string, Socket> = {};
/**
 * The tests rely on different rights in the main document: `maya` and `ingrid` may change
 * annotations of others, `daniel` only his own, and `sofia` may not add one.
 */
const people = {
  maya: 'maya.lindqvist@fernhill.example',
  ingrid: 'ingrid.solberg@harborpine.example',
  daniel: 'daniel.okafor@harborpine.example',
  sofia: 'sofia.castell@castell.example',
};

beforeAll(async () => {
  running = await TestService.start();
  documentId = running.documentNamed('Exhibition Catalogue – Proofs.pdf')._id;
  for (const [name, email] of Object.entries(people)) {
    apps[name] = await running.signIn(email);
    sockets[name] = await apps[name].connect();
    sockets[name].emit('connection', { roomId: documentId, user: {} });
  }
  // The `connection` events above are sent without waiting for an acknowledgement. Until the
  // server lists one open document for each socket, a relayed change could miss a user who hasn't
  // joined the room yet.
  await waitFor(() => running.service.sockets.list().every(({ documentIds }) => documentIds.length === 1));
});
afterAll(async () => {
  for (const app of Object.values(apps)) await app.close();
  await running.service.close();
});

/**
 * Builds a complete command that adds one square. Tests vary the date to decide which of two
 * changes is later, and the color to tell from the stored text which one was kept.
 */
const square = (name: string, author: string, { date = '20260102030405', page = 1, color = '#FF0000' } = {}) =>
  `<?xml version="1.0" encoding="UTF-8" ?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><add><square name="${name}" page="${page}" title="${author}" color="${color}" date="D:${date}Z" rect="1,1,9,9"/></add><modify/><delete/></xfdf>`;

/** Sends one change and resolves to the status code of its acknowledgement. */
async function change(who: string, annotationId: string, xfdf: string, roomId = documentId): Promise<number> {
  // The user fields are wrong on purpose: the server has to replace them with those of the
  // connection's user, which the first test checks by the relayed email.
  const payload = { roomId, annotationId, xfdf, userId: 'somebody', email: 'else' };
  return (await sockets[who].emitWithAck('annotationChanged', payload)).statusCode;
}
/**
 * Falls back to empty text if nothing is stored under the id, so that `toContain` fails with a
 * readable message instead of an exception.
 */
const stored = (id: string) => running.service.database.documents.get(documentId)?.annotations.get(id)?.xfdf ?? '';

test('sends an annotation to all other clients, with the email of the sending user', async () => {
  const heard: Record<string, unknown[]> = { maya: [], ingrid: [] };
  for (const name of Object.keys(heard)) {
    sockets[name].on('annotationChanged', (payload) => heard[name].push(payload));
  }
  expect(await change('ingrid', 'first', square('first', people.ingrid))).toBe(200);
  expect(await waitFor(() => heard.maya[0])).toMatchObject({ documentId, annotationId: 'first', email: people.ingrid });
  // The relay leaves out the sending connection, so the sender has only the acknowledgement and no
  // event.
  expect(heard.ingrid).toEqual([]);
});

// The first row stores `a`, which the third and fourth rows then try to change: a commenter is
// refused, an editor is not.
test.each([
  ['maya', people.maya, 200, 'a'],
  ['daniel', people.daniel, 200, 'b'],
  ['daniel', people.maya, 403, 'a'],
  ['ingrid', people.maya, 200, 'a'],
  ['sofia', people.sofia, 403, 'c'],
])('checks whether %s may send an annotation of %s (status %i)', async (who, author, status, id) => {
  // Derives the minute from the id: `a` has code 97, 97 % 40 is 17, and adding 10 gives 27. The
  // result stays between 10 and 49, so it has two digits for any id, and rows with the same id
  // send the same date.
  expect(await change(who, id, square(id, author, { date: `2026010203${10 + (id.charCodeAt(0) % 40)}05` }))).toBe(
    status,
  );
});

// The last row uses a name that plain objects inherit. A handler lookup that accepted inherited
// members would find a function there instead of answering 404.
test.each([
  [
    'an id that is not a string',
    'annotationChanged',
    { annotationId: { a: 1 }, xfdf: square('odd', people.maya) },
    400,
  ],
  ['a command that is not a string', 'annotationChanged', { annotationId: 'odd', xfdf: [1] }, 400],
  ['a missing command', 'annotationChanged', { annotationId: 'odd', xfdf: null }, 400],
  ['a payload without fields', 'annotationChanged', 'odd', 400],
  ['an event named like an object method', 'toString', {}, 404],
])('rejects %s, and keeps the document readable', async (_fault, event, payload, status) => {
  // Text is sent as it is, because spreading it would turn it into an object with one field per
  // character.
  const fields = typeof payload === 'object' ? { roomId: documentId, ...payload } : payload;
  expect((await sockets.maya.emitWithAck(event, fields)).statusCode).toBe(status);
  const query = 'query ($id: ID!) { getAnnotations(documentId: $id) { annotationId xfdf } }';
  // Reads the whole list as a client would, so this also fails if a malformed entry was stored
  // that the query can't return.
  const { getAnnotations } = await apps.maya.get<{ getAnnotations: object[] }>(query, { id: documentId });
  expect(getAnnotations).not.toContainEqual(expect.objectContaining({ annotationId: 'odd' }));
});

/**
 * Recursive: `nested(2)` is `{ a: { a: {} } }`.
 */
const nested = (depth: number): object => (depth > 0 ? { a: nested(depth - 1) } : {});

// Each list holds the arguments after the event name. In the first row, text stands in the last
// place, where Socket.IO would otherwise pass the acknowledgement function.
test.each<[string, unknown[]]>([
  ['text in place of the acknowledgement', [{}, 'odd']],
  ['4,000 nested objects', [nested(4000)]],
])('goes on after an event with %s', async (_what, content) => {
  const errors = jest.spyOn(console, 'error').mockImplementation();
  sockets.maya.emit('userLogin', ...content);
  // Events of a connection arrive in order, so this acknowledgement shows that the same connection
  // still works after the odd event.
  expect((await sockets.maya.emitWithAck('userLogin', {})).statusCode).toBe(200);
  errors.mockRestore();
});

/**
 * The formatted text stays "Kept" whatever `contents` says. A note with other contents therefore
 * differs from the stored one in its plain text alone.
 */
const note = (name: string, contents: string) =>
  `<text name="${name}" title="${people.maya}" subject="Comment" page="0" rect="1,1,9,9"><contents>${contents}</contents><trn-custom-data bytes="{&quot;styledComment&quot;:&quot;Kept&quot;}"/></text>`;
const own = `<square name="own" page="0" title="${people.daniel}" rect="1,1,9,9"/>`;
const removal = '<delete><id>kept</id></delete>';

// In each row a commenter sends a command that touches the editor's comment `kept`. The first
// column after the title is the id that the payload claims, which may differ from the ids inside
// the command. Only the last row leaves the text as it was and may therefore change `kept`.
test.each([
  ['deletes it under the id of their own annotation', 'own', removal, 400],
  ['deletes it while adding their own annotation', 'own', `<add>${own}</add>${removal}`, 200],
  ['deletes it inside their own annotation', 'own', `<add>${own.replace('/>', `>${removal}</square>`)}</add>`, 400],
  ['changes it under the id of their own annotation', 'own', `<modify>${note('kept', 'Other')}</modify>`, 400],
  ['deletes it in the form of resolving it', 'kept', note('kept', 'Kept') + removal, 403],
  [
    'changes it in the form of resolving it',
    'kept',
    `${note('kept', 'Kept')}<modify>${note('kept', 'Other')}</modify>`,
    400,
  ],
  [
    'moves it into a thread',
    'kept',
    `<modify>${note('kept', 'Kept').replace(' page', ' inreplyto="own" page')}</modify>`,
    403,
  ],
  ['changes only its plain text', 'kept', `<modify>${note('kept', 'Other')}</modify>`, 403],
  ['resolves it', 'kept', `<modify>${note('kept', 'Kept')}</modify>`, 200],
])("keeps the text of another user's comment if a commenter %s", async (_how, annotationId, content, status) => {
  // Repeated for each row, so that a row also works when it is run alone.
  await change('maya', 'kept', `<xfdf><add>${note('kept', 'Kept')}</add></xfdf>`);
  const heard: { annotationId: string; xfdf: string }[] = [];
  sockets.maya.on('annotationChanged', (payload) => heard.push(payload));
  expect(await change('daniel', annotationId, `<xfdf>${content}</xfdf>`)).toBe(status);
  expect(stored('kept')).toContain('<contents>Kept');
  // Matters for the rows sent under `own`: even where the change is accepted, the part about
  // `kept` must not be relayed to others.
  expect(heard.filter(({ xfdf }) => annotationId === 'own' && xfdf.includes('kept'))).toEqual([]);
  // Without a listener as second argument, this removes all listeners of the event from the
  // socket, so they don't pile up from row to row.
  sockets.maya.off('annotationChanged');
});

/**
 * Returns a function of the id, because the table below is built before the id of the comment in
 * the file is known. The name replaces that of the note's author, and the date is inserted before
 * the page attribute.
 */
const signedBy =
  (title: string, date = '20260102030405') =>
  (id: string) =>
    `<modify>${note(id, 'Other').replace(people.maya, title).replace(' page', ` date="D:${date}Z" page`)}</modify>`;
const deletion = (id: string) => `<delete><id>${id}</id></delete>`;
/** The comment in the file, resolved by the viewer. The formatted text has a line break in place of the first space. */
const resolved =
  (text: string, rect = '480,700,500,720') =>
  (id: string) =>
    `<modify><text name="${id}" title="Erik Lund" subject="Comment" state="Completed" flags="hidden,print" date="D:20260102030400Z" page="0" rect="${rect}"><contents>${text}</contents><trn-custom-data bytes='{"styledComment":"&lt;p>${text.replace(' ', '&lt;/p>&lt;p>')}&lt;/p>"}'/></text></modify>`;
/**
 * Has to match the comment in the PDF file: a commenter may resolve it with this text, but not
 * with another text or position.
 */
const question = 'Does this include the harbour fees?';
/**
 * Ignores the id that the table passes in. The id is sent in the payload only, so the value is
 * filed under the id of a comment.
 */
const fieldValue = () => '<fields><field name="a"><value>1</value></field></fields>';

// The order of rows matters. The filled-in field comes before the attempt to change the comment
// with the same id, so a field value must not make its sender the author. The resolution is dated
// five seconds before the editor's change, and the new comment one second before the change signed
// "Guest", so the later rows aren't outdated.
test.each([
  ['a commenter changes a comment in the file', 'daniel', 'file', signedBy(people.daniel), 403],
  [
    'a commenter changes a comment in the file under the name of its author',
    'daniel',
    'file',
    signedBy('Erik Lund'),
    403,
  ],
  ['a commenter deletes a comment in the file', 'daniel', 'file', deletion, 403],
  ['a commenter resolves a comment in the file with other text', 'daniel', 'file', resolved('Agreed'), 403],
  [
    'a commenter resolves a comment in the file at another position',
    'daniel',
    'file',
    resolved(question, '1,1,21,21'),
    403,
  ],
  ['a user of the link fills in a form field with the id of a comment', 'sofia', 'file', fieldValue, 200],
  ['a user of the link changes the comment with that id', 'sofia', 'file', signedBy(people.sofia), 403],
  ['a commenter resolves a comment in the file', 'daniel', 'file', resolved(question), 200],
  ['an editor changes a comment in the file under their own name', 'maya', 'file', signedBy(people.maya), 403],
  ['an editor changes a comment in the file', 'maya', 'file', signedBy('Erik Lund'), 200],
  ['a commenter adds a comment under the name of another user', 'daniel', 'new', signedBy(people.maya), 403],
  ['a commenter adds a comment', 'daniel', 'new', signedBy(people.daniel), 200],
  ['a commenter changes their comment under the name of another user', 'daniel', 'new', signedBy(people.maya), 403],
  ['a commenter changes their comment without a name', 'daniel', 'new', signedBy('Guest', '20260102030406'), 200],
  [
    'a commenter changes their comment with a date in the year 9999',
    'daniel',
    'new',
    signedBy(people.daniel, '99991231235959'),
    400,
  ],
  [
    'a commenter changes their comment with a date in eight years',
    'daniel',
    'new',
    signedBy(people.daniel, '20340102030405'),
    400,
  ],
])(
  'checks the stored author of an annotation, not the name in a change (%s)',
  async (_who, who, where, write, status) => {
    // Uses a document of its own, with rights set directly in the records: the commenter is listed
    // as a sharee, while the user of the link has no entry here.
    const document = running.documentNamed('Sailing Trip Budget.pdf');
    document.sharees.set(people.daniel, 'VIEWER');
    document.link = { linkType: 'ANYONE', permission: 'EDITOR' };
    // Fills `fileContent`, from which the next line takes the id of the comment.
    await readFileContent(running.service, document);
    const inFile = [...(document.fileContent?.annotations ?? [])].find(([, { author }]) => author === 'Erik Lund');
    const id = where === 'file' ? String(inFile?.[0]) : where;
    // Covers both maps, since a comment and a form field can share an id.
    const stored = () => [document.annotations.get(id), document.fieldValues.get(id)];
    const before = stored();
    expect(await change(who, id, `<xfdf>${write(id)}</xfdf>`, document._id)).toBe(status);
    // Compares by identity: a refused change must leave both entries the very same objects, and an
    // accepted one must put a new object in at least one map.
    expect(stored().every((each, index) => each === before[index])).toBe(status !== 200);
    expect(document.annotations.get(id)?.xfdf ?? '').not.toContain('Guest');
  },
);

// Adding and then deleting a comment called `Total` must leave the field value of that name alone,
// as the two are kept in separate maps.
test('keeps the value of a form field if a commenter uses its name for a comment', async () => {
  await change('maya', 'Total', '<xfdf><fields><field name="Total"><value>500</value></field></fields></xfdf>');
  expect(await change('daniel', 'Total', square('Total', people.daniel))).toBe(200);
  expect(await change('daniel', 'Total', `<xfdf>${deletion('Total')}</xfdf>`)).toBe(200);
  const query = 'query ($id: ID!) { getAnnotations(documentId: $id) { xfdf } }';
  const { getAnnotations } = await apps.maya.get<{ getAnnotations: object[] }>(query, { id: documentId });
  expect(getAnnotations).toContainEqual({ xfdf: expect.stringContaining('<value>500</value>') });
});

test('keeps the later of two simultaneous changes, whichever arrives last', async () => {
  await change('maya', 'both', square('both', people.maya, { date: '20260102030409', color: '#00FF00' }));
  // Arrives last but is dated two seconds earlier, at 07 instead of 09, so the green version has
  // to stay.
  await change('ingrid', 'both', square('both', people.maya, { date: '20260102030407', color: '#0000FF' }));
  expect(stored('both')).toContain('#00FF00');
});

test('stores the deletion of a reply exactly as it was sent', async () => {
  await change('ingrid', 'reply', square('reply', people.ingrid));
  const removal = '<xfdf><text inreplyto="both"/><delete><id date="D:20260102030409Z">reply</id></delete></xfdf>';
  await change('ingrid', 'reply', removal);
  // The square had a title and the deletion has none, so a title here would mean that something
  // was added to the command or kept from before.
  expect(stored('reply')).not.toContain('title');
});

test('reports a deleted annotation to a user who changes it, unless that user deleted it', async () => {
  const removal = '<xfdf><delete><id date="D:20260102030409Z">gone</id></delete></xfdf>';
  await change('ingrid', 'gone', square('gone', people.ingrid, { date: '20260102030401' }));
  await change('ingrid', 'gone', removal);
  expect(await change('maya', 'gone', square('gone', people.ingrid, { date: '20260102030405' }))).toBe(409);
  // Both changes are dated before the deletion. The user who deleted the annotation gets 200
  // rather than a conflict, yet the change isn't stored, as the next line checks.
  expect(await change('ingrid', 'gone', square('gone', people.ingrid, { date: '20260102030405' }))).toBe(200);
  expect(stored('gone')).toContain('<delete>');
});

test('rejects a reply to a deleted thread, but not its deletion', async () => {
  const reply = square('answer', people.ingrid).replace('<square', '<square inreplyto="thread"');
  await change('maya', 'thread', square('thread', people.maya));
  expect(await change('ingrid', 'answer', reply)).toBe(200);
  await change('maya', 'thread', '<xfdf><delete><id>thread</id></delete></xfdf>');
  // Only the name differs from the reply accepted above; the refusal comes from the thread having
  // been deleted in between.
  expect(await change('ingrid', 'late', reply.replaceAll('answer', 'late'))).toBe(409);
  expect(await change('ingrid', 'answer', '<xfdf><delete><id>answer</id></delete></xfdf>')).toBe(200);
});

test('keeps an annotation deleted if an earlier change is sent again', async () => {
  // Built by hand because the helper of the same name sends no `changeId`, by which a repeated
  // change is recognized.
  const change = {
    roomId: documentId,
    annotationId: 'twice',
    xfdf: square('twice', people.ingrid),
    changeId: 'ingrid-1',
  };
  await sockets.ingrid.emitWithAck('annotationChanged', change);
  await sockets.maya.emitWithAck('annotationChanged', {
    ...change,
    xfdf: '<xfdf><delete><id>twice</id></delete></xfdf>',
    changeId: 'maya-1',
  });
  // Identical to the first event, `changeId` included, as when a client sends again after a lost
  // acknowledgement.
  await sockets.ingrid.emitWithAck('annotationChanged', change);
  expect(stored('twice')).toContain('<delete>');
});

test('hides the saving overlay of other users if the saving client disconnects', async () => {
  // A second connection of the same user, so that closing it leaves the shared socket open for
  // later tests.
  const saver = await apps.maya.connect();
  const heard: object[] = [];
  sockets.ingrid.on('statusSyncFileToS3', (payload) => heard.push(payload));
  await saver.emitWithAck('statusSyncFileToS3', { roomId: documentId, isSyncing: true });
  saver.disconnect();
  // The first event is the relayed start of saving; the second comes from the server itself once
  // the connection is gone.
  await waitFor(() => heard.length === 2);
  expect(heard[1]).toEqual({ roomId: documentId, isSyncing: false, isFailed: true });
});

// Each row overrides fields of an otherwise valid notice. Listing one email twice shrinks the set
// to one entry for two emails, which is enough to reject the whole notice.
test.each([
  ['every other user in the thread, once', {}, [people.maya, people.daniel]],
  ['nobody if a field is missing', { replyContent: '' }, []],
  ['nobody if a user is listed twice', { commenterEmails: [people.maya, people.maya] }, []],
  ['nobody if the author of the reply is listed', { commenterEmails: [people.ingrid] }, []],
])('sends the email about a reply to %s', async (_whom, change, told) => {
  const { faults } = running.service;
  // Remembers the number of the last log entry, or 0 for an empty log, so that mails of earlier
  // tests aren't counted.
  const before = faults.logAfter(0).at(-1)?.n ?? 0;
  const time = new Date().toISOString();
  // The sender's own id is required as `commenter.id`. No annotation is stored under the given id,
  // and the notice is still valid, since a thread may exist in the file alone.
  await sockets.ingrid.emitWithAck('sendEmailReplyComment', {
    commenter: { name: 'Ingrid', id: apps.ingrid.id },
    documentId,
    time,
    comment: '<p>Yes</p>',
    annotationId: 'in the file alone',
    ownerComment: people.maya,
    commenterEmails: [people.maya, people.daniel],
    annotation: { comments: [{ email: people.daniel, time, content: 'Hm' }] },
    replyContent: '<p>Yes</p>',
    ...change,
  });
  expect(faults.logAfter(before).flatMap(({ kind, user }) => (kind === 'mail' ? user : []))).toEqual(told);
});

test('notifies a user who loses access, and sends them no more events of the document', async () => {
  const heard: string[] = [];
  sockets.daniel.onAny((event) => heard.push(event));
  await fetch(`${running.url}/control/access`, {
    method: 'POST',
    body: JSON.stringify({ email: people.daniel, documentId }),
  });
  // Only a change made after the access is gone proves anything; one sent earlier could still
  // reach this user rightly.
  await waitFor(() => heard.includes(`removeFromShareList-${documentId}`));
  await change('maya', 'secret', square('secret', people.maya));
  // Events arrive in order, so everything sent to Daniel before has arrived with this acknowledgement.
  await sockets.daniel.emitWithAck('userLogin', {});
  expect(heard).not.toContain('annotationChanged');
});
