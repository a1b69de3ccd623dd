import type { Page } from '@playwright/test';
import { DocumentSteps } from '../e2e/documentSteps';
import { pdfFile } from '../e2e/files';
import { clara, maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt, type TestApp } from '../local-service/testing/TestApp';
import { type Bench, inMs, type Tools } from './tools';

const FILES = 20;
const HEAVY_BYTES = 19 * 1024 * 1024;

async function timed(work: () => Promise<unknown>) {
  const started = performance.now();
  await work();
  return performance.now() - started;
}

/** The drive's picker, open, and what a plain request needs to be let into the same drive. */
async function connectDrive(page: Page, service: string, email: string) {
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  const opened = page.waitForEvent('popup');
  await page.getByText('Import Google Drive file', { exact: true }).click();
  const listing = page.waitForRequest(/\/drive\/v3\/files\?/);
  await (await opened).getByRole('button', { name: email }).click();
  const headers = { Authorization: (await listing).headers().authorization };
  const files = `${service}/google/drive/v3/files`;
  return {
    download: async (id: string) => (await fetch(`${files}/${id}?alt=media`, { headers })).arrayBuffer(),
    async overwrite(id: string, body: BodyInit) {
      const address = `${files.replace('/drive', '/upload/drive')}/${id}?uploadType=media`;
      await fetch(address, { method: 'PATCH', headers: { ...headers, 'Content-Type': 'application/pdf' }, body });
    },
    async list(question: string): Promise<{ id: string; name: string }[]> {
      const types =
        "(mimeType='application/pdf' or mimeType contains 'image/' or mimeType='application/vnd.google-apps.folder')";
      const query = new URLSearchParams({ q: `${question} and ${types}`, pageSize: String(FILES) });
      return (await (await fetch(`${files}?${query}`, { headers })).json()).files;
    },
  };
}

async function upload(app: TestApp, content: BlobPart, name: string) {
  const form = new FormData();
  form.append('clientId', app.id);
  form.append('files', new Blob([content], { type: 'application/pdf' }), name);
  const { address, headers } = app;
  await (await fetch(`${address}/document/upload`, { method: 'POST', headers, body: form })).text();
}

async function choose(page: Page, names: string[]) {
  for (const name of names) await page.getByRole('checkbox', { name, exact: true }).click();
  await page.getByRole('button', { name: 'Select' }).click();
}

/** From the tap to the first page: out of the drive, and out of the service's storage after a plain download. */
async function timeOpening({ openPage, service }: Tools) {
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const drive = await connectDrive(page, service, maya);
  const name = 'Conference Programme';
  const { id } = (await drive.list("'me' in owners and 'root' in parents")).find(
    (file) => file.name === `${name}.pdf`,
  ) ?? { id: '' };
  const { buffer } = await pdfFile('Heavy.pdf', { extraBytes: HEAVY_BYTES });
  await drive.overwrite(id, new Uint8Array(buffer));
  await choose(page, [`${name}.pdf`]);
  await upload(await signInAt(service, maya), new Uint8Array(buffer), 'Heavy.pdf');

  const document = new DocumentSteps(page);
  await page.getByText('Heavy', { exact: true }).waitFor();
  const fromStorage = await timed(() => document.open('Heavy'));
  await document.leave();
  const plain = await timed(() => drive.download(id));
  const fromDrive = await timed(() => document.open(name));
  await page.context().close();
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
  const plain = await timed(async () => {
    for (const { id, name } of files) await upload(app, await drive.download(id), name);
  });
  await page.getByRole('button', { name: 'Bank statements', exact: true }).click();
  await choose(
    page,
    files.map(({ name }) => name),
  );
  const imported = await timed(async () => {
    await page.getByRole('button', { name: 'No', exact: true }).click();
    await page.getByRole('button', { name: `${files.length} completed` }).waitFor({ timeout: 600_000 });
  });
  await page.context().close();
  return { imported, plain };
}

const compared = (app: number, plain: number) => `${inMs(app)} / ${inMs(plain)} = ${(app / plain).toFixed(1)}`;

export const cloudBench: Bench = async (tools) => {
  const opening = await timeOpening(tools);
  const importing = await timeImport(tools);
  tools.report('Cloud drives', {
    'tap to first page, 20 MB from Drive / download and storage': compared(opening.fromDrive, opening.plain),
    [`${FILES} Drive files into a Zurava / plain requests`]: compared(importing.imported, importing.plain),
  });
};
