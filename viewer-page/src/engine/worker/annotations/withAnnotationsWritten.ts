import { type PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import { writePdfDate } from '../../../annotations/pdfDate';
import type { ReplacedAnnotation, WrittenAnnotation } from '../../protocol';
import { indexOfPage, keyOfPage } from '../openFile';
import { forEachAnnotation, toPromise, withAnnotationNamed, withPage, writeEntry } from '../pdfium';
import type { FileAnnotations } from './FileAnnotations';
import { setTextAppearance } from './textAppearance';
import { updateAnnotations } from './updateAnnotations';
import { type ReversibleStep, withSteps } from './withSteps';

/** While the file is written, replaced annotations are renamed: the new ones have the same names. */
const replacedPrefix = 'replaced: ';
const originalName = (name: string) => (name.startsWith(replacedPrefix) ? name.slice(replacedPrefix.length) : name);

/** Runs `act` while the open file contains `written` instead of `replaced`. */
export async function withAnnotationsWritten<T>(
  annotations: FileAnnotations,
  written: WrittenAnnotation[],
  replaced: ReplacedAnnotation[],
  act: () => T | Promise<T>,
): Promise<T> {
  updateAnnotations(annotations, written);
  return withSteps(
    [
      excludeReplaced(annotations, replaced),
      addNew(annotations, written),
      linkReplies(annotations, written, replaced),
      annotations.generatedAppearances.whileSaving(),
      // From here on PDFium must not load the annotations of a page: it would block on what these steps restore.
      annotations.hidden.whileSaving(),
      annotations.oversizedContents.whileSaving(),
      annotations.oversizedFieldValues.whileSaving(),
    ],
    act,
  );
}

/** Leaves annotations out of the saved file only: the user may undo the change that replaced them. */
function excludeReplaced(annotations: FileAnnotations, replaced: ReplacedAnnotation[]): ReversibleStep {
  const { names, removed } = annotations;
  const excluded = new Set<number>();
  const namesOnPage = new Map<number, Set<string>>();
  for (const { pageKey, name } of replaced) {
    namesOnPage.set(pageKey, (namesOnPage.get(pageKey) ?? new Set()).add(name));
  }
  return {
    apply: () => {
      for (const [pageKey, onPage] of namesOnPage) {
        annotations.prepare(pageKey);
        // Only popups can still be without an object number. They are removed for good.
        annotations.forEachWithPopup(
          pageKey,
          (annotation) => onPage.has(names.of(annotation)),
          (object, remove) => (object ? excluded.add(object) : remove()),
        );
        rename(annotations, pageKey, (name) => (onPage.has(name) ? replacedPrefix + name : name));
      }
      for (const object of excluded) removed.add(object);
    },
    undo: () => {
      for (const object of excluded) removed.delete(object);
      for (const pageKey of namesOnPage.keys()) rename(annotations, pageKey, originalName);
    },
  };
}

function rename(
  { pdfium, file, names, hidden, oversizedContents }: FileAnnotations,
  pageKey: number,
  change: (name: string) => string,
) {
  forEachAnnotation(pdfium, file, indexOfPage(file, pageKey), (annotation) => {
    const name = names.of(annotation);
    const next = change(name);
    if (next === name) return;
    writeEntry(pdfium, annotation, 'NM', next);
    moveEntry(hidden.flags.get(pageKey), name, next);
    moveEntry(oversizedContents.originals.get(pageKey), name, next);
  });
}

function moveEntry<Value>(byName: Map<string, Value> | undefined, name: string, next: string) {
  const value = byName?.get(name);
  byName?.delete(name);
  if (value === undefined) byName?.delete(next);
  else byName?.set(next, value);
}

function addNew(annotations: FileAnnotations, written: WrittenAnnotation[]): ReversibleStep {
  const { file, oversizedContents } = annotations;
  const added = written.filter(({ isMoved }) => !isMoved);
  /** By page index. New annotations are appended to those that the page has. */
  const countsBefore = new Map<number, number>();
  return {
    apply: async () => {
      for (const pageIndex of pageIndexesOf(added)) countsBefore.set(pageIndex, countOn(annotations, pageIndex));
      for (const annotation of added) await addAnnotation(annotations, annotation);
      writeDates(annotations, written);
    },
    undo: () => {
      for (const [pageIndex, count] of countsBefore) removeAfter(annotations, pageIndex, count);
      for (const { pageIndex, annotation } of added) {
        if (countsBefore.has(pageIndex)) oversizedContents.forget(keyOfPage(file.pages[pageIndex]), annotation.id);
      }
    },
  };
}

const pageIndexesOf = (written: WrittenAnnotation[]) => new Set(written.map(({ pageIndex }) => pageIndex));

const countOn = ({ pdfium, file }: FileAnnotations, pageIndex: number) =>
  withPage(pdfium, file, pageIndex, ({ pagePtr }) => pdfium.raw.FPDFPage_GetAnnotCount(pagePtr));

function removeAfter({ pdfium, file }: FileAnnotations, pageIndex: number, count: number) {
  const { raw } = pdfium;
  withPage(pdfium, file, pageIndex, ({ pagePtr }) => {
    for (let last = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; last >= count; last--) {
      raw.FPDFPage_RemoveAnnot(pagePtr, last);
    }
  });
}

async function addAnnotation(
  annotations: FileAnnotations,
  { pageIndex, annotation, picture, text }: WrittenAnnotation,
) {
  const { pdfium, file, oversizedContents } = annotations;
  const context = picture && { data: picture.bytes, mimeType: picture.type };
  const page = file.pages[pageIndex];
  const contents = oversizedContents.shorten(keyOfPage(page), annotation.id, annotation.contents ?? '');
  // A reply to an annotation that isn't there yet would fail: `linkReplies` sets the parents afterwards.
  const changes = { contents, inReplyToId: undefined };
  const create = (written: PdfAnnotationObject) =>
    toPromise(pdfium.native.createPageAnnotation(file, page, { ...written, ...changes }, context as never));
  const count = countOn(annotations, pageIndex);
  try {
    await create(annotation);
    if (!text) return;
    withPage(pdfium, file, pageIndex, ({ pagePtr }) =>
      withAnnotationNamed(pdfium, pagePtr, annotation.id, (pointer) => setTextAppearance(pdfium, pointer, text)),
    );
  } catch {
    // Parts of the annotation may have been added.
    removeAfter(annotations, pageIndex, count);
    // An annotation that PDFium can't write is saved as a note, so that it doesn't prevent saving.
    await create({ strokeColor: '#FFFF00', ...annotation, type: PdfAnnotationSubtype.TEXT } as PdfAnnotationObject);
  }
}

/** PDFium writes dates without a time zone, which other programs would read as local time. */
function writeDates({ pdfium, file, names }: FileAnnotations, written: WrittenAnnotation[]) {
  const byName = new Map(written.map(({ annotation }) => [annotation.id, annotation]));
  for (const pageIndex of pageIndexesOf(written)) {
    forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
      const { modified, created } = byName.get(names.of(annotation)) ?? {};
      if (modified) writeEntry(pdfium, annotation, 'M', writePdfDate(modified));
      if (created) writeEntry(pdfium, annotation, 'CreationDate', writePdfDate(created));
    });
  }
}

