import { signInAt } from '../local-service/testing/TestApp';
import { expect, test } from './fixtures';
import { maya } from './people';

declare global {
  interface Window {
    playground: { call(operation: string, ...given: unknown[]): Promise<unknown> };
  }
}

const FIRST = `query ($input: GetPersonalWorkspaceDocumentsInput!) {
  getDocuments(input: $input) { documents { signedUrl } }
}`;

test('the playground opens a file without signing in, tells every event and takes operations', async ({
  page,
  service,
}) => {
  const app = await signInAt(service, maya);
  const { getDocuments } = await app.get<{ getDocuments: { documents: { signedUrl: string }[] } }>(FIRST, {
    input: { tab: 'MY_DOCUMENT', query: { minimumQuantity: 1 } },
  });
  const { signedUrl } = getDocuments.documents[0];
  await page.goto(`/playground?file=${encodeURIComponent(signedUrl)}`);
  await expect(page.getByRole('log')).toContainText('onDocumentLoaded');
  expect(await page.evaluate(() => window.playground.call('getPageCount'))).toBeGreaterThan(0);

  await page.goto(`/playground?file=${encodeURIComponent(`${service}/no-such-file.pdf`)}`);
  await expect(page.getByRole('log')).toContainText('onDocumentError');
});
