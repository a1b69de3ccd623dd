import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import type { EncodedImage } from '../../document/imageFile';
import { EngineError } from '../protocol';
import { FileAnnotations } from './annotations/FileAnnotations';
import { loadFile, reloadPages } from './openFile';
import { PdfForm } from './PdfForm';
import {
  documentPointer,
  forEachAnnotation,
  heap,
  type Pdfium,
  readEntry,
  releasePageHandles,
  toPromise,
  withFloats,
  withMemory,
  writeEntry,
} from './pdfium';
import { withPdfLibrary } from './pdfLibrary/withPdfLibrary';
import { resaveFile, writeFile } from './saving';

/** PDFium's number for links within a file. */
const goToAction = 1;
const a4LongSide = 842;
const a4ShortSide = 595;

/** Adds a page that the image fills, scaled to fit on A4 paper. */
function addImagePage(pdfium: Pdfium, document: number, index: number, picture: EncodedImage) {
  const isWide = picture.width > picture.height;
  const room = isWide ? [a4LongSide, a4ShortSide] : [a4ShortSide, a4LongSide];
  const scale = Math.min(room[0] / picture.width, room[1] / picture.height);
  const [width, height] = [picture.width * scale, picture.height * scale];
  const { raw } = pdfium;
  const page = raw.FPDFPage_New(document, index, width, height);
  const image = makeImage(pdfium, document, page, picture);
  withFloats(pdfium, [width, 0, 0, height, 0, 0], (matrix) => raw.FPDFPageObj_SetMatrix(image, matrix));
  raw.FPDFPage_InsertObject(page, image);
  raw.FPDFPage_GenerateContent(page);
  raw.FPDF_ClosePage(page);
}

function makeImage(pdfium: Pdfium, document: number, page: number, { bytes, type }: EncodedImage) {
  const { raw } = pdfium;
  const image = raw.FPDFPageObj_NewImageObj(document);
  const isSet = withMemory(pdfium, bytes.byteLength, (pointer) => {
    heap(pdfium).set(new Uint8Array(bytes), pointer);
    return type === 'image/png'
      ? raw.EPDFImageObj_SetPng(page, 0, image, pointer, bytes.byteLength)
      : raw.EPDFImageObj_SetJpeg(page, 0, image, pointer, bytes.byteLength);
  });
  if (!isSet) throw new EngineError('damaged', 'The picture cannot be read');
  return image;
}

export function imageToPdf(pdfium: Pdfium, picture: EncodedImage): ArrayBuffer {
  const document = pdfium.raw.FPDF_CreateNewDocument();
  try {
    addImagePage(pdfium, document, 0, picture);
    return writeFile(pdfium, document).buffer;
  } finally {
    pdfium.raw.FPDF_CloseDocument(document);
  }
}

export function insertBlankPages(pdfium: Pdfium, file: PdfDocumentObject, indexes: number[]) {
  change(pdfium, file, (document) => {
    for (const index of indexes) {
      const neighbour = file.pages[Math.max(0, index - 1)] ?? file.pages[0];
      const isTurned = neighbour.rotation % 2 === 1;
      const { width, height } = neighbour.size;
      const page = pdfium.raw.FPDFPage_New(document, index, isTurned ? height : width, isTurned ? width : height);
      pdfium.raw.FPDFPage_GenerateContent(page);
      pdfium.raw.FPDF_ClosePage(page);
      file.pages.splice(index, 0, { ...neighbour, rotation: 0 });
    }
  });
}

export function rotatePages(pdfium: Pdfium, file: PdfDocumentObject, indexes: number[]) {
  change(pdfium, file, (document) => {
    for (const index of indexes) {
      const page = pdfium.raw.FPDF_LoadPage(document, index);
      pdfium.raw.FPDFPage_SetRotation(page, (pdfium.raw.FPDFPage_GetRotation(page) + 1) % 4);
      pdfium.raw.FPDF_ClosePage(page);
    }
  });
}

export function deletePages(pdfium: Pdfium, file: PdfDocumentObject, indexes: number[]) {
  change(pdfium, file, (document) => {
    for (const index of [...indexes].sort((a, b) => b - a)) pdfium.raw.FPDFPage_Delete(document, index);
  });
}

export function movePage(pdfium: Pdfium, file: PdfDocumentObject, from: number, to: number) {
  change(pdfium, file, (document) => {
    withMemory(pdfium, 4, (pointer) => {
      pdfium.raw.pdfium.setValue(pointer, from, 'i32');
      if (!pdfium.raw.FPDF_MovePages(document, pointer, 1, to)) throw new EngineError('other', 'The page stayed');
    });
  });
}

