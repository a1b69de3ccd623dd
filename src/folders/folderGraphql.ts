/*
 * Holds the GraphQL operations for folders: creating, editing, deleting, starring, listing and
 * live updates. Personal, organization and team folders have separate operations, so a caller has
 * to choose by owner. Where an operation spreads a fragment, the fragment's definition is appended
 * at the end of the template, as the document would be invalid without it.
 */
import { gql } from '@apollo/client';
import { DocumentData, FolderData } from '@/services/graphql/fragments';

export const CREATE_FOLDER = gql`
  mutation createFolder($input: CreateFolderInput!) {
    createFolder(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const CREATE_ORGANIZATION_FOLDER = gql`
  mutation createOrganizationFolder($input: CreateOrganizationFolderInput!) {
    createOrganizationFolder(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

/**
 * Takes the same input type as the organization mutation above, so the mutation chosen, not the
 * input's type, tells the two apart.
 */
export const CREATE_PERSONAL_FOLDER_IN_ORG = gql`
  mutation createPersonalFolderInOrg($input: CreateOrganizationFolderInput!) {
    createPersonalFolderInOrg(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const CREATE_ORG_TEAM_FOLDER = gql`
  mutation createOrganizationTeamFolder($input: CreateOrganizationTeamFolderInput!) {
    createOrganizationTeamFolder(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

/**
 * Returns a few fields instead of the whole fragment. Merge them into the known folder; replacing
 * it would lose the rest, such as its stars.
 */
export const EDIT_FOLDER_INFO = gql`
  mutation editFolderInfo($input: EditFolderInput!) {
    editFolderInfo(input: $input) { _id name path color createdAt }
  }
`;

/**
 * The result has no fields to select. isNotify is nullable and may be left out.
 */
export const DELETE_FOLDER = gql`
  mutation deleteFolder($folderId: ID!, $isNotify: Boolean) {
    deleteFolder(folderId: $folderId, isNotify: $isNotify)
  }
`;

/**
 * The answer carries no folder id, so the caller has to remember which folder it asked about.
 */
export const STAR_FOLDER = gql`
  mutation starFolder($folderId: ID!) {
    starFolder(folderId: $folderId) { listUserStar }
  }
`;

export const GET_PERSONAL_FOLDERS = gql`
  query getPersonalFolders($input: GetFolderListInput!) {
    getPersonalFolders(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const GET_ORGANIZATION_FOLDERS = gql`
  query getOrganizationFolders($input: GetOrganizationFoldersInput!) {
    getOrganizationFolders(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const GET_PERSONAL_FOLDERS_IN_ORG = gql`
  query getPersonalFoldersInOrg($input: GetOrganizationFoldersInput!) {
    getPersonalFoldersInOrg(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const GET_ORG_TEAM_FOLDERS = gql`
  query getOrganizationTeamFolders($input: GetOrganizationTeamFoldersInput!) {
    getOrganizationTeamFolders(input: $input) { ...FolderData }
  }
  ${FolderData}
`;

export const GET_FOLDER_DETAIL = gql`
  query getFolderDetail($folderId: ID!) {
    getFolderDetail(folderId: $folderId) { ...FolderData }
  }
  ${FolderData}
`;

/**
 * The alias puts the result under getDocuments, not under the name of the server's field. cursor
 * and hasNextPage serve to ask for the next page.
 */
export const GET_DOCUMENTS_IN_FOLDER = gql`
  query getDocumentsInFolder($input: GetDocumentsInFolderInput!) {
    getDocuments: getDocumentsInFolder(input: $input) {
      documents { ...DocumentData }
      cursor
      hasNextPage
      total
    }
  }
  ${DocumentData}
`;

/**
 * clientId comes beside the folder, not inside it.
 */
export const SUB_CREATE_FOLDER = gql`
  subscription createFolderSubscription($input: CreateFolderSubscriptionInput!) {
    createFolderSubscription(input: $input) {
      folder { ...FolderData }
      clientId
    }
  }
  ${FolderData}
`;

/**
 * One subscription covers several kinds of change; subscriptionEvent tells them apart.
 */
export const SUB_UPDATE_FOLDER = gql`
  subscription updateFolderSubscription($input: UpdateFolderSubscriptionInput!) {
    updateFolderSubscription(input: $input) {
      folder { ...FolderData }
      userId
      subscriptionEvent
    }
  }
  ${FolderData}
`;
