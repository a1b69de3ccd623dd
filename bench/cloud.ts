/*
 * Compares the app's work with Google Drive to the same transfers made by plain requests. The app
 * runs in a browser page, and the plain requests borrow the authorization that this page sends to
 * the drive, so both reach the same files. One part opens a heavy file, the other imports a
 * folder, each with its own user and page. The plain times serve as the baseline in the report.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps } from '../e2e/documentSteps';
import { pdfFile } from '../e2e/files';
import { clara, maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { type Bench, compared, type Tools, timeOf } from './tools';

/**
 * Also the page size of each listing, so at most this many files are imported.
 */
const FILES = 20;
/**
 * Added to a small PDF: 19,922,944 bytes, which the report rounds to 20 MB.
 */
const HEAVY_BYTES = 19 * 1024 * 1024;

/** Opens the Google Drive picker. Returns functions that access the same drive with plain requests. */
async function connectDrive(page: Page, service: string, email: string) {
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  // Like the wait for the listing below, this starts before the click that causes the event, which
  // could otherwise be missed.
  const opened = page.waitForEvent('popup');
  await page.getByText('Import Google Drive file', { exact: true }).click();
  const listing = page.waitForRequest(/\/drive\/v3\/files\?/);
  await (await opened).getByRole('button', { name: email }).click();
  const headers = { Authorization: (await listing).headers().authorization };
  const files = `${service}/google/drive/v3/files`;
  return {
    download: async (id: string) => (await fetch(`${files}/${id}?alt=media`, { headers })).arrayBuffer(),
    async overwrite(id: string, body: BodyInit) {
      // Uploads have a path of their own: `/google/drive/v3/files` becomes
      // `/google/upload/drive/v3/files`.
      const url = `${files.replace('/drive', '/upload/drive')}/${id}?uploadType=media`;
      await fetch(url, { method: 'PATCH', headers: { ...headers, 'Content-Type': 'application/pdf' }, body });
    },
    async list(question: string): Promise<{ id: string; name: string }[]> {
      // The parentheses keep the `or` terms together. Without them, `and` would bind the question
      // to the first type only.
      const types =
        "(mimeType='application/pdf' or mimeType contains 'image/' or mimeType='application/vnd.google-apps.folder')";
      const query = new URLSearchParams({ q: `${question} and ${types}`, pageSize: String(FILES) });
      return (await (await fetch(`${files}?${query}`, { headers })).json()).files;
    },
  };
}

async function choose(page: Page, names: string[]) {
  for (const name of names) await page.getByRole('checkbox', { name, exact: true }).click();
  await page.getByRole('button', { name: 'Select' }).click();
}

/**
 * Measures the time from the tap to the first page: from Google Drive, and from the service's storage plus a plain
 * download.
 */
async function timeOpening({ openPage, service }: Tools) {
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const drive = await connectDrive(page, service, maya);
  const name = 'Conference Programme';
  const { id } = (await drive.list("'me' in owners and 'root' in parents")).find(
    (file) => file.name === `${name}.pdf`,
  ) ?? { id: '' };
  const { buffer } = await pdfFile('Heavy.pdf', { extraBytes: HEAVY_BYTES });
  // Must come before the file is chosen, so that the app finds the heavy content in the drive. The
  // same bytes are uploaded as a second document, which makes the two openings comparable.
  await drive.overwrite(id, new Uint8Array(buffer));
  await choose(page, [`${name}.pdf`]);
  await (await signInAt(service, maya)).upload(new Uint8Array(buffer), 'Heavy.pdf');

  const document = new DocumentSteps(page);
  await page.getByText('Heavy', { exact: true }).waitFor();
  const fromStorage = await timeOf(() => document.open('Heavy'));
  await document.leave();
  const plain = await timeOf(() => drive.download(id));
  const fromDrive = await timeOf(() => document.open(name));
  await page.context().close();
  // If the download takes 400 ms and opening from storage 900 ms, the baseline is 1,300 ms.
  return { fromDrive, plain: plain + fromStorage };
}

async function timeImport({ openPage, service }: Tools) {
  const page = await openPage();
  await startAs(page, clara, 'Harbor & Pine');
  await page.getByRole('tab', { name: 'Harbor & Pine' }).click();
  const drive = await connectDrive(page, service, clara);
  const folder = (await drive.list("'me' in owners and 'root' in parents")).find(
    ({ name }) => name === 'Bank statements',
  );
  const files = await drive.list(`'${folder?.id}' in parents`);
  const app = await signInAt(service, clara);
  // Downloads and uploads one file after the other, without overlap.
  const plain = await timeOf(async () => {
    for (const { id, name } of files) await app.upload(await drive.download(id), name);
  });
  await page.getByRole('button', { name: 'Bank statements', exact: true }).click();
  await choose(
    page,
    files.map(({ name }) => name),
  );
  // Choosing the files isn't counted. The time runs from the answer "No" until the button reports
  // all files as completed, for which it allows ten minutes.
  const imported = await timeOf(async () => {
    await page.getByRole('button', { name: 'No', exact: true }).click();
    await page.getByRole('button', { name: `${files.length} completed` }).waitFor({ timeout: 600_000 });
  });
  await page.context().close();
  return { imported, plain };
}

export const cloudBench: Bench = async (tools) => {
  const opening = await timeOpening(tools);
  const importing = await timeImport(tools);
  tools.report('Cloud drives', {
    'tap to first page, 20 MB from Drive / download and storage': compared(opening.fromDrive, opening.plain),
    [`${FILES} Drive files into a Zurava / plain requests`]: compared(importing.imported, importing.plain),
  });
};
