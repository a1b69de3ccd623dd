import { EngineError } from '../protocol';
import { binaryStringToBytes, concatBytes } from './fileSyntax/bytes';
import { loadFile } from './openFile';
import { type Pdfium, toPromise } from './pdfium';
import { withPdfLibrary } from './pdfLibrary/withPdfLibrary';
import { withPassword } from './withPassword';

const latin = new TextDecoder('latin1');

/** "12 0", where the object around this place begins with "12 0 obj". */
const numberOfObjectAt = (text: string, place: number) =>
  /\d+\s+\d+\s+$/.exec(text.slice(0, text.lastIndexOf('obj', place)).slice(-24))?.[0].trim();

/** What makes the engine ask for the password: without it, a protected file would open as rubbish. */
function encryptionEntriesOf(text: string): string {
  const encryption = /\/Encrypt\s+\d+\s+\d+\s+R/.exec(text)?.[0];
  const identity = /\/ID\s*\[[^\]]{0,1000}\]/.exec(text)?.[0] ?? '';
  const lock = text.search(/\/Filter\s*\/Standard\b/);
  if (encryption || lock < 0) return `${encryption ?? ''}${identity}`;
  const start = text.lastIndexOf('obj', lock);
  const revision = Number(/\/R\s+(\d+)/.exec(text.slice(start, text.indexOf('endobj', lock)))?.[1]);
  // Older protection takes the file's identity into the key, which went with the trailer: no password would fit.
  if (revision < 5 && !identity) throw new EngineError('damaged', 'The file cannot be read');
  return `/Encrypt ${numberOfObjectAt(text, lock)} R${identity || '/ID[<00><00>]'}`;
}

/**
 * The file between a new beginning and a new end, which the engine insists on and other readers do without. Nothing for
 * bytes without a catalog or a list of pages, bare or packed with other objects: no reader makes pages of them, however
 * long it tries.
 */
function withNewHeaderAndTrailer(bytes: ArrayBuffer): ArrayBuffer | undefined {
  const text = latin.decode(bytes);
  if (!['Catalog', 'Kids'].every((part) => new RegExp(`/(${part}|ObjStm)\\b`).test(text))) return undefined;
  const start = binaryStringToBytes(text.slice(0, 1024).includes('%PDF-') ? '' : '%PDF-1.7\n');
  const catalog = Array.from(text.matchAll(/\/Type\s*\/Catalog\b/g)).at(-1)?.index;
  // Packed with other objects, it is found by the more forgiving reader.
  const root = catalog === undefined ? '' : `/Root ${numberOfObjectAt(text, catalog)} R`;
  const trailerEntries = `${root}${encryptionEntriesOf(text)}`;
  const end = binaryStringToBytes(trailerEntries && `\nendobj\ntrailer\n<<${trailerEntries}>>\nstartxref\n0\n%%EOF\n`);
  return concatBytes([start, new Uint8Array(bytes), end]).buffer;
}

/** Texts that the protection leaves out: for such a file the engine takes every password for wrong. */
function hasUnencryptedStrings(text: string): boolean {
  const [streams, texts] = ['StmF', 'StrF'].map((name) => new RegExp(`/${name}\\s*/(\\w+)`).exec(text)?.[1]);
  return (streams ?? 'Identity') !== (texts ?? 'Identity');
}

/** Files that the engine refuses are rewritten by a more forgiving reader, which is only loaded then. */
async function rewrite(bytes: ArrayBuffer, password: string): Promise<ArrayBuffer> {
  const { rewriteFile } = await withPdfLibrary<typeof import('./rewriteFile')>(() => require('./rewriteFile'));
  try {
    const text = latin.decode(bytes);
    if (!/\/Encrypt\b/.test(text)) return await rewriteFile(bytes);
    return await withPassword(password, (given) => rewriteFile(bytes, given, hasUnencryptedStrings(text)));
  } catch {
    throw new EngineError('damaged', 'The file cannot be read');
  }
}

/** Also a file that is protected in a way that the engine doesn't know. */
export async function loadProtectedFile(pdfium: Pdfium, id: string, bytes: ArrayBuffer, password: string) {
  try {
    return { file: await loadFile(pdfium, id, bytes, password), content: bytes };
  } catch (error) {
    const isLocked = error instanceof EngineError && error.kind === 'password';
    if (!isLocked || !hasUnencryptedStrings(latin.decode(bytes))) throw error;
    const content = await rewrite(bytes, password).catch(() => Promise.reject(error));
    return { file: await loadFile(pdfium, id, content, password), content };
  }
}

export async function loadRepairedFile(pdfium: Pdfium, id: string, bytes: ArrayBuffer, password: string) {
  const isDamaged = (error: unknown) => error instanceof EngineError && error.kind === 'damaged';
  try {
    return { ...(await loadProtectedFile(pdfium, id, bytes, password)), wasRepaired: false };
  } catch (error) {
    const repaired = isDamaged(error) && withNewHeaderAndTrailer(bytes);
    if (!repaired) throw error;
    try {
      return { file: await loadFile(pdfium, id, repaired, password), content: repaired, wasRepaired: true };
    } catch (again) {
      if (!isDamaged(again)) throw again;
      const content = await rewrite(repaired, password);
      return { file: await loadFile(pdfium, id, content, password), content, wasRepaired: true };
    }
  }
}

export async function repairFile(pdfium: Pdfium, bytes: ArrayBuffer): Promise<ArrayBuffer> {
  try {
    const { file, content } = await loadRepairedFile(pdfium, 'repair', bytes, '');
    await toPromise(pdfium.native.closeDocument(file));
    return content;
  } catch (error) {
    // Whoever opens it is asked for the password, which belongs to nobody here.
    const isProtected = error instanceof EngineError && error.kind === 'password';
    const repaired = isProtected && withNewHeaderAndTrailer(bytes);
    if (!repaired) throw error;
    return repaired;
  }
}
