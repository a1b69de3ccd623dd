import { PdfiumNative } from '@embedpdf/engines/pdfium';
import type { PdfAnnotationSubtype, PdfDocumentObject, PdfErrorReason, Task } from '@embedpdf/models';
import { init, type WrappedPdfiumModule } from '@embedpdf/pdfium';
import { decompressBase64 } from '../decompress';
import type { EngineSource } from '../protocol';

export interface Pdfium {
  raw: WrappedPdfiumModule;
  native: PdfiumNative;
}

/** Return values of `FPDFPageObj_GetType`. */
export const PageObjectType = { text: 1, path: 2, image: 3, shading: 4, form: 5 } as const;

/**
 * The loader doesn't notice if a compiled module can't be started, for example for lack of memory. `fail` reports that.
 */
const fromModule = (module: WebAssembly.Module, fail: (error: unknown) => void) => ({
  instantiateWasm(
    imports: WebAssembly.Imports,
    receive: (instance: WebAssembly.Instance, module: WebAssembly.Module) => void,
  ) {
    WebAssembly.instantiate(module, imports)
      .then((instance) => receive(instance, module))
      .catch(fail);
    return {};
  },
});

export async function startPdfium(source: EngineSource): Promise<Pdfium> {
  const wasmBinary = 'compressed' in source ? await decompressBase64(source.compressed) : undefined;
  const raw = await new Promise<WrappedPdfiumModule>((resolve, reject) => {
    const engine = 'module' in source ? fromModule(source.module, reject) : { wasmBinary };
    // Without `locateFile`, the loader derives a URL from its own, which fails in a blob.
    init({ ...engine, locateFile: (name: string) => name } as Parameters<typeof init>[0]).then(resolve, reject);
  });
  // Null prevents the package from downloading fonts from a public server.
  const native = new PdfiumNative(raw, { fontFallback: null });
  return { raw, native };
}

/** PDFium is synchronous; its tasks only look asynchronous. */
export function toPromise<T>(task: Task<T, PdfErrorReason, unknown>): Promise<T> {
  return new Promise((resolve, reject) =>
    task.wait(resolve, (error) => reject(new Error(`${error.reason?.message ?? 'engine failure'}`))),
  );
}

/** Private members of the package that page operations need. */
interface PdfiumNativeInternals {
  cache: {
    getContext(id: string):
      | {
          docPtr: number;
          acquirePage(index: number): PageHandle;
          pageCache: { forceReleaseAll(): void };
        }
      | undefined;
  };
}

export interface PageHandle {
  pagePtr: number;
  getTextPage(): number;
  withFormHandle<T>(use: (formHandle: number) => T): T;
  release(): void;
}

export function documentPointer({ native }: Pdfium, file: PdfDocumentObject) {
  return contextOf(native, file).docPtr;
}

/** Page handles stay open between calls, because parsing a page takes longer than rendering it. */
export function openPageHandle({ native }: Pdfium, file: PdfDocumentObject, index: number): PageHandle {
  return contextOf(native, file).acquirePage(index);
}

export function withPage<T>(pdfium: Pdfium, file: PdfDocumentObject, index: number, use: (page: PageHandle) => T): T {
  const page = openPageHandle(pdfium, file, index);
  try {
    return use(page);
  } finally {
    page.release();
  }
}

/** Call this when pages have moved, because the handles are cached by page index. */
export function releasePageHandles({ native }: Pdfium, file: PdfDocumentObject) {
  contextOf(native, file).pageCache.forceReleaseAll();
}

function contextOf(native: PdfiumNative, file: PdfDocumentObject) {
  const context = (native as unknown as PdfiumNativeInternals).cache.getContext(file.id);
  if (!context) throw new Error('The file is closed');
  return context;
}

export function withMemory<T>({ raw }: Pdfium, size: number, use: (pointer: number) => T): T {
  const pointer = raw.pdfium.wasmExports.malloc(size);
  if (!pointer) throw new RangeError('Out of memory');
  try {
    return use(pointer);
  } finally {
    raw.pdfium.wasmExports.free(pointer);
  }
}

export function withWideText<T>(pdfium: Pdfium, text: string, use: (pointer: number) => T): T {
  const size = (text.length + 1) * 2;
  return withMemory(pdfium, size, (pointer) => {
    pdfium.raw.pdfium.stringToUTF16(text, pointer, size);
    return use(pointer);
  });
}

/** Visits the annotations of a page without parsing the page. */
export function forEachAnnotation(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  pageIndex: number,
  use: (annotation: number, at: number) => void,
) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  for (let at = 0; at < raw.EPDFPage_GetAnnotCountRaw(document, pageIndex); at++) {
    const annotation = raw.EPDFPage_GetAnnotRaw(document, pageIndex, at);
    if (!annotation) continue;
    use(annotation, at);
    raw.FPDFPage_CloseAnnot(annotation);
  }
}

