import type { EngineOperations } from '@/viewer-bridge/document-view/messages';
import { isWebUrl } from '../basics/isWebUrl';
import { ObservableValue } from '../basics/observableValue';
import { randomId } from '../basics/randomId';
import { fileStore } from '../files/fileStore';
import { findImageType } from '../files/imageType';
import { readForPage } from '../files/readForPage';
import { temporaryFolder } from '../files/temporaryFolder';
import { PageConnection, PageEndedError, type WithFilePaths } from './pageConnection';

/**
 * PDF operations that need no visible document. PDFium runs them in a hidden viewer page, which `PdfEngineFrame`
 * renders while there is work. Large files are processed one at a time.
 */

const THUMBNAIL_SIDE = 400;
/** The hidden page stays loaded this long after the last operation, because starting PDFium takes a second. */
const ENGINE_IDLE_TIMEOUT_MS = 30_000;
/** Smaller files don't block the queue: sending them takes longer than processing them. */
const SMALL_FILE = 1_000_000;

/** Connection to the hidden page; undefined while there is no work. */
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

/** Starts PDFium while the file is still downloading. */
export const prepareEngine = () => withEngine(async () => {});

/** Runs an operation on a file, which is read only when its turn has come. */
const callEngine = <Name extends keyof EngineOperations>(
  operation: Name,
  path: string,
  ...given: OtherArguments<Name>
): Promise<EngineResult<Name>> =>
  withEngine(async (letNextIn) => {
    const [file, size] = await Promise.all([readForPage(path), fileStore.size(path)]);
    if (size < SMALL_FILE) letNextIn();
    const ask = async (content: typeof file) =>
      engineConnection.get()?.call(operation, ...([content, ...given] as never));
    // Retry once if the operating system has killed the page, which happens when memory is low. If it happens again,
    // the file may be the cause.
    const result = await ask(file).catch(async (error) => {
      if (error instanceof PageEndedError) return ask(await readForPage(path));
      throw error;
    });
    if (result === undefined) throw new Error('The PDF engine ended');
    return result as EngineResult<Name>;
  });

/** Cache of first-page thumbnails by file path: callers that check a file often need its thumbnail next. */
const firstPages = new Map<string, string>();

async function inspectFile(path: string, password: string) {
  const { state, firstPage } = await callEngine('inspectFile', path, password, THUMBNAIL_SIDE);
  if (firstPage) firstPages.set(path, firstPage);
  else firstPages.delete(path);
  return state;
}

const isPdf = (type: string) => /pdf/i.test(type);

/** Downloaded copies. Those left after a crash are deleted at the next app start, like all temporary files. */
const copyFolder = `${temporaryFolder}pdf-engine/`;

/** Downloads a remote file once, so that later calls can use the copy. */
async function downloadIfRemote(url: string) {
  if (!isWebUrl(url)) return url;
  const path = `${copyFolder}${randomId()}.pdf`;
  await fileStore.download(url, path);
  return path;
}

/** Renders page 1 to a JPEG file. Throws if the file isn't a PDF. */
export async function generateThumbnail(path: string, password: string, mimeType: string): Promise<{ uri: string }> {
  if (!isPdf(mimeType)) throw new Error('Only PDF files have a page to show');
  if (!firstPages.has(path)) await inspectFile(path, password);
  const uri = firstPages.get(path);
  firstPages.delete(path);
  if (!uri) throw new Error('No page can be shown');
  return { uri };
}

/** Deletes the copy that `isPDFRequiredPassword` has downloaded. Other files stay. */
export async function discardCopy(path: string) {
  if (!path.startsWith(copyFolder)) return;
  const picture = firstPages.get(path);
  firstPages.delete(path);
  await Promise.allSettled([path, ...(picture ? [picture] : [])].map((file) => fileStore.remove(file)));
}

/**
 * Checks whether a PDF needs a password. Returns the file's local path as `url`; for a remote file, the caller must
 * delete that copy with `discardCopy`. Callers depend on the error messages.
 */
export async function isPDFRequiredPassword(url: string, type: string) {
  const path = await downloadIfRemote(url);
  if (!isPdf(type)) return { requiredPassword: false, url: path };
  try {
    let state = await inspectFile(path, '');
    // Repair damaged remote files first, as the viewer does. They may turn out to need a password.
    if (state === 'damaged' && path !== url) {
      await recoverPDFFile({ uri: path });
      state = await inspectFile(path, '');
    }
    if (state === 'damaged') throw new Error('PDF CORRUPTED');
    return { requiredPassword: state === 'password', url: path };
  } catch (error) {
    await discardCopy(path);
    throw error;
  }
}

export const decryptPDF = async (path: string, password: string) => (await inspectFile(path, password)) === 'open';

/** The service accepts any PDF unchanged, so this only checks that the file opens. */
export async function prepareUpload(path: string, password: string) {
  const isJustOpened = firstPages.has(path);
  if (!isJustOpened && !(await decryptPDF(path, password))) throw new Error('The file does not open');
  return path;
}

async function readStart(url: string) {
  if (!isWebUrl(url)) return fileStore.readBytes(url);
  const answer = await fetch(url, { headers: { Range: 'bytes=0-15' } });
  return new Uint8Array(await answer.arrayBuffer());
}

/** Resolves to true if the file is a PNG or JPEG image, whatever its name says. Pages can't hold other formats. */
export async function loadDocumentImage(url: string) {
  const type = findImageType(await readStart(url));
  return type === 'image/png' || type === 'image/jpeg';
}

/** Repairs the file in place. If no page can be recovered, it throws and leaves the file unchanged. */
export async function recoverPDFFile({ uri }: { uri: string }) {
  const repaired = await callEngine('repairFile', uri);
  await fileStore.move(repaired, uri);
  firstPages.delete(uri);
}
