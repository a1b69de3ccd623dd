/*
 * Appends the next page to the member list or the request list of a document. Both lists share
 * addNextPage, and a PagedList tells it how to fetch, read, store and identify the people. The
 * state's followingPages holds a cursor and a count for each list, where a count of 0 means that
 * nothing is left to load.
 */
import type { Action } from '@reduxjs/toolkit';
import { withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import * as slice from '@/state/document/documentSlice';
import type { DocumentState, FollowingPages } from '@/state/document/documentState';
import type { DocumentMember, Sharee } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { putIfDocumentOpen } from './shareeLists';
import { type PageInfo, queryMembers, queryRequestAccessListData } from './sharingApi';

type ListName = keyof DocumentState['followingPages'];

interface PagedList<Person> {
  name: ListName;
  fetchPage: (documentId: string, cursor: string) => Promise<PageInfo & { people?: Person[] }>;
  read: (state: DocumentState) => Person[];
  store: (people: Person[]) => Action;
  idOf: (person: Person) => string;
}

const members: PagedList<DocumentMember> = {
  name: 'member',
  async fetchPage(documentId, cursor) {
    const { getMembersByDocumentId: page } = await queryMembers(documentId, cursor);
    // A missing page spreads to nothing, so hasNextPage is undefined, the count becomes 0 and
    // loading ends.
    return { ...page, people: page?.members };
  },
  read: ({ shareesDocument }) => shareesDocument,
  store: slice.setShareesDocument,
  idOf: ({ userId }) => userId,
};

const requests: PagedList<Sharee> = {
  name: 'request',
  async fetchPage(documentId, cursor) {
    const { data } = await queryRequestAccessListData(documentId, cursor);
    return { ...data?.getRequestAccessDocsList, people: data?.getRequestAccessDocsList?.requesters };
  },
  read: ({ requestAccessList }) => requestAccessList,
  store: slice.setRequestAccessList,
  idOf: ({ _id }) => _id,
};

/**
 * With a total of 45 and 20 people shown, the count is 25. While the server reports a next page,
 * it stays at least 1, even if the total is missing, because addNextPage stops at 0.
 */
export const followingPagesOf = (
  { hasNextPage, cursor = '', total = 0 }: PageInfo = {},
  shownCount = 0,
): FollowingPages => ({ cursor, count: hasNextPage ? Math.max(total - shownCount, 1) : 0 });

/** Loads pages until one contains new people: if the request at the cursor was answered, the server starts again. */
function* addNextPage<Person>(documentId: string, { name, fetchPage, read, store, idOf }: PagedList<Person>) {
  let { cursor, count } = yield* typedSelect(({ document }) => document.followingPages[name]);
  let hasNewPeople = false;
  while (count > 0 && !hasNewPeople) {
    const page = yield* typedCall(fetchPage, documentId, cursor);
    const { document } = yield* typedSelect((state) => state);
    // The list was reloaded in the meantime and continues from another cursor.
    if (document.followingPages[name].cursor !== cursor) return;
    // Merge with the list as it is after the request, so changes made during the wait are kept.
    // With [a, b] shown, page [b, c] adds only c and ends the loop; page [a, b] adds nobody, so
    // the loop goes on to the next page.
    const shown = read(document);
    const known = new Set(shown.map(idOf));
    const people = [...shown, ...(page.people ?? []).filter((person) => !known.has(idOf(person)))];
    hasNewPeople = people.length > shown.length;
    const following = followingPagesOf(page, people.length);
    yield* putIfDocumentOpen(documentId, store(people));
    yield* putIfDocumentOpen(documentId, slice.setFollowingPages({ [name]: following }));
    // Continuing with an unchanged cursor could fetch the same page without end if it held nobody
    // new.
    if (following.cursor === cursor) return;
    ({ cursor, count } = following);
  }
}

const loadNextPage = ({ documentId, list }: ReturnType<typeof slice.getNextSharees>['payload']) =>
  list === 'member' ? addNextPage(documentId, members) : addNextPage(documentId, requests);

/** The list offers to try again, so an error isn't shown. */
export const getNextShareesSaga = withLoading(
  slice.setLoadingShareesFetchMore,
  withErrorMessage(loadNextPage, { displayAlert: false }),
);
