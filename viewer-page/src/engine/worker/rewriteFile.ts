import { PDFArray, PDFDict, PDFDocument, PDFName, PDFRawStream, type PDFRef } from '@cantoo/pdf-lib';
import { binaryStringToBytes, concatBytes } from './fileSyntax/bytes';

/**
 * A page that can't be read becomes an empty one, so that the others open and keep their numbers. A list of pages within
 * itself, which would go on for ever, is left out.
 */
function replaceBrokenPages({ context, catalog }: PDFDocument) {
  const seen = new Set<unknown>();
  let readable = 0;
  /** Gives the number of pages below. */
  const visit = (node: PDFDict, place: PDFRef): number => {
    const kids = node.lookup(PDFName.of('Kids'));
    if (!(kids instanceof PDFArray)) {
      readable++;
      return 1;
    }
    seen.add(node);
    for (let index = kids.size() - 1; index >= 0; index--) if (seen.has(kids.lookup(index))) kids.remove(index);
    let count = 0;
    for (const [index, kid] of kids.asArray().entries()) {
      const child = context.lookup(kid);
      if (child instanceof PDFDict) {
        count += visit(child, kid as PDFRef);
        continue;
      }
      const blank = context.obj({ Type: 'Page', MediaBox: [0, 0, 612, 792], Parent: place });
      kids.set(index, context.register(blank));
      count++;
    }
    node.set(PDFName.of('Count'), context.obj(count));
    return count;
  };
  const pages = PDFName.of('Pages');
  const tree = catalog.lookup(pages);
  if (tree instanceof PDFDict) visit(tree, catalog.get(pages) as PDFRef);
  if (readable === 0) throw new Error('No page can be read');
}

// The reader fails once for nearly every byte that makes no sense to it, and noting where takes longer than reading on.
const withoutStackTraces = async <T>(act: () => Promise<T>): Promise<T> => {
  const { stackTraceLimit } = Error;
  Error.stackTraceLimit = 0;
  try {
    return await act();
  } finally {
    Error.stackTraceLimit = stackTraceLimit;
  }
};

const allPermissions = {
  printing: 'highResolution',
  modifying: true,
  copying: true,
  annotating: true,
  fillingForms: true,
  contentAccessibility: true,
  documentAssembly: true,
} as const;

const loadFile = (bytes: ArrayBuffer | Uint8Array, options: { password?: string; ignoreEncryption?: boolean }) =>
  withoutStackTraces(() => PDFDocument.load(bytes, { throwOnInvalidObject: false, updateMetadata: false, ...options }));

/**
 * A file may protect its streams and leave its texts open. The reader takes either all for protected or nothing: the
 * streams come from one reading, the rest from the other.
 */
async function loadWithUnencryptedStrings(bytes: ArrayBuffer, password: string): Promise<PDFDocument> {
  const text = new TextDecoder('latin1').decode(bytes);
  const method = /\/StmF(\s*\/\w+)/.exec(text);
  const place = method ? method.index + method[0].length : 0;
  const ofTexts = binaryStringToBytes(`/StrF${method?.[1]}`);
  const asIfAll = concatBytes([new Uint8Array(bytes, 0, place), ofTexts, new Uint8Array(bytes, place)]);
  const opened = await loadFile(asIfAll, { password });
  const file = await loadFile(bytes, { ignoreEncryption: true });
  const { context } = file;
  for (const [place, object] of opened.context.enumerateIndirectObjects()) {
    const open = context.lookup(place);
    if (!open) context.assign(place, object.clone(context));
    else if (open instanceof PDFRawStream && object instanceof PDFRawStream) {
      context.assign(place, PDFRawStream.of(open.dict, object.contents));
    }
  }
  context.trailerInfo.Encrypt = undefined;
  return file;
}

/** With the password of a protected file, which then protects the new one. */
export async function rewriteFile(
  bytes: ArrayBuffer,
  password?: string,
  hasUnencryptedStrings?: boolean,
): Promise<ArrayBuffer> {
  const file = hasUnencryptedStrings
    ? await loadWithUnencryptedStrings(bytes, password ?? '')
    : await loadFile(bytes, { password });
  replaceBrokenPages(file);
  if (password) file.encrypt({ userPassword: password, ownerPassword: password, permissions: allPermissions });
  const written = await file.save({ updateFieldAppearances: false, addDefaultPage: false });
  return written.slice().buffer as ArrayBuffer;
}
