/*
 * Sends the GraphQL operations behind document sharing and gives each result a type. Reads go
 * through `query` and changes through `mutate`, with the operation taken from `sharingGraphql` and
 * the arguments packed into the variables it declares. The two queries that load a whole share
 * screen return several lists at once, while the narrower ones fetch further pages of a single
 * list. No state is kept here, so callers hold the cursors and the numbers of people already
 * shown.
 */
import { mutate, query, requireData } from '@/services/requests/calls';
import type { BasicResponse, DocumentMember, FoundUser, Sharee, ShareSetting } from '@/state/records';
import * as operations from './sharingGraphql';

/** What a list says about its following pages. */
export interface PageInfo {
  /**
   * `queryAllMembers` asks for another page only if this is true and the cursor has changed.
   */
  hasNextPage?: boolean;
  /** Cursor of the next page. */
  cursor?: string;
  /** Number of people on all pages. */
  total?: number;
}

export interface Requesters extends PageInfo {
  requesters?: Sharee[];
}

interface Members extends PageInfo {
  members?: DocumentMember[];
}

/**
 * The keys are the aliases given in the two share screen queries, not the server's field names.
 * Renaming one here means renaming it in both operations.
 */
export interface ShareesResponse {
  internalShareList?: { sharees?: Sharee[] };
  requestAccessList?: Requesters;
  /** Only for documents that belong to a Zurava or team. */
  internalMemberPayload?: Members;
}

const REQUESTS_PER_PAGE = 10;
const PEOPLE_PER_PAGE = 20;
/** For lists that are loaded completely. */
const LARGE_PAGE = 100;

/** Numbers of people already shown, so that reloading a list doesn't shorten it. */
interface ShownPeople {
  members?: number;
  requests?: number;
}

/**
 * `_id` is optional in these results although `FoundUser` has it as a required field, so check for
 * it before passing a result on as a `FoundUser`.
 */
export const queryFindUser = (input: {
  excludeUserIds: string[];
  searchKey: string;
  targetId?: string;
  targetType: string;
}) => requireData(query<{ findUser?: (Omit<FoundUser, '_id'> & { _id?: string })[] }>(operations.FIND_USER, { input }));

/**
 * Asks for as many requests as are already shown, but for no fewer than one page: 25 shown gives a
 * limit of 25, while 4 shown gives 10.
 */
export const queryGetShareesDocument = (documentId: string, { requests = 0 }: ShownPeople = {}) =>
  requireData(
    query<ShareesResponse>(operations.GET_USER_SHARE_RECENT, {
      documentId,
      requestAccessInput: { documentId, cursor: '', limit: Math.max(requests, REQUESTS_PER_PAGE) },
    }),
  );

/**
 * Here both lists have a floor of 20 people, also the requests, which start at 10 in
 * `queryGetShareesDocument`. With 45 members and 12 requests shown, it asks for 45 and 20.
 */
export const queryGetShareesOrgDocument = (documentId: string, { members = 0, requests = 0 }: ShownPeople = {}) =>
  requireData(
    query<ShareesResponse>(operations.GET_USERS_SHARE_ORG, {
      documentId,
      internalMemberInput: { documentId, cursor: '', minQuantity: Math.max(members, PEOPLE_PER_PAGE) },
      requestAccessInput: { documentId, cursor: '', limit: Math.max(requests, PEOPLE_PER_PAGE) },
    }),
  );

/**
 * The only query here that isn't wrapped in `requireData`, so callers get the result of `query` as
 * it is.
 */
export const queryRequestAccessListData = (documentId: string, cursor = '', limit = REQUESTS_PER_PAGE) =>
  query<{ getRequestAccessDocsList?: Requesters }>(operations.GET_REQUEST_ACCESS_LIST, {
    input: { documentId, cursor, limit },
  });

export const queryMembers = (documentId: string, cursor: string, minQuantity = PEOPLE_PER_PAGE) =>
  requireData(
    query<{ getMembersByDocumentId?: Members }>(operations.GET_MEMBERS, { input: { documentId, cursor, minQuantity } }),
  );

