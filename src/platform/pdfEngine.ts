import type { EngineOperations } from '@/viewer-bridge/document-view/messages';
import { fileStore } from './fileStore';
import { findImageType } from './imageType';
import { ObservableValue } from './observableValue';
import { PageConnection, type WithFilePaths } from './pageConnection';
import { randomId } from './randomId';
import { temporaryFolder } from './temporaryFolder';

/**
 * What the app needs of PDF files beside viewing them. The viewer page's engine does it, in a hidden frame that
 * `PdfEngineFrame` draws while there is work; one large file at a time.
 */

const THUMBNAIL_SIDE = 400;
/** Starting the engine takes a second, and work often comes in rows. */
const ENGINE_IDLE_TIMEOUT_MS = 30_000;
/** On its way to the engine and back, a small file waits longer than the engine works: the next one follows at once. */
const SMALL_FILE = 1_000_000;

/** Of the hidden frame, while there is work for it. */
export const engineConnection = new ObservableValue<PageConnection | undefined>(undefined);
let nextTurn: Promise<void> = Promise.resolve();
let openTaskCount = 0;
let idleTimer: ReturnType<typeof setTimeout> | undefined;

function setConnection(next: PageConnection | undefined) {
  engineConnection.get()?.close();
  engineConnection.set(next);
}

type EngineResult<Name extends keyof EngineOperations> = WithFilePaths<ReturnType<EngineOperations[Name]>>;

type OtherArguments<Name extends keyof EngineOperations> =
  Parameters<EngineOperations[Name]> extends [ArrayBuffer, ...infer Others] ? Others : never;

async function withEngine<Result>(task: (letNextIn: () => void) => Promise<Result>): Promise<Result> {
  const turn = nextTurn;
  let letNextIn = () => {};
  nextTurn = new Promise((resolve) => {
    letNextIn = resolve;
  });
  await turn;
  clearTimeout(idleTimer);
  openTaskCount += 1;
  if (!engineConnection.get()) setConnection(new PageConnection(() => {}));
  try {
    return await task(letNextIn);
  } finally {
    letNextIn();
    openTaskCount -= 1;
    if (!openTaskCount) idleTimer = setTimeout(() => setConnection(undefined), ENGINE_IDLE_TIMEOUT_MS);
  }
}

/** For a file that is still on its way here. */
export const prepareEngine = () => withEngine(async () => {});

/** The file is only read when its turn has come. */
const callEngine = <Name extends keyof EngineOperations>(
  operation: Name,
  path: string,
  ...given: OtherArguments<Name>
): Promise<EngineResult<Name>> =>
  withEngine(async (letNextIn) => {
    const [file, size] = await Promise.all([fileStore.readForPage(path), fileStore.size(path)]);
    if (size < SMALL_FILE) letNextIn();
    const ask = (content: typeof file) => engineConnection.get()?.call(operation, ...([content, ...given] as never));
    // Phones end pages when memory is short, and Android with their window. A second time it may be the file's doing.
    const result = (await ask(file)) ?? (await ask(await fileStore.readForPage(path)));
    if (result === undefined) throw new Error('The PDF engine ended');
    return result as EngineResult<Name>;
  });

/** Whoever asks whether a file opens often wants its picture next: it is at hand then, by the file's path. */
const firstPages = new Map<string, string>();

async function inspectFile(path: string, password: string) {
  const { state, firstPage } = await callEngine('inspectFile', path, password, THUMBNAIL_SIDE);
  if (firstPage) firstPages.set(path, firstPage);
  else firstPages.delete(path);
  return state;
}

const isPdf = (type: string) => /pdf/i.test(type);

const isRemote = (address: string) => /^https?:/.test(address);

/** A copy goes with its question, and with the next start when the app was closed over it. */
const copyFolder = `${temporaryFolder}pdf-engine/`;

/** Files of the web are fetched once, for this and every later call. */
async function downloadIfRemote(address: string) {
  if (!isRemote(address)) return address;
  const path = `${copyFolder}${randomId()}.pdf`;
  await fileStore.download(address, path);
  return path;
}

/** Page 1 as a JPEG picture. Fails for what isn't a PDF file. */
export async function generateThumbnail(path: string, password: string, mimeType: string): Promise<{ uri: string }> {
  if (!isPdf(mimeType)) throw new Error('Only PDF files have a page to show');
  if (!firstPages.has(path)) await inspectFile(path, password);
  const uri = firstPages.get(path);
  firstPages.delete(path);
  if (!uri) throw new Error('No page can be shown');
  return { uri };
}

/** Ends what `isPDFRequiredPassword` fetched. Files that lay on the device before stay. */
export async function discardCopy(path: string) {
  if (!path.startsWith(copyFolder)) return;
  const picture = firstPages.get(path);
  firstPages.delete(path);
  await Promise.allSettled([path, ...(picture ? [picture] : [])].map((file) => fileStore.remove(file)));
}

/**
 * `url`: where the file lies for every later call; whoever gave an address of the web drops that copy in the end. The
 * texts of the failures are known to the callers.
 */
export async function isPDFRequiredPassword(address: string, type: string) {
  const url = await downloadIfRemote(address);
  if (!isPdf(type)) return { requiredPassword: false, url };
  try {
    let state = await inspectFile(url, '');
    // The viewer repairs what it gets from the web by itself: its password is asked for and tried as there.
    if (state === 'damaged' && url !== address) {
      await recoverPDFFile({ uri: url });
      state = await inspectFile(url, '');
    }
    if (state === 'damaged') throw new Error('PDF CORRUPTED');
    return { requiredPassword: state === 'password', url };
  } catch (error) {
    await discardCopy(url);
    throw error;
  }
}

export const decryptPDF = async (path: string, password: string) => (await inspectFile(path, password)) === 'open';

/** The service stores any PDF as it is: the file itself is the prepared one, once it is known to open. */
export async function prepareUpload(path: string, password: string) {
  const isJustOpened = firstPages.has(path);
  if (!isJustOpened && !(await decryptPDF(path, password))) throw new Error('The file does not open');
  return path;
}

async function readStart(address: string) {
  if (!isRemote(address)) return fileStore.readBytes(address);
  const answer = await fetch(address, { headers: { Range: 'bytes=0-15' } });
  return new Uint8Array(await answer.arrayBuffer());
}

/** Whether the file is a picture that pages can hold, whatever its name says. */
export async function loadDocumentImage(address: string) {
  const type = findImageType(await readStart(address));
  return type === 'image/png' || type === 'image/jpeg';
}

/** Repairs the file in place; leaves it as it is when no page could be saved. */
export async function recoverPDFFile({ uri }: { uri: string }) {
  const repaired = await callEngine('repairFile', uri);
  await fileStore.move(repaired, uri);
  firstPages.delete(uri);
}
