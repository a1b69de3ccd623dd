import { signInAt } from '../local-service/testing/TestApp';
import { expect, test } from './fixtures';
import { maya } from './people';

declare global {
  interface Window {
    playground: { call(operation: string, ...given: unknown[]): Promise<unknown> };
  }
}

test('the playground opens a file without signing in, logs events and runs operations', async ({ page, service }) => {
  const [{ signedUrl }] = await (await signInAt(service, maya)).ownDocuments();
  await page.goto(`/playground?file=${encodeURIComponent(signedUrl)}`);
  await expect(page.getByRole('log')).toContainText('onDocumentLoaded');
  expect(await page.evaluate(() => window.playground.call('getPageCount'))).toBeGreaterThan(0);

  await page.goto(`/playground?file=${encodeURIComponent(`${service}/no-such-file.pdf`)}`);
  await expect(page.getByRole('log')).toContainText('onDocumentError');
});
