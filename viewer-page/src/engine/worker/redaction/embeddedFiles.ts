import { inflate } from '../../unpack';
import { asText, readObjects } from '../fileSyntax/compactFile';
import { anyText, readFileText, readStreamText } from '../fileSyntax/fileText';
import { loadFile } from '../openFile';
import { documentPointer, type Pdfium, settle } from '../pdfium';
import { removeProtection, writeFile } from '../saving';
import { readWords } from '../text';

const folderEnd = 'PK\x05\x06';

/** Office documents are packed folders: what stands in their files, one by one. */
async function readFolder(bytes: Uint8Array): Promise<string[]> {
  const data = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const ending = Math.max(bytes.length - 0xffff, 0);
  const end = ending + asText(bytes.subarray(ending)).lastIndexOf(folderEnd);
  const texts: string[] = [];
  let at = data.getUint32(end + 16, true);
  for (let left = data.getUint16(end + 10, true); left > 0; left--) {
    const [packedSize, start] = [at + 20, at + 42].map((place) => data.getUint32(place, true));
    const isPacked = data.getUint16(at + 10, true) === 8;
    const content = start + 30 + data.getUint16(start + 26, true) + data.getUint16(start + 28, true);
    const packed = bytes.subarray(content, content + packedSize);
    // The check and the size, which stand in the list, make of it what every browser can unpack.
    const parts = [
      Uint8Array.of(31, 139, 8, 0, 0, 0, 0, 0, 0, 255),
      packed,
      bytes.subarray(at + 16, at + 20),
      bytes.subarray(at + 24, at + 28),
    ];
    // One that is locked or broken says nothing of the others.
    const unpacked = isPacked && (await inflate(new Blob(parts as BlobPart[]).stream()).catch(() => undefined));
    texts.push(readStreamText(unpacked ? new Uint8Array(unpacked) : packed));
    at += 46 + data.getUint16(at + 28, true) + data.getUint16(at + 30, true) + data.getUint16(at + 32, true);
  }
  return texts;
}

/** What stands on the pages, in comments and fields, and beside them. */
async function readDocument(pdfium: Pdfium, bytes: Uint8Array): Promise<string[]> {
  const file = await loadFile(pdfium, 'attached', bytes.slice().buffer, '');
  try {
    const objects = readObjects(new Uint8Array(writeFile(pdfium, documentPointer(pdfium, file), removeProtection)));
    const texts = Array.from(objects.values(), (object) => object.match(anyText)?.map(readFileText) ?? []);
    return [...file.pages.map(({ index }) => readWords(pdfium, file, index)), ...texts.flat()];
  } finally {
    await settle(pdfium.native.closeDocument(file));
  }
}

/** Older documents and letters don't say how they write: two bytes for each sign, or one also for accented letters. */
function* readSomehow(bytes: Uint8Array) {
  yield readStreamText(bytes);
  for (const encoding of ['utf-16le', 'windows-1252']) yield new TextDecoder(encoding).decode(bytes);
}

/** What an attached file says. Other documents keep their words packed. */
export async function readEmbeddedFile(pdfium: Pdfium, bytes: Uint8Array): Promise<Iterable<string>> {
  const start = asText(bytes.subarray(0, 1024));
  try {
    if (start.startsWith('PK')) return await readFolder(bytes);
    if (start.includes('%PDF-')) return await readDocument(pdfium, bytes);
  } catch {
    // What can't be opened is looked through as it is.
  }
  return readSomehow(bytes);
}
