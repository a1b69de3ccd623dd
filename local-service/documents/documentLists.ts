/*
 * Selects, sorts and cuts the document lists that users page through. `documentsOfTab` turns a tab
 * into a filter, which callers may combine with further conditions and pass to `documentPage`.
 * That function adds the owner filter and the search, sorts by the caller's own access times and
 * returns one page with a cursor for the next. Nothing is kept between calls: the cursor alone
 * carries the position.
 */
import { documentRole, isSharedWith } from '../database/access';
import type { Database } from '../database/Database';
import { fail } from '../database/errors';
import type { Person, StoredDocument } from '../database/records';
import type { RequestContext } from '../server/RequestContext';
import { documentView, lastAccess } from './documentView';

type ListFilter = {
  lastModifiedFilterCondition?: 'MODIFIED_BY_ME' | 'MODIFIED_BY_ANYONE';
  ownedFilterCondition?: 'BY_ANYONE' | 'BY_ME' | 'NOT_BY_ME';
};
type ListQuery = { minimumQuantity?: number; searchKey?: string; cursor?: string };
export type ListInput = { filter?: ListFilter; query?: ListQuery };
export type Tab = 'MY_DOCUMENT' | 'SHARED_WITH_ME' | 'ORGANIZATION' | 'STARRED' | 'FOLDER' | 'TEAM';

type Test = (document: StoredDocument) => boolean;

/**
 * Returns the filter for a tab in the personal workspace or, with `orgId`, in a Zurava. Documents of others, shared by
 * invitation or link, appear in every workspace.
 */
export function documentsOfTab(database: Database, person: Person, tab: Tab, orgId?: string): Test {
  // The workspace must match exactly: a personal document kept in a Zurava doesn't appear when
  // `orgId` is undefined, and the other way round.
  const isInWorkspace: Test = ({ location }) =>
    location.type === 'PERSONAL'
      ? location.personId === person._id && location.orgId === orgId
      : location.orgId === orgId;
  switch (tab) {
    case 'SHARED_WITH_ME':
      return (document) => isSharedWith(database, person, document);
    case 'STARRED':
      return (document) => {
        if (!document.stars.has(person._id)) return false;
        const role = documentRole(database, person, document);
        const isFromOthers = role === 'GUEST' || isSharedWith(database, person, document);
        // A star can outlast the user's access, so a document without a role is dropped even if it
        // is starred.
        return role !== null && (isFromOthers || isInWorkspace(document));
      };
    case 'ORGANIZATION':
      return ({ location }) => location.type === 'ORGANIZATION' && location.orgId === orgId;
    // MY_DOCUMENT, FOLDER and TEAM all end here and give the user's personal documents in the
    // workspace.
    default:
      return (document) => document.location.type === 'PERSONAL' && isInWorkspace(document);
  }
}

/** Lists hide documents in folders, except for starred and shared documents and search results. */
export const isOutsideFolders: Test = (document) => document.folderId === null;

const owned = (person: Person, condition: ListFilter['ownedFilterCondition']): Test => {
  if (condition === 'BY_ME') return (document) => document.ownerId === person._id;
  if (condition === 'NOT_BY_ME') return (document) => document.ownerId !== person._id;
  return () => true;
};

type Position = { time: number; id: string };

/**
 * Orders by time, newest first, and on equal times by ascending id: at time 1000, "b" is behind
 * "a", and anything at 900 is behind both. A position isn't behind itself, so the document that
 * the cursor names isn't repeated.
 */
const isBehind = (one: Position, other: Position) =>
  one.time === other.time ? one.id > other.id : one.time < other.time;

function readCursor(cursor: string | undefined): Position | null {
  if (!cursor) return null;
  const [time, id] = cursor.split('_');
  // "1700_ab" becomes time 1700 and id "ab". A cursor without an id or with a time that isn't a
  // number is rejected.
  return id && Number.isFinite(Number(time)) ? { time: Number(time), id } : fail('invalid_input');
}

/**
 * Returns one page, most recently opened documents first. The cursor consists of time and id, so that documents opened
 * in the meantime don't shift the next page.
 */
export function documentPage(call: RequestContext<'storage'>, { filter, query = {} }: ListInput, belongs: Test) {
  const { person, database } = call;
  const words = (query.searchKey ?? '').trim().toLowerCase();
  const isOwned = owned(person, filter?.ownedFilterCondition);
  const found: (Position & { document: StoredDocument })[] = [];
  for (const document of database.documents.values()) {
    // Without a search key, `words` is empty, which every name includes.
    if (!belongs(document) || !isOwned(document) || !document.name.toLowerCase().includes(words)) continue;
    found.push({ time: lastAccess(document, person), id: document._id, document });
  }
  // The cursor is applied only after all matches are collected, so that `total` counts the whole
  // list and not just the remainder.
  const start = readCursor(query.cursor);
  const rest = (start ? found.filter((each) => isBehind(each, start)) : found).sort((a, b) =>
    isBehind(a, b) ? 1 : -1,
  );
  // At least one document is taken, even for a quantity of 0. An empty page would have no last
  // document to build the cursor from, and the client would start again at the top.
  const page = rest.slice(0, Math.max(1, query.minimumQuantity ?? 15));
  const last = page.at(-1);
  return {
    documents: page.map(({ document }) => documentView(call, document)),
    cursor: last ? `${last.time}_${last.id}` : '',
    hasNextPage: rest.length > page.length,
    total: found.length,
  };
}
