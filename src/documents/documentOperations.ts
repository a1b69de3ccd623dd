/*
 * Defines the GraphQL operations for documents, sharing, annotations, uploads and notifications.
 * These are parsed queries, and nothing is sent until a caller passes one to a client with its
 * variables. Where an operation spreads a shared fragment, the fragment's definition is
 * interpolated after the closing brace, because GraphQL rejects a spread whose definition is
 * absent from the same request. Root field names and aliases become the keys of the result, so
 * renaming one also means changing the code that reads it.
 */
import { gql } from '@apollo/client';
import { BasicResponse, BasicResponseData, DocumentData, NotificationData } from '@/services/fragments';

/**
 * The selection has the four fields of DocumentPage. The cursor and hasNextPage are what loadPage
 * stores with the list, so paging depends on both being requested.
 */
export const DOCUMENT_LIST = gql`
  query getDocuments($input: GetPersonalWorkspaceDocumentsInput!) {
    getDocuments(input: $input) {
      cursor
      hasNextPage
      documents { ...DocumentData }
      total
    }
  }
  ${DocumentData}
`;

/**
 * The alias puts a team page under the key getDocuments, the same as a personal page, which lets
 * fetchDocuments read either one. Without it the page would arrive as getOrganizationTeamDocuments
 * and the destructuring there would find nothing.
 */
export const GET_ORGANIZATION_TEAM_DOCUMENTS = gql`
  query getOrganizationTeamDocuments($input: GetOrganizationTeamDocumentsInput!) {
    getDocuments: getOrganizationTeamDocuments(input: $input) {
      hasNextPage
      cursor
      documents { ...DocumentData }
      total
    }
  }
  ${DocumentData}
`;

/**
 * Takes the ID as a variable of its own, not inside an input object as the list queries do.
 */
export const GET_DOCUMENT = gql`
  query document($documentId: ID!) {
    document: document(documentId: $documentId) { ...DocumentData }
  }
  ${DocumentData}
`;

/**
 * Matches the PDFInfo interface field by field. That type is written by hand, so a field removed
 * here would still compile and simply be undefined at run time.
 */
export const GET_DOCUMENT_INFO = gql`
  query getPDFInfo($documentId: ID!) {
    getPDFInfo(documentId: $documentId) {
      organizationName
      teamName
      fileName
      fileType
      fileSize
      creator
      creationDate
      modificationDate
      storage
    }
  }
`;

/**
 * The input is nullable, so GraphQL accepts this query even when the variable is left out.
 */
export const FIND_USER = gql`
  query FindUser($input: FindUserInput) {
    findUser(input: $input) { _id name email avatarRemoteId status }
  }
`;

/**
 * Fetches two lists in one round trip. Their aliases are the same as in GET_USERS_SHARE_ORG, so
 * both results can be read by the same keys, but only this query asks for the total and cursor of
 * the access requests.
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
 * Combines three root fields in one request. $documentId reaches only getShareInviteByEmailList,
 * while the members and the access requests each take their own input, so the caller has to fill
 * in all three variables. Only the member list comes with paging fields. Members are identified by
 * userId here, whereas sharees and requesters have _id.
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
    }
  }
`;

/**
 * Has no alias, so the requesters are found under getRequestAccessDocsList, not under
 * requestAccessList as in the combined queries.
 */
export const GET_REQUEST_ACCESS_LIST = gql`
  query getRequestAccessDocsList($input: DocumentRequestAccessInput!) {
    getRequestAccessDocsList(input: $input) {
      requesters { _id email name avatarRemoteId role type teamName }
    }
  }
`;

export const GET_MENTION_LIST = gql`
  query getMentionList($input: MentionListInput!) {
    getMentionList(input: $input) {
      mentionList { _id email name avatarRemoteId }
    }
  }
`;

/**
 * Neither the list nor its entries may be null, though an empty list is valid. The remoteId in
 * each result lets the caller match it to the file that was asked about.
 */
export const CHECK_THIRD_PARTY_STORAGE = gql`
  query checkThirdPartyStorage($remoteIds: [ID!]!) {
    checkThirdPartyStorage(remoteIds: $remoteIds) {
      organization { name url }
      folder { _id name }
      remoteId
    }
  }
`;

export const GET_ANNOTATIONS = gql`
  query getAnnotations($documentId: ID!) {
    getAnnotations(documentId: $documentId) { xfdf annotationId }
  }
`;

export const GET_PRESIGNED_URL_FOR_IMAGE = gql`
  query getPresignedUrlForDocumentImage($input: PresignedUrlForImageInput!) {
    getPresignedUrlForDocumentImage(input: $input) { remoteId putSignedUrl getSignedUrl }
  }
`;

export const GET_SIGNED_URL_FOR_SIGNATURE = gql`
  query getCreatedSignaturePresignedUrl($fileType: String!) {
    getCreatedSignaturePresignedUrl(fileType: $fileType) { remoteId putSignedUrl getSignedUrl encodeSignatureData }
  }
`;

/**
 * The document and its thumbnail each get their own upload URL and key, both from this one
 * request.
 */
export const GET_PRESIGNED_URL_UPLOAD_DOC = gql`
  query getPresignedUrlForUploadDoc($input: GetPresignedUrlForUploadDocInput!) {
    getPresignedUrlForUploadDoc(input: $input) {
      document { url fields { key } }
      thumbnail { url fields { key } }
      encodedUploadData
    }
  }
`;

export const RENAME_DOCUMENT = gql`
  mutation renameDocument($input: RenameDocumentInput!) {
    renameDocument(input: $input) { message statusCode }
  }
`;

