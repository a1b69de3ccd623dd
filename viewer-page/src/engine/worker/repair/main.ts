import { PDFArray, PDFDict, PDFDocument, PDFName, type PDFRef } from '@cantoo/pdf-lib';

export type Rewrite = (bytes: ArrayBuffer) => Promise<ArrayBuffer>;

/** A page that can't be read becomes an empty one, so that the others open and keep their numbers. */
function replaceBrokenPages({ context, catalog }: PDFDocument) {
  const seen = new Set<unknown>();
  let readable = 0;
  const visit = (node: unknown, place: PDFRef | undefined, above: unknown[] = []) => {
    const kids = node instanceof PDFDict ? node.lookup(PDFName.of('Kids')) : undefined;
    if (node instanceof PDFDict && !kids) readable++;
    if (!(kids instanceof PDFArray) || seen.has(kids)) return;
    seen.add(kids);
    const path = [...above, node];
    // A list of pages within itself would go on for ever.
    for (let index = kids.size() - 1; index >= 0; index--) if (path.includes(kids.lookup(index))) kids.remove(index);
    for (const [index, kid] of kids.asArray().entries()) {
      const child = context.lookup(kid);
      if (child instanceof PDFDict) {
        visit(child, kid as PDFRef, path);
        continue;
      }
      const blank = context.obj({ Type: 'Page', MediaBox: [0, 0, 612, 792] });
      if (place) blank.set(PDFName.of('Parent'), place);
      kids.set(index, context.register(blank));
    }
  };
  const pages = PDFName.of('Pages');
  visit(catalog.lookup(pages), catalog.get(pages) as PDFRef);
  if (readable === 0) throw new Error('No page can be read');
}

// The reader fails once for nearly every byte that makes no sense to it, and noting where takes longer than reading on.
const withoutTraces = async <T>(act: () => Promise<T>): Promise<T> => {
  const { stackTraceLimit } = Error;
  Error.stackTraceLimit = 0;
  try {
    return await act();
  } finally {
    Error.stackTraceLimit = stackTraceLimit;
  }
};

const rewriteFile: Rewrite = async (bytes) => {
  const file = await withoutTraces(() =>
    PDFDocument.load(bytes, { throwOnInvalidObject: false, updateMetadata: false }),
  );
  replaceBrokenPages(file);
  const written = await file.save({ updateFieldAppearances: false, addDefaultPage: false });
  return written.slice().buffer as ArrayBuffer;
};

(self as unknown as { rewriteFile: Rewrite }).rewriteFile = rewriteFile;
