import {
  PDFArray,
  PDFBool,
  PDFDict,
  PDFHexString,
  PDFName,
  PDFNull,
  type PDFObject,
  PDFRawStream,
} from '@cantoo/pdf-lib';
import { decodeText } from './decodeText';
import { layerSettings } from './layers';
import { isText, WrittenFile } from './WrittenFile';

const [parent, kids, count, partialName, subtype] = ['Parent', 'Kids', 'Count', 'T', 'Subtype'].map(PDFName.of);

const isPageTree = (value: unknown) => value instanceof PDFDict && value.has(kids) && value.has(count);

/** Returns the entries that a field inherits from its parents, and its full name. */
function inheritedEntries(field: PDFDict): Map<PDFName, PDFObject> {
  const inherited = new Map<PDFName, PDFObject>();
  const names: string[] = [];
  let next: unknown = field;
  for (let depth = 0; next instanceof PDFDict && !isPageTree(next) && depth < 32; depth++) {
    const name = next.lookup(partialName);
    if (isText(name)) names.unshift(decodeText(name));
    for (const [key, value] of next.entries()) {
      if (key !== kids && !field.has(key) && !inherited.has(key)) inherited.set(key, value);
    }
    next = next.lookup(parent);
  }
  return names.length > 0 ? inherited.set(partialName, PDFHexString.fromText(names.join('.'))) : inherited;
}

const isPage = (value: unknown): value is PDFDict =>
  value instanceof PDFDict && value.get(PDFName.of('Type')) === PDFName.of('Page');

/**
 * When PDFium imports pages, some references of annotations and fields still point into the original file, and fail
 * once that is closed. Removes these references. Fields get copies of the entries that they inherit.
 * `isUndrawn` is true if the form left it to viewers to draw its fields. The copy no longer does.
 */
export async function makeSelfContained(bytes: Uint8Array) {
  const file = await WrittenFile.read(bytes);
  const gappedLists = new Set<PDFArray>();
  const changes: Parameters<WrittenFile['set']>[] = [];
  let isUndrawn = false;
  let firstPage: PDFDict | undefined;
  for (const { value, name, holder, isInArray, container, key } of file.entries()) {
    if (!firstPage && isPage(value)) firstPage = value;
    if (name === 'NeedAppearances' && value === PDFBool.True) {
      isUndrawn = true;
      changes.push([container, key, PDFNull]);
    }
    // PDFium stops at the first reference in an array that it can't import. It discards the array only if that isn't an
    // object of its own.
    if (value instanceof PDFArray && isPage(value.lookup(0))) changes.push([container, key, value]);
    // Once the pages are imported, links get new actions, which a `Dest` would override.
    if (name === 'Dest' && container === holder && holder.has(subtype)) {
      changes.push([holder, PDFName.of('A'), file.context.obj({ S: 'GoTo', D: value })], [holder, key, PDFNull]);
    }
    if (value === PDFNull && isInArray) changes.push([container, key, PDFNull]);
    if (value === PDFNull && name === 'Annots' && container instanceof PDFArray) gappedLists.add(container);
    const isLink = !isInArray && ['Parent', 'Prev', 'First'].includes(name);
    // Pages need their parents, but damaged forms may refer to the page tree, too.
    const isPageInTree = isPageTree(value) && !holder.has(subtype) && !holder.has(partialName);
    if (!isLink || isPageInTree || !(value === PDFNull || value instanceof PDFDict || value instanceof PDFRawStream))
      continue;
    const isField = name === 'Parent' && holder.get(subtype) === PDFName.of('Widget');
    for (const [key, entry] of isField ? inheritedEntries(holder) : []) changes.push([holder, key, entry]);
    changes.push([holder, PDFName.of(name), PDFNull]);
  }
  // Only the pages are imported, so the first one brings the settings of all layers along.
  const layers = file.context.lookup(file.context.trailerInfo.Root, PDFDict).get(layerSettings);
  if (firstPage && layers) changes.push([firstPage, layerSettings, layers]);
  for (const change of changes) file.set(...change);
  for (const list of gappedLists) file.closeGaps(list);
  return { bytes: await file.save(), isUndrawn };
}
