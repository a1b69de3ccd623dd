import type { OperationVariables } from '@apollo/client';
import type { DocumentNode } from 'graphql';
import { DOCUMENT_LIST_ORG } from '@/organizations/organizationOperations';
import type { FormFile } from '@/platform/fileStore.types';
import { client } from '@/services/graphqlClient';
import { clientUpload } from '@/services/requests/clientUpload';
import type { DocumentListRequest, StoredCloudFile } from '@/state/document/documentSlice';
import type { BasicResponse, DocumentData, DocumentMember, FoundUser, Sharee, ShareSetting } from '@/state/records';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import * as operations from './documentOperations';

export interface DocumentPageAnswer {
  getDocuments: { documents: DocumentData[]; cursor?: string | null; hasNextPage?: boolean | null; total?: number };
}

interface Requesters {
  requesters?: Sharee[] | null;
}

interface ShareesAnswer {
  internalShareList?: { sharees?: Sharee[] | null } | null;
  requestAccessList?: Requesters | null;
}

interface OrgShareesAnswer extends ShareesAnswer {
  internalMemberPayload?: { members?: DocumentMember[] | null } | null;
}

export interface MentionCandidate {
  _id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string | null;
}

export interface ImageUploadAddress {
  remoteId: string;
  putSignedUrl: string;
  getSignedUrl: string;
  /** Of signatures only. */
  encodeSignatureData?: string;
}

interface StorageAddress {
  url: string;
  fields: { key: string };
}

export interface DocumentUploadAddresses {
  document?: StorageAddress | null;
  thumbnail?: StorageAddress | null;
  encodedUploadData: string;
}

const query = <Data>(document: DocumentNode, variables: OperationVariables) =>
  client.query<Data>({ query: document, variables });

const mutate = <Data>(document: DocumentNode, variables: OperationVariables) =>
  client.mutate<Data>({ mutation: document, variables });

const answerOf = async <Data>(call: Promise<{ data?: Data | null }>) => (await call).data as Data;

/** Also the list of a Zurava, when the request names one. */
export const getDocumentsApi = (input: DocumentListRequest) =>
  answerOf(query<DocumentPageAnswer>(input.orgId ? DOCUMENT_LIST_ORG : operations.DOCUMENT_LIST, { input }));

export const getDocumentsTeamApi = (input: DocumentListRequest) =>
  answerOf(query<DocumentPageAnswer>(operations.GET_ORGANIZATION_TEAM_DOCUMENTS, { input }));

export const mutationShareDocument = (input: {
  documentId: string;
  emails: string[];
  message?: string;
  role: string;
}) => mutate<{ shareDocument: BasicResponse }>(operations.SHARE_DOCUMENT, { input });

export const queryFindUser = (input: {
  excludeUserIds: string[];
  searchKey: string;
  targetId?: string;
  targetType: string;
}) =>
  answerOf(
    query<{ findUser?: (Omit<FoundUser, '_id'> & { _id?: string | null })[] | null }>(operations.FIND_USER, { input }),
  );

export const queryGetShareesDocument = (documentId: string) =>
  answerOf(
    query<ShareesAnswer>(operations.GET_USER_SHARE_RECENT, {
      documentId,
      requestAccessInput: { documentId, cursor: '', limit: 10 },
    }),
  );

export const queryGetShareesOrgDocument = (documentId: string) =>
  answerOf(
    query<OrgShareesAnswer>(operations.GET_USERS_SHARE_ORG, {
      documentId,
      internalMemberInput: { documentId, cursor: '', minQuantity: 20 },
      requestAccessInput: { documentId, cursor: '', limit: 20 },
    }),
  );

export const queryGetDocumentDetail = (documentId: string) =>
  query<{ document: DocumentData }>(operations.GET_DOCUMENT, { documentId });