/** Opens a copy of the file that `insertFile` can import. */
async function loadForImport(pdfium: Pdfium, bytes: ArrayBuffer) {
  const id = `added-${Date.now()}`;
  const original = await loadFile(pdfium, id, bytes, '');
  try {
    const document = documentPointer(pdfium, original);
    // Strings are encrypted for each object separately, and some are about to move to other objects.
    pdfium.raw.EPDF_RemoveEncryption(document);
    const { makeSelfContained } = await withPdfLibrary<typeof import('./fileObjects/makeSelfContained')>(() =>
      require('./fileObjects/makeSelfContained'),
    );
    const copy = await makeSelfContained(await resaveFile(pdfium, writeFile(pdfium, document), ''));
    const added = await loadFile(pdfium, `${id}-copy`, copy.bytes.buffer, '');
    // Pages take along how their fields look, but not the form's request that viewers draw them.
    if (copy.isUndrawn) await new PdfForm(pdfium, added, new FileAnnotations(pdfium, added)).draw();
    return added;
  } finally {
    await toPromise(pdfium.native.closeDocument(original));
  }
}

/** Fields with the same name share their value. New names let the user fill in a second copy of a form separately. */
function renameDuplicateFields(pdfium: Pdfium, added: PdfDocumentObject, taken: ReadonlySet<string>) {
  const unlikeTaken = (name: string) => {
    let number = 2;
    while (taken.has(`${name} (${number})`)) number++;
    return `${name} (${number})`;
  };
  for (const { index } of added.pages) {
    forEachAnnotation(pdfium, added, index, (annotation) => {
      if (pdfium.raw.FPDFAnnot_GetSubtype(annotation) !== PdfAnnotationSubtype.WIDGET) return;
      const name = readEntry(pdfium, annotation, 'T');
      if (taken.has(name)) writeEntry(pdfium, annotation, 'T', unlikeTaken(name));
    });
  }
}

/** Returns a function that sets the links again after the pages were imported, because PDFium drops their targets. */
function keepLinks(pdfium: Pdfium, added: PdfDocumentObject) {
  const { raw } = pdfium;
  const source = documentPointer(pdfium, added);
  const links = added.pages.map(({ index }) => {
    const targets = new Map<number, { pageIndex: number; view: ReturnType<typeof viewOf> }>();
    forEachAnnotation(pdfium, added, index, (annotation, at) => {
      const link = raw.FPDFAnnot_GetLink(annotation);
      const action = raw.FPDFLink_GetAction(link);
      const leadsElsewhere = action && raw.FPDFAction_GetType(action) !== goToAction;
      if (!link || leadsElsewhere) return;
      const target = raw.FPDFLink_GetDest(source, link) || (action && raw.FPDFAction_GetDest(source, action));
      const pageIndex = target ? raw.FPDFDest_GetDestPageIndex(source, target) : -1;
      if (pageIndex >= 0) targets.set(at, { pageIndex, view: viewOf(pdfium, target) });
    });
    return targets;
  });
  return (file: PdfDocumentObject, document: number, first: number) => {
    for (const [index, targets] of links.entries()) {
      forEachAnnotation(pdfium, file, first + index, (annotation, at) => {
        const target = targets.get(at);
        if (!target) return;
        const page = raw.FPDF_LoadPage(document, first + target.pageIndex);
        const destination = raw.EPDFDest_CreateXYZ(page, ...target.view);
        raw.EPDFAnnot_SetAction(annotation, raw.EPDFAction_CreateGoTo(document, destination));
        raw.FPDF_ClosePage(page);
      });
    }
  };
}

/** Returns the left edge, top edge and zoom of a destination, each after a flag that tells whether it is given. */
const viewOf = (pdfium: Pdfium, destination: number) =>
  withMemory(pdfium, 24, (pointer) => {
    const [x, y, zoom] = [12, 16, 20].map((offset) => pointer + offset);
    const { raw } = pdfium;
    const isGiven = raw.FPDFDest_GetLocationInPage(destination, pointer, pointer + 4, pointer + 8, x, y, zoom);
    const read = (at: number): [boolean, number] => {
      const has = isGiven && raw.pdfium.getValue(pointer + at * 4, 'i32') !== 0;
      return [has, has ? raw.pdfium.getValue(pointer + 12 + at * 4, 'float') : 0];
    };
    return [...read(0), ...read(1), ...read(2)] as const;
  });

export async function insertFile(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  index: number,
  bytes: ArrayBuffer,
  fieldNames: ReadonlySet<string>,
) {
  const added = await loadForImport(pdfium, bytes);
  try {
    renameDuplicateFields(pdfium, added, fieldNames);
    const restoreLinks = keepLinks(pdfium, added);
    change(pdfium, file, (document) => {
      const isIn = pdfium.raw.FPDF_ImportPagesByIndex(document, documentPointer(pdfium, added), 0, 0, index);
      if (!isIn) throw new EngineError('damaged', 'The pages cannot be taken over');
      restoreLinks(file, document, index);
    });
  } finally {
    await toPromise(pdfium.native.closeDocument(added));
  }
}

export function insertImagePage(pdfium: Pdfium, file: PdfDocumentObject, index: number, picture: EncodedImage) {
  change(pdfium, file, (document) => addImagePage(pdfium, document, index, picture));
}

function change(pdfium: Pdfium, file: PdfDocumentObject, act: (document: number) => void) {
  const document = documentPointer(pdfium, file);
  releasePageHandles(pdfium, file);
  try {
    act(document);
  } finally {
    reloadPages(pdfium, file, document);
  }
}
