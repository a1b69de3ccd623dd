/*
 * Times how long the app takes to store a large PDF after one of its pages was turned, and sets
 * this beside the bare requests for a file of the same size. A request client uploads the
 * document, then the browser opens and rotates it. The end is read from the log of the service,
 * not from the screen. The plain requests must come last, because they call the path that the wait
 * looks for in the log.
 */
import { expect } from '@playwright/test';
import { DocumentSteps } from '../e2e/documentSteps';
import { pdfFile } from '../e2e/files';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, inMs } from './tools';

const BYTES = 50 * 1024 * 1024;

/** Stores a file with the same requests as the app, for comparison. */
async function timePlainRequests(service: string, documentId: string, file: Buffer) {
  // Signing in and looking up the document happen before the clock starts. The time covers three
  // steps: asking for an upload URL, sending the bytes there, and telling the service to take over
  // the file.
  const app = await signInAt(service, maya);
  const { document } = await app.get<{ document: { remoteId: string } }>(
    'query ($id: ID!) { document(documentId: $id) { remoteId } }',
    { id: documentId },
  );
  const started = Date.now();
  const { getPresignedUrlForUploadDoc: upload } = await app.get<{
    getPresignedUrlForUploadDoc: { document: { url: string }; encodedUploadData: string };
  }>(
    `query ($input: GetPresignedUrlForUploadDocInput!) {
      getPresignedUrlForUploadDoc(input: $input) { document { url } encodedUploadData }
    }`,
    { input: { documentKey: document.remoteId } },
  );
  const headers = { 'content-type': 'application/pdf' };
  // Has to finish before the next request, which refers to the stored bytes through
  // `encodedUploadData`.
  await fetch(upload.document.url, { method: 'PUT', headers, body: new Uint8Array(file) });
  await fetch(`${service}/document/v2/sync-file-s3`, {
    method: 'POST',
    headers: app.headers,
    body: JSON.stringify({ documentId, encodedUploadData: upload.encodedUploadData }),
  });
  return Date.now() - started;
}

/** Measures the time from closing the pages panel until the service has stored the file with the rotated page. */
export const pagesBench: Bench = async ({ control, openPage, service, report }) => {
  const { buffer } = await pdfFile('Heavy.pdf', { extraBytes: BYTES });
  const app = await signInAt(service, maya);
  const documentId = await app.upload(new Uint8Array(buffer), 'Heavy.pdf');

  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const steps = new DocumentSteps(page);
  await steps.open('Heavy');
  await steps.button('Pages').click();
  await steps.button('Select page 1').click();
  await steps.button('Rotate').click();
  // The button is disabled until the page has been rotated.
  await expect(steps.button('Rotate')).toBeEnabled();
  const started = Date.now();
  await steps.frame.getByRole('region', { name: 'Pages' }).getByRole('button', { name: 'Close' }).click();
  // The log is read about every 20 ms, so the result can be late by that much plus one log
  // request, which is little beside the transfer of 50 MB.
  while (!(await control.log()).some(({ name }) => name === '/document/v2/sync-file-s3')) await page.waitForTimeout(20);
  const byApp = Date.now() - started;
  const plain = await timePlainRequests(service, documentId, buffer);
  report('Pages', {
    'a turned page of a 50 MB file is stored': `${inMs(byApp)}, ${(byApp / plain).toFixed(1)} times as long as plain requests`,
  });
};