/** The dates are milliseconds since the epoch, as text. */
export interface PDFInfo {
  organizationName?: string | null;
  teamName?: string | null;
  fileName?: string | null;
  fileType?: string | null;
  fileSize?: number | null;
  creator?: string | null;
  creationDate?: string | null;
  modificationDate?: string | null;
  storage?: string | null;
}

export const getPDFInfoApi = async (documentId: string) =>
  (await answerOf(query<{ getPDFInfo: PDFInfo }>(operations.GET_DOCUMENT_INFO, { documentId }))).getPDFInfo;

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

export const acceptRequestAccessDocumentApi = (documentId: string, requesterIds: string[]) =>
  answerOf(
    mutate<{ acceptRequestAccessDocument: BasicResponse }>(operations.ACCEPT_REQUEST_ACCESS_DOCUMENT, {
      input: { documentId, requesterIds },
    }),
  );

export const rejectRequestAccessDocumentApi = (documentId: string, requesterIds: string[]) =>
  answerOf(
    mutate<{ rejectRequestAccessDocument: BasicResponse }>(operations.REJECT_REQUEST_ACCESS_DOCUMENT, {
      input: { documentId, requesterIds },
    }),
  );

export const queryRequestAccessListData = (documentId: string) =>
  query<{ getRequestAccessDocsList?: Requesters | null }>(operations.GET_REQUEST_ACCESS_LIST, {
    input: { documentId, cursor: '', limit: 10 },
  });

export const deleteDocumentsApi = ({
  listDocIds,
  clientId,
  isNotify,
}: {
  listDocIds: string[];
  clientId?: string;
  isNotify?: boolean;
}) =>
  mutate<{ deleteMultipleDocument: BasicResponse }>(operations.DELETE_MULTIPLE_DOCUMENT, {
    input: { documentIds: listDocIds, clientId, isNotify },
  });

export const deleteDocumentApi = ({
  documentId,
  clientId,
  isNotify,
}: {
  documentId: string;
  clientId?: string;
  isNotify?: boolean;
}) =>
  mutate<{ deleteDocument: BasicResponse }>(operations.DELETE_DOCUMENT, { input: { documentId, clientId, isNotify } });

export const deleteSharedDocumentsApi = ({ documentIds }: { documentIds: string[] }) =>
  mutate<{ deleteSharedDocuments: BasicResponse }>(operations.DELETE_SHARED_DOCUMENTS, { input: { documentIds } });

export const updateDocumentStarApi = ({
  id,
  documentId,
  clientId,
}: {
  id: string;
  documentId: string;
  clientId: string;
}) => mutate<{ starDocument: BasicResponse }>(operations.STAR_DOCUMENT, { input: { _id: id, documentId, clientId } });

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

export const renameDocumentApi = (input: { documentId: string; newDocumentName: string }) =>
  mutate<{ renameDocument: BasicResponse }>(operations.RENAME_DOCUMENT, { input });

/** Copies what the service stores; files of a cloud drive travel with duplicateDocumentApi. */
export const duplicateDocumentTavixApi = ({ params }: { params: object }) =>
  mutate<{ duplicateDocument: { _id: string } }>(operations.DUPLICATE_DOCUMENT, { input: params });

export const duplicateDocumentApi = ({ params, file }: { params: object; file: FormFile }) =>
  clientUpload<{ duplicateDocument: { _id: string } }>({
    mutation: operations.DUPLICATE_DOCUMENT,
    variables: { input: params, file },
  });

export const getMentionListApi = ({ documentId, searchKey }: { documentId: string; searchKey?: string }) =>
  query<{ getMentionList: { mentionList: MentionCandidate[] } }>(operations.GET_MENTION_LIST, {
    input: { documentId, searchKey, excludeUserIds: [] },
  });

export const moveDocumentToFolderWithFileApi = ({ input, file }: { input: object; file: FormFile }) =>
  clientUpload<{ moveDocumentsToFolder: BasicResponse }>({
    mutation: operations.MOVE_DOCUMENTS_TO_FOLDER,
    variables: { input, file },
  });

