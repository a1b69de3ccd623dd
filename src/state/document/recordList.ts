import { copyPlainData } from '../copyPlainData';

interface Identified {
  _id: string;
}

interface Starred {
  listUserStar?: string[] | null;
}

/** Changes of record lists. A list that doesn't hold the record is returned as it came. */

const indexOf = (records: Identified[], id: string | undefined) => {
  for (let index = 0; index < records.length; index++) {
    if (records[index]._id === id) return index;
  }
  return -1;
};

export const holds = (records: Identified[], id: string | undefined) => indexOf(records, id) !== -1;

export function changeRecord<Item extends Identified>(
  records: Item[],
  id: string | undefined,
  change: (record: Item) => Item,
) {
  const index = indexOf(records, id);
  if (index === -1) return records;
  const changed = records.slice();
  changed[index] = change(records[index]);
  return changed;
}

export const mergeIntoRecord = <Item extends Identified>(
  records: Item[],
  id: string | undefined,
  fields: Partial<Item>,
) => changeRecord(records, id, (record) => ({ ...record, ...fields }));

export function removeRecord<Item extends Identified>(records: Item[], id: string | undefined) {
  const index = indexOf(records, id);
  if (index === -1) return records;
  const rest = records.slice();
  rest.splice(index, 1);
  return rest;
}

export const removeRecords = <Item extends Identified>(records: Item[], ids: string[]) =>
  ids.reduce(removeRecord, records);

/** A list with the page behind it; of records that come twice the first copy stays, where it is. */
export function appendPage<Item extends Identified>(records: Item[], page: Item[]) {
  const known = new Set<string>();
  return [...records, ...copyPlainData(page)].filter(({ _id }) => !known.has(_id) && known.add(_id));
}

export function toggleStar<Item extends Starred>(record: Item, clientId: string): Item {
  const stars = record.listUserStar ?? [];
  const position = stars.indexOf(clientId);
  return {
    ...record,
    listUserStar: position === -1 ? [...stars, clientId] : stars.filter((_, index) => index !== position),
  };
}

/** The new name with the extension of the old one, which is typed and shown without. */
export function renameKeepingExtension<Item extends { name: string }>(record: Item, newName: string): Item {
  const dot = record.name.lastIndexOf('.');
  return { ...record, name: dot === -1 ? newName : newName + record.name.slice(dot) };
}
