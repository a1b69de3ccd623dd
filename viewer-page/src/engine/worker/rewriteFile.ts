import { PDFArray, PDFDict, PDFDocument, PDFName, PDFRawStream, type PDFRef } from '@cantoo/pdf-lib';
import { v4 as newPassword } from 'uuid';
import { binaryStringToBytes, concatBytes } from './fileObjects/bytes';

/**
 * Replaces unreadable pages by blank ones, so that the others open and keep their numbers. Removes page tree nodes that
 * contain themselves, which would cause an endless loop.
 */
function replaceBrokenPages({ context, catalog }: PDFDocument) {
  const seen = new Set<unknown>();
  let readable = 0;
  /** Returns the number of pages below the node. */
  const visit = (node: PDFDict, reference: PDFRef): number => {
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
      const blank = context.obj({ Type: 'Page', MediaBox: [0, 0, 612, 792], Parent: reference });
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

// pdf-lib throws an error for nearly every byte that it can't parse. Collecting stack traces would take longer than
// parsing.
const withoutStackTraces = async <T>(act: () => Promise<T>): Promise<T> => {
  const { stackTraceLimit } = Error;
  Error.stackTraceLimit = 0;
  try {
    return await act();
  } finally {
    Error.stackTraceLimit = stackTraceLimit;
  }
};

/** Reads the flags of an encryption dictionary. */
const toPermissions = (flags: number) => ({
  printing: flags & 0x800 ? ('highResolution' as const) : Boolean(flags & 4),
  modifying: Boolean(flags & 8),
  copying: Boolean(flags & 0x10),
  annotating: Boolean(flags & 0x20),
  fillingForms: Boolean(flags & 0x100),
  contentAccessibility: Boolean(flags & 0x200),
  documentAssembly: Boolean(flags & 0x400),
});

/** The bits of all permissions above. */
const allPermissions = 0xf3c;

/** Encrypts the file with the password by which it was opened. Whoever knows only that gets no more permissions. */
function protect(file: PDFDocument, original: ArrayBuffer, userPassword: string) {
  const text = new TextDecoder('latin1').decode(original);
  const lock = text.search(/\/Filter\s*\/Standard\b/);
  const dictionary = text.slice(text.lastIndexOf('obj', lock), text.indexOf('endobj', lock));
  const flags = Number(/\/P\s+(-?\d+)/.exec(dictionary)?.[1] ?? -1);
  const isRestricted = (flags & allPermissions) !== allPermissions;
  const ownerPassword = isRestricted ? newPassword() : userPassword;
  file.encrypt({ userPassword, ownerPassword, permissions: toPermissions(flags) });
}

const loadFile = (bytes: ArrayBuffer | Uint8Array, options: { password?: string; ignoreEncryption?: boolean }) =>
  withoutStackTraces(() => PDFDocument.load(bytes, { throwOnInvalidObject: false, updateMetadata: false, ...options }));

/**
 * Some files encrypt their streams, but not their strings. pdf-lib decrypts either both or neither, so the file is
 * loaded twice: once for the streams, once for the rest.
 */
async function loadWithUnencryptedStrings(bytes: ArrayBuffer, password: string): Promise<PDFDocument> {
  const text = new TextDecoder('latin1').decode(bytes);
  const method = /\/StmF(\s*\/\w+)/.exec(text);
  const position = method ? method.index + method[0].length : 0;
  const ofTexts = binaryStringToBytes(`/StrF${method?.[1]}`);
  const asIfAll = concatBytes([new Uint8Array(bytes, 0, position), ofTexts, new Uint8Array(bytes, position)]);
  const opened = await loadFile(asIfAll, { password });
  const file = await loadFile(bytes, { ignoreEncryption: true });
  const { context } = file;
  for (const [reference, object] of opened.context.enumerateIndirectObjects()) {
    const open = context.lookup(reference);
    if (!open) context.assign(reference, object.clone(context));
    else if (open instanceof PDFRawStream && object instanceof PDFRawStream) {
      context.assign(reference, PDFRawStream.of(open.dict, object.contents));
    }
  }
  context.trailerInfo.Encrypt = undefined;
  return file;
}

/** The new file has the same password and permissions. */
export async function rewriteFile(
  bytes: ArrayBuffer,
  password?: string,
  hasUnencryptedStrings?: boolean,
): Promise<ArrayBuffer> {
  const file = hasUnencryptedStrings
    ? await loadWithUnencryptedStrings(bytes, password ?? '')
    : await loadFile(bytes, { password });
  replaceBrokenPages(file);
  if (password !== undefined) protect(file, bytes, password);
  const written = await file.save({ updateFieldAppearances: false, addDefaultPage: false });
  return written.slice().buffer as ArrayBuffer;
}