/** Gives access to the form without loading a page. */
export function withFormEnvironment(pdfium: Pdfium, file: PdfDocumentObject, use: (form: number) => void) {
  const { raw } = pdfium;
  const info = raw.PDFiumExt_OpenFormFillInfo();
  const form = raw.PDFiumExt_InitFormFillEnvironment(documentPointer(pdfium, file), info);
  use(form);
  raw.PDFiumExt_ExitFormFillEnvironment(form);
  raw.PDFiumExt_CloseFormFillInfo(info);
}

export const readEntry = (pdfium: Pdfium, annotation: number, key: string): string =>
  readWideText(pdfium, (pointer, size) => pdfium.raw.FPDFAnnot_GetStringValue(annotation, key, pointer, size));

/** In bytes, without the terminator. */
export const sizeOfEntry = ({ raw }: Pdfium, annotation: number, key: string): number =>
  Math.max(0, raw.FPDFAnnot_GetStringValue(annotation, key, 0, 0) - 2);

/**
 * PDFium's strings end at the first null character, but some programs write one before each letter. Reads the whole
 * text and removes them.
 */
export function readFullText(pdfium: Pdfium, read: (pointer: number, size: number) => number): string {
  const size = read(0, 0);
  if (size <= 2) return '';
  return withMemory(pdfium, size, (pointer) => {
    read(pointer, size);
    const text = new TextDecoder('utf-16le', { ignoreBOM: true }).decode(heap(pdfium).slice(pointer, pointer + size));
    return text.replaceAll('\0', '');
  });
}

export const readFullEntry = (pdfium: Pdfium, annotation: number, key: string): string =>
  readFullText(pdfium, (pointer, size) => pdfium.raw.FPDFAnnot_GetStringValue(annotation, key, pointer, size));

export const writeEntry = (pdfium: Pdfium, annotation: number, key: string, value: string) =>
  withWideText(pdfium, value, (text) => pdfium.raw.FPDFAnnot_SetStringValue(annotation, key, text));

/** Returns undefined if the page has no annotation of that name. */
export function withAnnotationNamed<T>(
  pdfium: Pdfium,
  pagePtr: number,
  name: string,
  use: (annotation: number) => T,
): T | undefined {
  const { raw } = pdfium;
  const annotation = withWideText(pdfium, name, (text) => raw.EPDFPage_GetAnnotByName(pagePtr, text));
  if (!annotation) return undefined;
  try {
    return use(annotation);
  } finally {
    raw.FPDFPage_CloseAnnot(annotation);
  }
}

/** For functions that return the required size if there is no buffer. */
export function readWideText(pdfium: Pdfium, read: (pointer: number, size: number) => number): string {
  const size = read(0, 0);
  if (size <= 2) return '';
  return withMemory(pdfium, size + 2, (pointer) => {
    read(pointer, size);
    return pdfium.raw.pdfium.UTF16ToString(pointer);
  });
}

export function heap({ raw }: Pdfium): Uint8Array {
  return (raw.pdfium as unknown as { HEAPU8: Uint8Array }).HEAPU8;
}

export const withFloats = <T>(pdfium: Pdfium, values: number[], use: (pointer: number) => T): T =>
  withMemory(pdfium, values.length * 4, (pointer) => {
    for (const [at, value] of values.entries()) pdfium.raw.pdfium.setValue(pointer + at * 4, value, 'float');
    return use(pointer);
  });

export function readFloats(pdfium: Pdfium, pointer: number, count: number): number[] {
  return Array.from({ length: count }, (_, index) => pdfium.raw.pdfium.getValue(pointer + index * 4, 'float'));
}

/** Returns an empty array if `fill` fails. */
export const readFilled = (pdfium: Pdfium, count: number, fill: (pointer: number) => unknown): number[] =>
  count === 0
    ? []
    : withMemory(pdfium, count * 4, (pointer) => (fill(pointer) ? readFloats(pdfium, pointer, count) : []));

/** Returns the coordinates of each stroke: x and y of each point in turn. */
export const readInkStrokes = (pdfium: Pdfium, annotation: number): number[][] =>
  Array.from({ length: pdfium.raw.FPDFAnnot_GetInkListCount(annotation) }, (_, index) => {
    const points = pdfium.raw.FPDFAnnot_GetInkListPath(annotation, index, 0, 0);
    return readFilled(pdfium, points * 2, (pointer) =>
      pdfium.raw.FPDFAnnot_GetInkListPath(annotation, index, pointer, points),
    );
  });

export function subtypesOnPage({ raw }: Pdfium, pagePtr: number): PdfAnnotationSubtype[] {
  return Array.from({ length: raw.FPDFPage_GetAnnotCount(pagePtr) }, (_, index) => {
    const annotation = raw.FPDFPage_GetAnnot(pagePtr, index);
    const subtype = raw.FPDFAnnot_GetSubtype(annotation);
    raw.FPDFPage_CloseAnnot(annotation);
    return subtype;
  });
}
