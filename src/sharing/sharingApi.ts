import { mutate, query, requireData } from '@/services/requests/calls';
import type { BasicResponse, DocumentMember, FoundUser, Sharee, ShareSetting } from '@/state/records';
import * as operations from './sharingGraphql';

interface Requesters {
  requesters?: Sharee[];
}

export interface ShareesResponse {
  internalShareList?: { sharees?: Sharee[] };
  requestAccessList?: Requesters;
  /** Only for documents that belong to a Zurava or team. */
  internalMemberPayload?: { members?: DocumentMember[]; hasNextPage?: boolean };
}

export const queryFindUser = (input: {
  excludeUserIds: string[];
  searchKey: string;
  targetId?: string;
  targetType: string;
}) => requireData(query<{ findUser?: (Omit<FoundUser, '_id'> & { _id?: string })[] }>(operations.FIND_USER, { input }));

export const queryGetShareesDocument = (documentId: string) =>
  requireData(
    query<ShareesResponse>(operations.GET_USER_SHARE_RECENT, {
      documentId,
      requestAccessInput: { documentId, cursor: '', limit: 10 },
    }),
  );

export const queryGetShareesOrgDocument = (documentId: string) =>
  requireData(
    query<ShareesResponse>(operations.GET_USERS_SHARE_ORG, {
      documentId,
      internalMemberInput: { documentId, cursor: '', minQuantity: 20 },
      requestAccessInput: { documentId, cursor: '', limit: 20 },
    }),
  );

export const queryRequestAccessListData = (documentId: string) =>
  query<{ getRequestAccessDocsList?: Requesters }>(operations.GET_REQUEST_ACCESS_LIST, {
    input: { documentId, cursor: '', limit: 10 },
  });

export const mutationShareDocument = (input: {
  documentId: string;
  emails: string[];
  message?: string;
  role: string;
}) => mutate<{ shareDocument: BasicResponse }>(operations.SHARE_DOCUMENT, { input });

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
