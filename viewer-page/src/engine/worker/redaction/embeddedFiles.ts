import { gunzip } from '../../decompress';
import { bytesToBinaryString } from '../fileObjects/bytes';
import { decodeStream, decodeText, decodeWithCommonEncodings } from '../fileObjects/decodeText';
import { isText, WrittenFile } from '../fileObjects/WrittenFile';
import { loadFile } from '../openFile';
import { documentPointer, type Pdfium, toPromise } from '../pdfium';
import { removeSecurityFlag, writeFile } from '../saving';
import { readPlainText } from '../text';

const endOfCentralDirectory = 'PK\x05\x06';

/** Office documents are ZIP archives. Returns the text of each file in them. */
async function readZip(bytes: Uint8Array): Promise<string[]> {
  const data = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const ending = Math.max(bytes.length - 0xffff, 0);
  const end = ending + bytesToBinaryString(bytes.subarray(ending)).lastIndexOf(endOfCentralDirectory);
  const texts: string[] = [];
  let at = data.getUint32(end + 16, true);
  for (let left = data.getUint16(end + 10, true); left > 0; left--) {
    const [compressedSize, start] = [at + 20, at + 42].map((offset) => data.getUint32(offset, true));
    const isCompressed = data.getUint16(at + 10, true) === 8;
    const content = start + 30 + data.getUint16(start + 26, true) + data.getUint16(start + 28, true);
    const compressed = bytes.subarray(content, content + compressedSize);
    // With a gzip header before it, and its checksum and size after it, every browser can decompress the file.
    const parts = [
      Uint8Array.of(31, 139, 8, 0, 0, 0, 0, 0, 0, 255),
      compressed,
      bytes.subarray(at + 16, at + 20),
      bytes.subarray(at + 24, at + 28),
    ];
    // An encrypted or damaged file must not stop the search in the others.
    const decompressed = isCompressed && (await gunzip(new Blob(parts as BlobPart[]).stream()).catch(() => undefined));
    texts.push(decodeStream(decompressed ? new Uint8Array(decompressed) : compressed));
    at += 46 + data.getUint16(at + 28, true) + data.getUint16(at + 30, true) + data.getUint16(at + 32, true);
  }
  return texts;
}

/** Returns the text of the pages and all strings in the file, such as those of annotations and fields. */
async function readPdf(pdfium: Pdfium, bytes: Uint8Array): Promise<string[]> {
  const open = await loadFile(pdfium, 'attached', bytes.slice().buffer, '');
  try {
    const texts = open.pages.map(({ index }) => readPlainText(pdfium, open, index));
    const written = writeFile(pdfium, documentPointer(pdfium, open), removeSecurityFlag);
    for (const { value } of (await WrittenFile.read(written)).entries()) {
      if (isText(value)) texts.push(decodeText(value));
    }
    return texts;
  } finally {
    await toPromise(pdfium.native.closeDocument(open));
  }
}

/** Returns the texts in an embedded file. PDF and office documents have to be decompressed first. */
export async function readEmbeddedFile(pdfium: Pdfium, bytes: Uint8Array): Promise<Iterable<string>> {
  const start = bytesToBinaryString(bytes.subarray(0, 1024));
  try {
    if (start.startsWith('PK')) return await readZip(bytes);
    if (start.includes('%PDF-')) return await readPdf(pdfium, bytes);
  } catch {
    // Search the raw bytes of a file that can't be opened.
  }
  return decodeWithCommonEncodings(bytes);
}
