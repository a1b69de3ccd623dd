/*
 * Checks the document lists through GraphQL requests against a running service: paging through
 * 5,000 documents, folder content, and starred documents. One service is started for all the
 * tests, and each signs in as a different user. The helper `read` requests one page and unwraps
 * it, so that a test passes only what differs from the default tab and quantity.
 */
import { type TestApp, TestService } from '../testing/TestApp';

type Page = { getDocuments: { cursor: string; hasNextPage: boolean; total: number; documents: { _id: string }[] } };
const list = `query ($input: GetPersonalWorkspaceDocumentsInput!) {
  getDocuments(input: $input) { cursor hasNextPage total documents { _id name signedUrl } }
}`;

let running: TestService;
beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

const read = async (
  app: TestApp,
  query: { cursor?: string; searchKey?: string; minimumQuantity?: number } = {},
  tab = 'MY_DOCUMENT',
) => (await app.get<Page>(list, { input: { tab, query: { minimumQuantity: 15, ...query } } })).getDocuments;

test('lists 5,000 documents page by page without duplicates, gaps or delays', async () => {
  await fetch(`${running.url}/control/people`, {
    method: 'POST',
    body: JSON.stringify({ email: 'archive@mailbox.example', documents: 5000 }),
  });
  const app = await running.signIn('archive@mailbox.example');
  // Reads once before the measurement, so that one-time work of the first request isn't counted.
  await read(app);
  const before = process.cpuUsage();
  for (let round = 0; round < 10; round += 1) await read(app);
  // Measures CPU time, which other processes don't affect. A page usually takes about 10 ms.
  const { user, system } = process.cpuUsage(before);
  // `cpuUsage` counts microseconds, so dividing by 1,000 and by the 10 rounds gives milliseconds
  // per page: 100,000 in total would be 10 ms.
  expect((user + system) / 10_000).toBeLessThan(100);

  const seen: string[] = [];
  // The first round has no cursor and so starts at the top. With 400 per page, 5,000 documents
  // take 13 rounds, the last with 200.
  for (let cursor: string | undefined, isLast = false; !isLast; ) {
    const page = await read(app, { cursor, minimumQuantity: 400 });
    seen.push(...page.documents.map(({ _id }) => _id));
    // Opening a document that was already listed gives it a new access time in the middle of
    // paging. The next page must not shift because of it.
    await app.get('query ($id: ID!) { document(documentId: $id) { _id } }', { id: seen[0] });
    cursor = page.cursor;
    isLast = !page.hasNextPage;
  }
  // A duplicate would make the set smaller than the array, and a gap would leave both short of
  // 5,000.
  expect(new Set(seen).size).toBe(5000);
  expect(seen).toHaveLength(5000);
});

test('lists a document in a folder only in search results', async () => {
  const app = await running.signIn('maya.lindqvist@fernhill.example');
  const hidden = [...running.service.database.documents.values()].find(
    ({ folderId, ownerId }) => folderId && ownerId === app.id,
  );
  const isListed = ({ documents }: Page['getDocuments']) => documents.some(({ _id }) => _id === hidden?._id);
  expect(isListed(await read(app))).toBe(false);
  // This also fails if no document in a folder was found above, since nothing would then match its
  // id.
  expect(isListed(await read(app, { searchKey: hidden?.name.toLowerCase() }))).toBe(true);
});

test('lists a starred document that is open to anyone with the link, until it is restricted', async () => {
  const app = await running.signIn('walter.brandt@mailbox.example');
  const document = running.documentNamed('Book Club Notes.pdf');
  const star = 'mutation ($id: ID!) { starDocument(input: { documentId: $id }) { statusCode } }';
  document.link = { linkType: 'ANYONE', permission: 'SPECTATOR' };
  await app.get(star, { id: document._id });
  const starred = async () => (await read(app, {}, 'STARRED')).documents.map(({ _id }) => _id);
  expect(await starred()).toEqual([document._id]);
  // The star itself stays on the document, so the tab must leave it out because of the link alone.
  document.link.linkType = 'INVITED';
  expect(await starred()).toEqual([]);
});