/** Returns all members of the document's Zurava or team. */
export async function queryAllMembers(documentId: string): Promise<DocumentMember[]> {
  const all: DocumentMember[] = [];
  let cursor: string | undefined = '';
  // Pages are fetched one after the other, because each request needs the cursor from the previous
  // answer. If one fails, the whole call rejects and the members collected so far are lost.
  while (cursor !== undefined) {
    const { getMembersByDocumentId: page } = await queryMembers(documentId, cursor, LARGE_PAGE);
    all.push(...(page?.members ?? []));
    // Ends the loop on the last page, on a missing page or cursor, and when the server repeats the
    // cursor just used, which would otherwise fetch the same page forever. Pages of 100, 100 and
    // 50 members take three requests if the third has no next page.
    cursor = page?.hasNextPage && page.cursor !== cursor ? page.cursor : undefined;
  }
  return all;
}

/**
 * The one `role` and `message` apply to all of the `emails`.
 */
export const mutationShareDocument = (input: {
  documentId: string;
  emails: string[];
  message?: string;
  role: string;
}) => mutate<{ shareDocument: BasicResponse }>(operations.SHARE_DOCUMENT, { input });

/**
 * Builds the input field by field, so extra properties on the caller's object don't reach the
 * server, whose input type would reject unknown fields.
 */
export const updateUserPermissionApi = ({
  documentId,
  role,
  email,
  currentRole,
}: {
  documentId: string;
  role: string;
  email: string;
  currentRole?: string;
}) =>
  mutate<{ updateDocumentPermission: BasicResponse }>(operations.UPDATE_DOCUMENT_PERMISSION, {
    input: { documentId, role, email, currentRole },
  });

export const deleteUserPermissionApi = ({ documentId, email }: { documentId: string; email: string }) =>
  mutate<{ removeDocumentPermission: BasicResponse }>(operations.REMOVE_DOCUMENT_PERMISSION, {
    input: { documentId, email },
  });

/**
 * Names no people: the change is for a whole list, and the choice of function decides whether that
 * is the invited people or the members.
 */
interface BulkInput {
  input: { documentId: string; role: string };
}

export const bulkUpdateDocumentInvitedListApi = ({ input }: BulkInput) =>
  mutate<{ bulkUpdateDocumentInvitedList: BasicResponse }>(operations.BULK_UPDATE_DOCUMENT_INVITED_LIST, { input });

export const bulkUpdateDocumentMemberListApi = ({ input }: BulkInput) =>
  mutate<{ bulkUpdateDocumentMemberList: BasicResponse }>(operations.BULK_UPDATE_DOCUMENT_MEMBER_LIST, { input });

export const updateShareSettingApi = ({
  linkType,
  permission,
  documentId,
}: {
  linkType: string;
  permission: string;
  documentId: string;
}) =>
  mutate<{ updateShareSetting: ShareSetting }>(operations.UPDATE_SHARE_SETTING_DOCUMENT, {
    input: { linkType, permission, documentId },
  });

export const requestAccessDocumentApi = (input: { documentId: string; documentRole: string; message?: string }) =>
  mutate<{ requestAccessDocument: BasicResponse }>(operations.REQUEST_ACCESS_DOCUMENT, { input });

/**
 * Takes several requesters, so that one mutation can answer a whole selection.
 */
export const acceptRequestAccessDocumentApi = (documentId: string, requesterIds: string[]) =>
  requireData(
    mutate<{ acceptRequestAccessDocument: BasicResponse }>(operations.ACCEPT_REQUEST_ACCESS_DOCUMENT, {
      input: { documentId, requesterIds },
    }),
  );

export const rejectRequestAccessDocumentApi = (documentId: string, requesterIds: string[]) =>
  requireData(
    mutate<{ rejectRequestAccessDocument: BasicResponse }>(operations.REJECT_REQUEST_ACCESS_DOCUMENT, {
      input: { documentId, requesterIds },
    }),
  );
