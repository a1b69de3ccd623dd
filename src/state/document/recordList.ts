import { copyPlainData } from '../copyPlainData';
import { timeOf } from '../timeOf';

interface Identified {
  _id: string;
}

interface Starred {
  listUserStar?: string[] | null;
}

/** Changes of record lists. A list that doesn't hold the record is returned as it came. */

interface IndexTable {
  /** A number for each record, one less for each step down the list. */
  ofRecords: Map<string, number>;
  ofFirst: number;
}

/**
 * Where the records of a list lie. A list made from another one shares its table, so that no change has to search
 * thousands of records; what was taken out since makes a place too low by a few steps.
 */
const indexTables = new WeakMap<readonly Identified[], IndexTable>();

function indexTableOf(records: readonly Identified[]) {
  let places = indexTables.get(records);
  if (!places) {
    places = { ofRecords: new Map(), ofFirst: 0 };
    // Upwards, so that of records that come twice the first counts.
    for (let index = records.length - 1; index >= 0; index--) places.ofRecords.set(records[index]._id, -index);
    indexTables.set(records, places);
  }
  return places;
}

function indexOf(records: readonly Identified[], id: string | undefined) {
  const { ofRecords, ofFirst } = indexTableOf(records);
  const place = id === undefined ? undefined : ofRecords.get(id);
  if (place === undefined) return -1;
  for (let index = Math.min(ofFirst - place, records.length - 1); index >= 0; index--) {
    if (records[index]._id === id) return index;
  }
  // A later list has it elsewhere, or it is gone.
  return records.findIndex(({ _id }) => _id === id);
}

export const hasRecord = (records: Identified[], id: string | undefined) => indexOf(records, id) !== -1;

export function changeRecord<Item extends Identified>(
  records: Item[],
  id: string | undefined,
  change: (record: Item) => Item,
) {
  const index = indexOf(records, id);
  if (index === -1) return records;
  const changed = records.slice();
  changed[index] = change(records[index]);
  indexTables.set(changed, indexTableOf(records));
  return changed;
}

export const mergeIntoRecord = <Item extends Identified>(
  records: Item[],
  id: string | undefined,
  fields: Partial<Item>,
) => changeRecord(records, id, (record) => ({ ...record, ...fields }));

/** The list with the record on top, in place of a copy that it may have. */
export function prependRecord<Item extends Identified>(records: Item[], record: Item) {
  const others = removeRecord(records, record._id);
  const { ofRecords, ofFirst } = indexTableOf(others);
  const extended = [record, ...others];
  indexTables.set(extended, { ofRecords: ofRecords.set(record._id, ofFirst + 1), ofFirst: ofFirst + 1 });
  return extended;
}

/** The list with the record before the first older one, in place of a copy that it may have. */
export function insertByLastAccess<Item extends Identified & { lastAccess?: string }>(records: Item[], record: Item) {
  const others = removeRecord(records, record._id);
  const index = others.findIndex(({ lastAccess }) => timeOf(lastAccess) <= timeOf(record.lastAccess));
  return index === -1 ? [...others, record] : [...others.slice(0, index), record, ...others.slice(index)];
}

export function removeRecord<Item extends Identified>(records: Item[], id: string | undefined) {
  const index = indexOf(records, id);
  if (index === -1) return records;
  const rest = records.slice();
  rest.splice(index, 1);
  indexTables.set(rest, indexTableOf(records));
  return rest;
}

export const removeRecords = <Item extends Identified>(records: Item[], ids: string[]) =>
  ids.reduce(removeRecord, records);

/** A list with the page behind it; of records that come twice the first copy stays, where it is. */
export function appendPage<Item extends Identified>(records: Item[], page: Item[]) {
  const extended = records.slice();
  const places = indexTableOf(records);
  indexTables.set(extended, places);
  for (const record of page) {
    if (hasRecord(extended, record._id)) continue;
    places.ofRecords.set(record._id, places.ofFirst - extended.length);
    extended.push(copyPlainData(record));
  }
  return extended;
}

/** Sets or takes away somebody's star; without a wish it becomes the other. */
export function withStar<Item extends Starred>(
  record: Item,
  clientId: string,
  isStarred = !record.listUserStar?.includes(clientId),
): Item {
  const others = (record.listUserStar ?? []).filter((id) => id !== clientId);
  return { ...record, listUserStar: isStarred ? [...others, clientId] : others };
}

/** The new name with the extension of the old one, which is typed and shown without. */
export function renameKeepingExtension<Item extends { name: string }>(record: Item, newName: string): Item {
  const dot = record.name.lastIndexOf('.');
  return { ...record, name: dot === -1 ? newName : newName + record.name.slice(dot) };
}
