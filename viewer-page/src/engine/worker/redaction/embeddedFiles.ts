import { gunzip } from '../../decompress';
import { bytesToBinaryString } from '../fileSyntax/bytes';
import { decodeStream, decodeText, decodeWithCommonEncodings } from '../fileSyntax/decodeText';
import { isText, WrittenFile } from '../fileSyntax/WrittenFile';
import { loadFile } from '../openFile';
import { documentPointer, type Pdfium, toPromise } from '../pdfium';
import { removeSecurityFlag, writeFile } from '../saving';
import { readPlainText } from '../text';

const endOfCentralDirectory = 'PK\x05\x06';

/** Office documents are packed folders: what stands in their files, one by one. */
async function readZip(bytes: Uint8Array): Promise<string[]> {
  const data = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const ending = Math.max(bytes.length - 0xffff, 0);
  const end = ending + bytesToBinaryString(bytes.subarray(ending)).lastIndexOf(endOfCentralDirectory);
  const texts: string[] = [];
  let at = data.getUint32(end + 16, true);
  for (let left = data.getUint16(end + 10, true); left > 0; left--) {
    const [compressedSize, start] = [at + 20, at + 42].map((place) => data.getUint32(place, true));
    const isCompressed = data.getUint16(at + 10, true) === 8;
    const content = start + 30 + data.getUint16(start + 26, true) + data.getUint16(start + 28, true);
    const compressed = bytes.subarray(content, content + compressedSize);
    // The check and the size, which stand in the list, make of it what every browser can unpack.
    const parts = [
      Uint8Array.of(31, 139, 8, 0, 0, 0, 0, 0, 0, 255),
      compressed,
      bytes.subarray(at + 16, at + 20),
      bytes.subarray(at + 24, at + 28),
    ];
    // One that is locked or broken says nothing of the others.
    const decompressed = isCompressed && (await gunzip(new Blob(parts as BlobPart[]).stream()).catch(() => undefined));
    texts.push(decodeStream(decompressed ? new Uint8Array(decompressed) : compressed));
    at += 46 + data.getUint16(at + 28, true) + data.getUint16(at + 30, true) + data.getUint16(at + 32, true);
  }
  return texts;
}

/** What stands on the pages, in comments and fields, and beside them. */
async function readPdf(pdfium: Pdfium, bytes: Uint8Array): Promise<string[]> {
  const open = await loadFile(pdfium, 'attached', bytes.slice().buffer, '');
  try {
    const texts = open.pages.map(({ index }) => readPlainText(pdfium, open, index));
    const written = new Uint8Array(writeFile(pdfium, documentPointer(pdfium, open), removeSecurityFlag));
    for (const { value } of (await WrittenFile.read(written)).entries()) {
      if (isText(value)) texts.push(decodeText(value));
    }
    return texts;
  } finally {
    await toPromise(pdfium.native.closeDocument(open));
  }
}

/** What an attached file says. Other documents keep their words packed. */
export async function readEmbeddedFile(pdfium: Pdfium, bytes: Uint8Array): Promise<Iterable<string>> {
  const start = bytesToBinaryString(bytes.subarray(0, 1024));
  try {
    if (start.startsWith('PK')) return await readZip(bytes);
    if (start.includes('%PDF-')) return await readPdf(pdfium, bytes);
  } catch {
    // What can't be opened is looked through as it is.
  }
  return decodeWithCommonEncodings(bytes);
}
