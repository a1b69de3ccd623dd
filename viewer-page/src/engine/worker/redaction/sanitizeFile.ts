import type { PdfDocumentObject } from '@embedpdf/models';
import { withDecodedStreams } from '../fileObjects/decodedStreams';
import { type Removals, removeObjects } from '../fileObjects/removeObjects';
import { WrittenFile } from '../fileObjects/WrittenFile';
import { isDistinctive, PhraseMatcher } from '../PhraseMatcher';
import type { Pdfium } from '../pdfium';
import { readPlainText } from '../text';
import { readEmbeddedFile } from './embeddedFiles';
import { isRepeatedIn, removeLeakedText } from './leakedText';
import { removeUnusedResources } from './unusedResources';

function* readPages(pdfium: Pdfium, open: PdfDocumentObject) {
  for (const { index } of open.pages) yield readPlainText(pdfium, open, index);
}

interface Removed extends Removals {
  /** Redacted text. */
  words?: string[];
}

/**
 * Removes what PDFium leaves in a file that it writes, such as copies of redacted text. `decrypted` is the same file
 * without encryption.
 */
export async function sanitizeFile(
  pdfium: Pdfium,
  open: PdfDocumentObject,
  written: Uint8Array,
  decrypted: Uint8Array,
  removed: Removed,
): Promise<WrittenFile> {
  const file = await WrittenFile.read(written, decrypted);
  removeObjects(file, removed);
  const { words } = removed;
  if (words) {
    await withDecodedStreams(pdfium, file.context, (read) => {
      removeLeakedText(file, read, words, readPages(pdfium, open));
      removeUnusedResources(file, read);
    });
  }
  return file;
}

/**
 * Returns undefined if neither embedded files nor anything else that no page shows still contains redacted text. Returns
 * the name of the embedded file if it is in one.
 */
export async function findLeakedText(
  pdfium: Pdfium,
  open: PdfDocumentObject,
  decrypted: Uint8Array,
  words: string[],
): Promise<{ attachment?: string } | undefined> {
  const file = await WrittenFile.read(decrypted);
  const matcher = new PhraseMatcher(words.filter(isDistinctive));
  const hidden = await withDecodedStreams(pdfium, file.context, (read) => {
    const streams = removeLeakedText(file, read, words, readPages(pdfium, open));
    return matcher.lines.size > 0 ? streams.map(({ stream, name }) => ({ content: read(stream), name })) : [];
  });
  for (const { content, name } of hidden) {
    for (const text of await readEmbeddedFile(pdfium, content)) {
      if (isRepeatedIn(text, matcher)) return { attachment: name };
    }
  }
  return file.isChanged ? {} : undefined;
}
