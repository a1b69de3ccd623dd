import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test } from '@playwright/test';
import { createTextChannel } from '../../src/platform/webViews/pageTextChannel';
import type { FromPage } from '../../src/viewer-bridge/document-view/messages';

/** Adds 8 MB of spaces, which PDF viewers ignore. */
function largeFile() {
  const document = readFileSync('e2e/documents/commented-cropped-turned.pdf');
  return new Uint8Array(Buffer.concat([Buffer.from('%PDF-1.7\n'), Buffer.alloc(8_000_000, ' '), document])).buffer;
}

test('a large file reaches the viewer page of phones in small pieces', async ({ page }) => {
  const events: object[] = [];
  let underWay = 0;
  let most = 0;
  const channel = createTextChannel(
    async (text) => {
      underWay += text.length;
      most = Math.max(most, underWay);
      await page.evaluate(
        (given) => (window as unknown as { receiveFromApp(text: string): void }).receiveFromApp(given),
        text,
      );
      underWay -= text.length;
    },
    (message) => {
      const { type, ...given } = message as FromPage;
      if (type === 'ready') {
        channel.post({ type: 'start', platform: 'android' });
        channel.post({ type: 'properties', properties: { document: 'file:///large.pdf', roleOfDocument: 'owner' } });
      } else if (type === 'request') {
        const { requestId } = given as { requestId: number };
        channel.post({ type: 'answer', requestId, value: largeFile() });
      } else if (type === 'event') events.push((given as { event: object }).event);
    },
  );
  await page.exposeFunction('tellApp', channel.receiveText);
  await page.addInitScript('window.ReactNativeWebView = { postMessage: (text) => tellApp(text) }');
  await page.goto(pathToFileURL(resolve('build/viewer-page.html')).href);
  await expect.poll(() => events, { timeout: 40_000 }).toContainEqual({ onDocumentLoaded: true });
  expect(most).toBeLessThan(2_500_000);
});