/**
 * A reply refers to its parent by object, so replies to a replaced annotation must refer to the new one while saving.
 */
function linkReplies(
  annotations: FileAnnotations,
  written: WrittenAnnotation[],
  replaced: ReplacedAnnotation[],
): ReversibleStep {
  const parents = new Map(written.map(({ annotation }) => [annotation.id, annotation.inReplyToId]));
  const replacedNames = new Set(replaced.map(({ name }) => name));
  const changeParents = (parentOf: (reply: string, present: string) => string) => {
    for (const pageIndex of pageIndexesOf(written)) changeParentsOnPage(annotations, pageIndex, parentOf);
  };
  return {
    apply: () => changeParents((reply, present) => parents.get(reply) ?? originalName(present)),
    undo: () => changeParents((_, present) => (replacedNames.has(present) ? replacedPrefix + present : present)),
  };
}

function changeParentsOnPage(
  annotations: FileAnnotations,
  pageIndex: number,
  parentOf: (reply: string, present: string) => string,
) {
  const { pdfium, file, names } = annotations;
  withPage(pdfium, file, pageIndex, ({ pagePtr }) =>
    forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
      const present = annotations.withLinked(annotation, 'IRT', (parent) => names.of(parent)) ?? '';
      const next = parentOf(names.of(annotation), present);
      if (next === present) return;
      withAnnotationNamed(pdfium, pagePtr, next, (parent) =>
        pdfium.raw.EPDFAnnot_SetLinkedAnnot(annotation, 'IRT', parent),
      );
    }),
  );
}