export const moveDocumentsWithFileApi = ({ input, file }: { input: object; file: FormFile }) =>
  clientUpload<{ moveDocuments: BasicResponse }>({ mutation: operations.MOVE_DOCUMENTS, variables: { input, file } });

export const moveDocumentsToFolderApi = ({ input }: { input: object }) =>
  mutate<{ moveDocumentsToFolder: BasicResponse }>(operations.MOVE_DOCUMENTS_TO_FOLDER, { input });

export const moveDocumentsApi = ({ input }: { input: object }) =>
  mutate<{ moveDocuments: BasicResponse }>(operations.MOVE_DOCUMENTS, { input });

interface BulkInput {
  input: { documentId: string; role: string };
}

export const bulkUpdateDocumentInvitedListApi = ({ input }: BulkInput) =>
  mutate<{ bulkUpdateDocumentInvitedList: BasicResponse }>(operations.BULK_UPDATE_DOCUMENT_INVITED_LIST, { input });

export const bulkUpdateDocumentMemberListApi = ({ input }: BulkInput) =>
  mutate<{ bulkUpdateDocumentMemberList: BasicResponse }>(operations.BULK_UPDATE_DOCUMENT_MEMBER_LIST, { input });

export const checkThirdPartyStorageApi = ({ remoteIds }: { remoteIds: string[] }) =>
  query<{ checkThirdPartyStorage: StoredCloudFile[] }>(operations.CHECK_THIRD_PARTY_STORAGE, { remoteIds });

export const getNewAnnotationsByDocumentIdApi = (documentId: string) =>
  query<{ getAnnotations: AnnotationItem[] }>(operations.GET_ANNOTATIONS, { documentId });

export const updateBookmarksApi = ({
  bookmarks,
  documentId,
}: {
  bookmarks: { page: number; message: string }[];
  documentId: string;
}) => mutate<{ updateBookmarks: BasicResponse }>(operations.UPDATE_BOOKMARKS, { input: { bookmarks, documentId } });

export const getPresignedUrlForDocumentImage = async (input: { documentId: string; mimeType: string }) =>
  (
    await answerOf(
      query<{ getPresignedUrlForDocumentImage: ImageUploadAddress }>(operations.GET_PRESIGNED_URL_FOR_IMAGE, { input }),
    )
  ).getPresignedUrlForDocumentImage;

export const getPresignedUrlForSignature = async (fileType: string) =>
  (
    await answerOf(
      query<{ getCreatedSignaturePresignedUrl: ImageUploadAddress }>(operations.GET_SIGNED_URL_FOR_SIGNATURE, {
        fileType,
      }),
    )
  ).getCreatedSignaturePresignedUrl;

export const getPresignedUrlForUploadDoc = async (input: {
  documentMimeType: string;
  thumbnailMimeType: string;
  documentKey: string;
  thumbnailKey: string;
}) =>
  (
    await answerOf(
      query<{ getPresignedUrlForUploadDoc?: DocumentUploadAddresses | null }>(operations.GET_PRESIGNED_URL_UPLOAD_DOC, {
        input,
      }),
    )
  ).getPresignedUrlForUploadDoc;

export const confirmUpdatingAnnotationOfAnotherApi = (input: object) =>
  mutate<{ confirmUpdatingAnnotOfAnother: BasicResponse }>(operations.CONFIRM_UPDATING_ANNOT_OF_ANOTHER, { input });

export const createPDFFormApi = ({
  remoteId,
  formStaticPath,
  source,
}: {
  remoteId: string;
  formStaticPath: string;
  source: string;
}) =>
  answerOf(
    mutate<{ createPDFForm: { documentId: string } }>(operations.CREATE_PDF_FORM, {
      input: { _id: remoteId, formStaticPath, source },
    }),
  );
