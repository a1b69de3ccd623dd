/*
 * Connects the folder sagas with the GraphQL operations: each function turns a request of the
 * store into the variables of one operation and types the part of the answer that is read. The
 * functions hold no state and catch no errors, so a failure reaches the saga that called them.
 * Answer fields are optional, and callers have to cope with a missing folder or list.
 */
import { fetchDocuments } from '@/documents/documentsApi';
import { mutate, query } from '@/services/requests/calls';
import { FolderType } from '@/state/folder/folderEnums';
import type {
  createFolder,
  editFolderInfo,
  FolderDocumentsRequest,
  FolderListRequest,
} from '@/state/folder/folderSlice';
import type { FolderData } from '@/state/records';
import * as operations from './folderGraphql';

type NewFolder = Parameters<typeof createFolder>[0];

export const mutationCreateFolder = (input: NewFolder) =>
  mutate<{ createFolder?: FolderData }>(operations.CREATE_FOLDER, { input });

export const mutationCreateOrganizationFolder = (input: NewFolder) =>
  mutate<{ createOrganizationFolder?: FolderData }>(operations.CREATE_ORGANIZATION_FOLDER, { input });

export const createPersonalFolderInOrgApi = (input: NewFolder) =>
  mutate<{ createPersonalFolderInOrg?: FolderData }>(operations.CREATE_PERSONAL_FOLDER_IN_ORG, { input });

export const mutationCreateOrganizationTeamFolder = (input: NewFolder) =>
  mutate<{ createOrganizationTeamFolder?: FolderData }>(operations.CREATE_ORG_TEAM_FOLDER, { input });

/**
 * The answer has no type because the saga reads nothing from it.
 */
export const mutationEditFolderInfo = (input: Parameters<typeof editFolderInfo>[0]) =>
  mutate(operations.EDIT_FOLDER_INFO, { input });

/**
 * Takes the whole folder, as the action carries it, but sends just its id.
 */
export const mutationDeleteFolder = ({ folder, isNotify }: { folder: FolderData; isNotify?: boolean }) =>
  mutate(operations.DELETE_FOLDER, { folderId: folder._id, isNotify });

export const mutationStarFolder = (folderId: string) => mutate(operations.STAR_FOLDER, { folderId });

/**
 * Starred folders have no query of their own. The flag derived here narrows the ordinary one.
 */
const isStarredTab = ({ folderType }: FolderListRequest) => folderType === FolderType.StarredFolder;

/**
 * Unlike the organization queries, this one sends no `orgId`.
 */
export const queryGetPersonalFolders = (request: FolderListRequest) => {
  const { sortOptions, searchKey, parentId } = request;
  const input = { sortOptions, isStarredTab: isStarredTab(request), searchKey, parentId };
  return query<{ getPersonalFolders?: FolderData[] }>(operations.GET_PERSONAL_FOLDERS, { input });
};

/**
 * Shared by the two organization queries. It picks the fields one by one, so options for the
 * client, such as callbacks and `fetchBehavior`, stay out of the variables. A `teamId` in the
 * request is dropped too.
 */
const organizationInput = (request: FolderListRequest) => {
  const { orgId, searchKey, sortOptions, parentId } = request;
  return { input: { orgId, searchKey, isStarredTab: isStarredTab(request), sortOptions, parentId } };
};

export const queryGetOrganizationFolders = (request: FolderListRequest) =>
  query<{ getOrganizationFolders?: FolderData[] }>(operations.GET_ORGANIZATION_FOLDERS, organizationInput(request));

export const getPersonalFoldersInOrgApi = (request: FolderListRequest) =>
  query<{ getPersonalFoldersInOrg?: FolderData[] }>(operations.GET_PERSONAL_FOLDERS_IN_ORG, organizationInput(request));

/**
 * The team alone identifies the place, so neither the organization nor the starred flag is sent.
 */
export const queryGetTeamFolders = ({ teamId, searchKey, sortOptions, parentId }: FolderListRequest) =>
  query<{ getOrganizationTeamFolders?: FolderData[] }>(operations.GET_ORG_TEAM_FOLDERS, {
    input: { teamId, searchKey, sortOptions, parentId },
  });

export const queryGetFolderDetail = (folderId: string) =>
  query<{ getFolderDetail?: FolderData }>(operations.GET_FOLDER_DETAIL, { folderId });

/**
 * Callers read `getDocuments` directly from the result, without the `data` level of the other
 * queries.
 */
export const getDocumentsInFolderApi = (input: FolderDocumentsRequest) =>
  fetchDocuments(operations.GET_DOCUMENTS_IN_FOLDER, input);
