import { EngineError } from '../protocol';
import { binaryStringToBytes, concatBytes } from './fileObjects/bytes';
import { loadFile } from './openFile';
import { type Pdfium, toPromise } from './pdfium';
import { withPdfLibrary } from './pdfLibrary/withPdfLibrary';
import { withPassword } from './withPassword';

const latin = new TextDecoder('latin1');

/** Returns "12 0" if the object at this position begins with "12 0 obj". */
const numberOfObjectAt = (text: string, position: number) =>
  /\d+\s+\d+\s+$/.exec(text.slice(0, text.lastIndexOf('obj', position)).slice(-24))?.[0].trim();

/**
 * Returns the trailer entries that make PDFium ask for the password. Without them, it would open an encrypted file as
 * garbage.
 */
function encryptionEntriesOf(text: string): string {
  const encryption = /\/Encrypt\s+\d+\s+\d+\s+R/.exec(text)?.[0];
  const identity = /\/ID\s*\[[^\]]{0,1000}\]/.exec(text)?.[0] ?? '';
  const lock = text.search(/\/Filter\s*\/Standard\b/);
  if (encryption || lock < 0) return `${encryption ?? ''}${identity}`;
  const start = text.lastIndexOf('obj', lock);
  const revision = Number(/\/R\s+(\d+)/.exec(text.slice(start, text.indexOf('endobj', lock)))?.[1]);
  // Older encryption derives the key from the file's `ID`. If that was lost with the trailer, no password works.
  if (revision < 5 && !identity) throw new EngineError('damaged', 'The file cannot be read');
  return `/Encrypt ${numberOfObjectAt(text, lock)} R${identity || '/ID[<00><00>]'}`;
}

/**
 * Adds the header and trailer that PDFium needs. Returns undefined if the file has no catalog or page tree, which may
 * also be in object streams. No parser could read such a file, however long it tries.
 */
function withNewHeaderAndTrailer(bytes: ArrayBuffer): ArrayBuffer | undefined {
  const text = latin.decode(bytes);
  if (!['Catalog', 'Kids'].every((part) => new RegExp(`/(${part}|ObjStm)\\b`).test(text))) return undefined;
  const start = binaryStringToBytes(text.slice(0, 1024).includes('%PDF-') ? '' : '%PDF-1.7\n');
  const catalog = Array.from(text.matchAll(/\/Type\s*\/Catalog\b/g)).at(-1)?.index;
  // If the catalog is in an object stream, pdf-lib finds it.
  const root = catalog === undefined ? '' : `/Root ${numberOfObjectAt(text, catalog)} R`;
  const trailerEntries = `${root}${encryptionEntriesOf(text)}`;
  const end = binaryStringToBytes(trailerEntries && `\nendobj\ntrailer\n<<${trailerEntries}>>\nstartxref\n0\n%%EOF\n`);
  return concatBytes([start, new Uint8Array(bytes), end]).buffer;
}

/** Some files encrypt their streams, but not their strings. PDFium then rejects every password. */
function hasUnencryptedStrings(text: string): boolean {
  const [streams, texts] = ['StmF', 'StrF'].map((name) => new RegExp(`/${name}\\s*/(\\w+)`).exec(text)?.[1]);
  return (streams ?? 'Identity') !== (texts ?? 'Identity');
}

/** Rewrites a file that PDFium rejects. pdf-lib tolerates more errors, and is only loaded now. */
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

/** Also opens files whose encryption PDFium doesn't support. */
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
    // The password isn't known here. The user enters it when opening the repaired file.
    const isProtected = error instanceof EngineError && error.kind === 'password';
    const repaired = isProtected && withNewHeaderAndTrailer(bytes);
    if (!repaired) throw error;
    return repaired;
  }
}
