import { PDFArray, PDFDict, PDFName, PDFNull, PDFRef } from '@cantoo/pdf-lib';
import { layerSettings, takeOverLayers } from './layers';
import type { WrittenFile } from './WrittenFile';

const [acroForm, fields, parent, partialName, subtype] = ['AcroForm', 'Fields', 'Parent', 'T', 'Subtype'].map(
  PDFName.of,
);

/** Some programs can't read these lists of annotations and fields if an entry is missing. */
const listNames = new Set(['Annots', 'Fields', 'Kids', 'CO']);

/** What the saved file must not contain. */
export interface Removals {
  /** Object numbers. Other objects may still refer to them. */
  removed: ReadonlySet<number>;
  /** Object numbers of fields whose selection was cleared. */
  clearedFields: ReadonlySet<number>;
  isFormChanged: boolean;
}

const isFieldWithoutParent = (value: unknown): value is PDFDict =>
  value instanceof PDFDict &&
  value.get(subtype) === PDFName.of('Widget') &&
  value.has(partialName) &&
  !value.has(parent);

/**
 * Removes what PDFium can't: objects that others still refer to, the values of cleared fields, and the XFA copy of a
 * changed form, because some programs would only read the old values there.
 */
export function removeObjects(file: WrittenFile, removals: Removals) {
  const { removed, clearedFields, isFormChanged } = removals;
  const topFields = new Set<PDFRef>();
  /** For the `Kids` of a group of fields, with its object number. */
  const gappedLists = new Map<PDFArray, number>();
  const pagesWithLayers = new Set<PDFDict>();
  for (const { value, name, container, key, id } of file.entries()) {
    const reference = container.get(key as never);
    const isGone = reference instanceof PDFRef && removed.has(reference.objectNumber);
    const isXfa = isFormChanged && (name === 'XFA' || name === 'NeedsRendering');
    if (container instanceof PDFDict && container.has(layerSettings) && container.has(parent)) {
      pagesWithLayers.add(container);
    }
    if (isGone || isXfa) file.set(container, key, PDFNull);
    else if (name === 'V' && clearedFields.has(id)) file.set(container, key, PDFName.of('Off'));
    else if (name === 'Annots' && reference instanceof PDFRef && isFieldWithoutParent(value)) topFields.add(reference);
    if (isGone && listNames.has(name) && container instanceof PDFArray) {
      gappedLists.set(container, name === 'Kids' ? id : 0);
    }
  }
  for (const list of gappedLists.keys()) file.closeGaps(list);
  for (const page of pagesWithLayers) takeOverLayers(file, page);
  const emptyGroups = [...gappedLists].flatMap(([list, group]) => (group > 0 && list.size() === 0 ? group : []));
  if (emptyGroups.length > 0) removeObjects(file, { ...removals, removed: new Set(emptyGroups) });
  else completeForm(file, topFields);
}

/**
 * Adds missing fields to the form's `Fields`. PDFium creates a form without that array for the fonts of annotations,
 * and doesn't add the fields of imported pages.
 */
function completeForm(file: WrittenFile, topFields: ReadonlySet<PDFRef>) {
  const { context } = file;
  const catalog = context.lookup(context.trailerInfo.Root, PDFDict);
  const form = catalog.lookup(acroForm);
  const list = form instanceof PDFDict && form.lookup(fields);
  const known = new Set(list instanceof PDFArray ? list.asArray() : []);
  const missing = [...topFields].filter((field) => !known.has(field));
  if (missing.length === 0 && (list instanceof PDFArray || !(form instanceof PDFDict))) return;
  // Object numbers show the original order, which identifies radio buttons.
  const all = context.obj([...known, ...missing.sort((a, b) => a.objectNumber - b.objectNumber)]);
  if (form instanceof PDFDict) file.set(form, fields, all);
  else file.set(catalog, acroForm, context.obj({ Fields: all }));
}