export const STAR_DOCUMENT = gql`
  mutation starDocument($input: StarDocumentInput!) {
    starDocument(input: $input) { message statusCode }
  }
`;

export const DELETE_DOCUMENT = gql`
  mutation deleteDocument($input: DeleteDocumentInput!) {
    deleteDocument(input: $input) { message statusCode }
  }
`;

/**
 * Takes several documents in one request, whereas DELETE_DOCUMENT takes one.
 */
export const DELETE_MULTIPLE_DOCUMENT = gql`
  mutation deleteMultipleDocument($input: DeleteMultipleDocumentInput!) {
    deleteMultipleDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

/**
 * The input is nullable in this declaration, although deleteSharedDocumentsApi always passes one.
 */
export const DELETE_SHARED_DOCUMENTS = gql`
  mutation deleteSharedDocuments($input: DeleteSharedDocumentsInput) {
    deleteSharedDocuments(input: $input) { message statusCode }
  }
`;

/**
 * $file is nullable and may be omitted. Upload is not one of GraphQL's built-in scalars, so
 * sending a file needs a client link that supports it. Only the new _id comes back, not a full
 * record.
 */
export const DUPLICATE_DOCUMENT = gql`
  mutation duplicateDocument($input: DuplicateDocumentInput!, $file: Upload) {
    duplicateDocument(input: $input, file: $file) { _id }
  }
`;

export const MOVE_DOCUMENTS = gql`
  mutation moveDocuments($input: MoveDocumentsInput!, $file: Upload) {
    moveDocuments(input: $input, file: $file) { message statusCode }
  }
`;

/**
 * Differs from MOVE_DOCUMENTS in its input type and root field, so the two can't be exchanged by
 * changing the variables alone.
 */
export const MOVE_DOCUMENTS_TO_FOLDER = gql`
  mutation moveDocumentsToFolder($input: MoveDocumentsToFolderInput!, $file: Upload) {
    moveDocumentsToFolder(input: $input, file: $file) { message statusCode }
  }
`;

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
 * Returns the resulting permission and linkType instead of a message and status code, so callers
 * can't read it like the neighbouring mutations.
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

export const UPDATE_BOOKMARKS = gql`
  mutation updateBookmarks($input: UpdateBookmarksInput!) {
    updateBookmarks(input: $input) { message statusCode }
  }
`;

/**
 * Spreads BasicResponseData, a different fragment from the BasicResponse used by the other
 * mutations here. The name in the spread and the interpolated definition have to be changed
 * together.
 */
export const CONFIRM_UPDATING_ANNOT_OF_ANOTHER = gql`
  mutation confirmUpdatingAnnotOfAnother($input: ConfirmUpdatingAnnotInput) {
    confirmUpdatingAnnotOfAnother(input: $input) { ...BasicResponseData }
  }
  ${BasicResponseData}
`;

export const CREATE_PDF_FORM = gql`
  mutation createPDFForm($input: CreatePDFFormInput!) {
    createPDFForm(input: $input) { documentId }
  }
`;

/**
 * The created documents come back with nothing but their _id, so names, owners and other details
 * have to be fetched separately.
 */
export const CREATE_DOCUMENT = gql`
  mutation createDocuments($input: CreateDocumentsInput!) {
    createDocuments(input: $input) {
      message
      statusCode
      documents { _id }
    }
  }
`;

/**
 * Unlike CREATE_DOCUMENT, this returns the full DocumentData fields, and they sit directly under
 * the root field with no message or status code.
 */
export const UPLOAD_THIRD_PARTY_DOCUMENTS = gql`
  mutation uploadThirdPartyDocuments($input: UploadThirdPartyDocumentsInput!) {
    uploadThirdPartyDocuments(input: $input) { ...DocumentData }
  }
  ${DocumentData}
`;

/**
 * GraphQL allows a subscription only one root field, so another kind of event needs its own
 * operation. The teamId and organizationId come beside the document, which lets a listener tell
 * which list the event concerns.
 */
export const SUB_UPDATE_DOCUMENT_LIST = gql`
  subscription updateDocumentList($input: UpdateDocumentListInput!) {
    updateDocumentList(input: $input) {
      type
      statusCode
      teamId
      organizationId
      document { ...DocumentData }
    }
  }
  ${DocumentData}
`;

/**
 * Carries the same document fields as the list subscription, but no team or organization ID.
 */
export const SUB_UPDATE_DOCUMENT_INFO = gql`
  subscription updateDocumentInfo($input: UpdateDocumentInfoInput!) {
    updateDocumentInfo(input: $input) {
      type
      statusCode
      document { ...DocumentData }
    }
  }
  ${DocumentData}
`;

/**
 * Subscribes by a bare clientId instead of an input object. An event can name several documents,
 * each by its ID and folder only, so a listener has to find the records it already holds.
 */
export const SUB_DELETE_DOCUMENT = gql`
  subscription deleteOriginalDocument($clientId: ID!) {
    deleteOriginalDocument(clientId: $clientId) {
      statusCode
      type
      documentList { documentId documentFolder }
    }
  }
`;

/**
 * Bookmarks arrive as a list of entries, each pairing a page with its message and email.
 */
export const SUB_UPDATE_BOOKMARK = gql`
  subscription updateBookmark($input: UpdateDocumentBookmarkInput!) {
    updateBookmark(input: $input) {
      bookmarks { bookmark { message email } page }
    }
  }
`;

export const SUB_NEW_NOTIFICATION = gql`
  subscription newNotification($input: NewNotificationInput!) {
    newNotification(input: $input) { ...NotificationData }
  }
  ${NotificationData}
`;
