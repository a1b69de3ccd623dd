import { PDFArray, PDFDict, PDFName, PDFNull, type PDFObject } from '@cantoo/pdf-lib';
import type { WrittenFile } from './WrittenFile';

/** Lists all layers of a document, and tells which ones are hidden. */
export const layerSettings = PDFName.of('OCProperties');
const [defaults, all, baseState, shown, hidden] = ['D', 'OCGs', 'BaseState', 'ON', 'OFF'].map(PDFName.of);
/** Layers that exclude each other, that are only printed, and that users can't change. */
const rules = ['RBGroups', 'AS', 'Locked'].map(PDFName.of);

const listIn = (dict: PDFDict | undefined, key: PDFName): PDFObject[] => {
  const list = dict?.lookup(key);
  return list instanceof PDFArray ? list.asArray() : [];
};

const dictIn = (dict: PDFDict | undefined, key: PDFName): PDFDict | undefined => {
  const value = dict?.lookup(key);
  return value instanceof PDFDict ? value : undefined;
};

/** Adds the layers of another document to the list. `page` has brought along the settings of that document. */
export function takeOverLayers(file: WrittenFile, page: PDFDict) {
  const { context } = file;
  const added = dictIn(page, layerSettings);
  file.set(page, layerSettings, PDFNull);
  const addedDefaults = dictIn(added, defaults);
  const layers = listIn(added, all);
  const isHidden = (layer: PDFObject) =>
    addedDefaults?.get(baseState) === hidden
      ? !listIn(addedDefaults, shown).includes(layer)
      : listIn(addedDefaults, hidden).includes(layer);
  const lists = new Map([
    [shown, layers.filter((layer) => !isHidden(layer))],
    [hidden, layers.filter(isHidden)],
    [PDFName.of('Order'), layers],
    ...rules.map((rule) => [rule, listIn(addedDefaults, rule)] as const),
  ]);
  const catalog = context.lookup(context.trailerInfo.Root, PDFDict);
  const own = dictIn(catalog, layerSettings);
  const ownDefaults = dictIn(own, defaults);
  if (!own || !ownDefaults) {
    const D = context.obj({});
    for (const [key, list] of lists) D.set(key, context.obj(list));
    file.set(catalog, layerSettings, context.obj({ OCGs: layers, D }));
    return;
  }
  file.set(own, all, context.obj([...listIn(own, all), ...layers]));
  for (const [key, list] of lists) file.set(ownDefaults, key, context.obj([...listIn(ownDefaults, key), ...list]));
}
