/*
 * Holds the GraphQL operations that `sharingApi` sends. Queries spell out the fields they need,
 * and most mutations return the shared `BasicResponse` fragment. Field names and aliases become
 * the keys of the response, so they must stay in step with the types in `sharingApi`, which the
 * compiler can't compare with these strings.
 */
import { gql } from '@apollo/client';
import { BasicResponse } from '@/services/graphql/fragments';

/**
 * The only operation here whose input may be null; the others declare theirs with an exclamation
 * mark.
 */
export const FIND_USER = gql`
  query FindUser($input: FindUserInput) {
    findUser(input: $input) { _id name email avatarRemoteId status }
  }
`;

/**
 * The aliases give this query and `GET_USERS_SHARE_ORG` the same keys for the same lists, so one
 * response type fits both. The invited people come without paging; only the requests have a
 * cursor.
 */
export const GET_USER_SHARE_RECENT = gql`
  query getIndividualShareesDocument($documentId: ID!, $requestAccessInput: DocumentRequestAccessInput!) {
    internalShareList: getShareInviteByEmailList(documentId: $documentId) {
      sharees { _id email name avatarRemoteId role type teamName }
    }
    requestAccessList: getRequestAccessDocsList(input: $requestAccessInput) {
      requesters { _id email name avatarRemoteId role type teamName }
      total
      hasNextPage
      cursor
    }
  }
`;

/**
 * Loads members, invited people and requests in one round trip. Members and requests have separate
 * inputs because each list is paged with its own cursor and size.
 */
export const GET_USERS_SHARE_ORG = gql`
  query getFullShareesDocument(
    $documentId: ID!
    $internalMemberInput: GetMembersByDocumentIdInput!
    $requestAccessInput: DocumentRequestAccessInput!
  ) {
    internalMemberPayload: getMembersByDocumentId(input: $internalMemberInput) {
      organizationName
      hasNextPage
      cursor
      total
      currentRole
      documentRole
      teamName
      members { userId name avatarRemoteId email permission role }
    }
    internalShareList: getShareInviteByEmailList(documentId: $documentId) {
      sharees { _id email name avatarRemoteId role type teamName }
    }
    requestAccessList: getRequestAccessDocsList(input: $requestAccessInput) {
      requesters { _id email name avatarRemoteId role type teamName }
      total
      hasNextPage
      cursor
    }
  }
`;

/**
 * Has no alias, unlike the same field in `GET_USERS_SHARE_ORG`, so its page is read from
 * `getMembersByDocumentId`. It selects the same member fields, which lets later pages be joined to
 * the first.
 */
export const GET_MEMBERS = gql`
  query getMembersByDocumentId($input: GetMembersByDocumentIdInput!) {
    getMembersByDocumentId(input: $input) {
      hasNextPage
      cursor
      total
      members { userId name avatarRemoteId email permission role }
    }
  }
`;

/**
 * Selects the same requester fields as the share screen queries, so people from further pages have
 * the same shape as those loaded first.
 */
export const GET_REQUEST_ACCESS_LIST = gql`
  query getRequestAccessDocsList($input: DocumentRequestAccessInput!) {
    getRequestAccessDocsList(input: $input) {
      requesters { _id email name avatarRemoteId role type teamName }
      total
      hasNextPage
      cursor
    }
  }
`;

/**
 * The fragment is interpolated after the operation because a GraphQL document must define each
 * fragment that it spreads; without it, the server would reject the mutation. The same holds for
 * the other mutations that spread `BasicResponse`.
 */
export const SHARE_DOCUMENT = gql`
  mutation shareDocument($input: ShareDocumentInput!) {
    shareDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

export const UPDATE_DOCUMENT_PERMISSION = gql`
  mutation updateDocumentPermission($input: UpdateDocumentPermissionInput!) {
    updateDocumentPermission(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

export const REMOVE_DOCUMENT_PERMISSION = gql`
  mutation removeDocumentPermission($input: RemoveDocumentPermissionInput!) {
    removeDocumentPermission(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

/**
 * Shares its input type with `BULK_UPDATE_DOCUMENT_MEMBER_LIST`; only the mutation field tells the
 * server which list to change.
 */
export const BULK_UPDATE_DOCUMENT_INVITED_LIST = gql`
  mutation bulkUpdateDocumentInvitedList($input: BulkUpdateDocumentPermissionInput!) {
    bulkUpdateDocumentInvitedList(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

export const BULK_UPDATE_DOCUMENT_MEMBER_LIST = gql`
  mutation bulkUpdateDocumentMemberList($input: BulkUpdateDocumentPermissionInput!) {
    bulkUpdateDocumentMemberList(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

/**
 * Returns the setting itself instead of a `BasicResponse`, so the caller gets the values that the
 * server reports after the change.
 */
export const UPDATE_SHARE_SETTING_DOCUMENT = gql`
  mutation updateShareSetting($input: UpdateShareSettingInput!) {
    updateShareSetting(input: $input) { permission linkType }
  }
`;

export const REQUEST_ACCESS_DOCUMENT = gql`
  mutation requestAccessDocument($input: RequestAccessDocumentInput!) {
    requestAccessDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

/**
 * Accepting and rejecting use the same input type, so the decision lies only in which mutation is
 * sent.
 */
export const ACCEPT_REQUEST_ACCESS_DOCUMENT = gql`
  mutation acceptRequestAccessDocument($input: UpdateRequestAccessInput!) {
    acceptRequestAccessDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

export const REJECT_REQUEST_ACCESS_DOCUMENT = gql`
  mutation rejectRequestAccessDocument($input: UpdateRequestAccessInput!) {
    rejectRequestAccessDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;
