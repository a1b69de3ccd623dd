import { copyPlainData } from '../copyPlainData';
import { timeOf } from '../timeOf';

interface Identified {
  _id: string;
}

interface Starred {
  listUserStar?: string[];
}

interface IndexTable {
  /** Position by record ID, counted downwards: the index is `ofFirst` minus the position. */
  ofRecords: Map<string, number>;
  ofFirst: number;
}

/**
 * Record positions by list, to find a record without searching thousands. A changed list shares the table of the
 * original, so after removals an index can be slightly too high.
 */
const indexTables = new WeakMap<readonly Identified[], IndexTable>();

function indexTableOf(records: readonly Identified[]) {
  let table = indexTables.get(records);
  if (!table) {
    table = { ofRecords: new Map(), ofFirst: 0 };
    // Backwards, so that the first one wins if a record occurs twice.
    for (let index = records.length - 1; index >= 0; index--) table.ofRecords.set(records[index]._id, -index);
    indexTables.set(records, table);
  }
  return table;
}

function indexOf(records: readonly Identified[], id: string | undefined) {
  const { ofRecords, ofFirst } = indexTableOf(records);
  const position = id === undefined ? undefined : ofRecords.get(id);
  if (position === undefined) return -1;
  for (let index = Math.min(ofFirst - position, records.length - 1); index >= 0; index--) {
    if (records[index]._id === id) return index;
  }
  // The record is at a different index in this list, or it isn't there.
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

/** Returns the list with the record at the top. An existing copy is removed. */
export function prependRecord<Item extends Identified>(records: Item[], record: Item) {
  const others = removeRecord(records, record._id);
  const { ofRecords, ofFirst } = indexTableOf(others);
  const extended = [record, ...others];
  indexTables.set(extended, { ofRecords: ofRecords.set(record._id, ofFirst + 1), ofFirst: ofFirst + 1 });
  return extended;
}

/** Returns the list with the record inserted by last access, newest first. An existing copy is removed. */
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

/** Returns the list with the page's records appended, except those that it already has. */
export function appendPage<Item extends Identified>(records: Item[], page: Item[]) {
  const extended = records.slice();
  const table = indexTableOf(records);
  indexTables.set(extended, table);
  for (const record of page) {
    if (hasRecord(extended, record._id)) continue;
    table.ofRecords.set(record._id, table.ofFirst - extended.length);
    extended.push(copyPlainData(record));
  }
  return extended;
}

/** Adds or removes this user's star. Without `isStarred`, it toggles. */
export function withStar<Item extends Starred>(
  record: Item,
  clientId: string,
  isStarred = !record.listUserStar?.includes(clientId),
): Item {
  const others = (record.listUserStar ?? []).filter((id) => id !== clientId);
  return { ...record, listUserStar: isStarred ? [...others, clientId] : others };
}

/** Renames the record. Users type and see names without the extension, so the old one is added again. */
export function renameKeepingExtension<Item extends { name: string }>(record: Item, newName: string): Item {
  const dot = record.name.lastIndexOf('.');
  return { ...record, name: dot === -1 ? newName : newName + record.name.slice(dot) };
}
