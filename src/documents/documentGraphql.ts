/*
 * Holds the GraphQL operations for documents: queries for lists and details, mutations, and
 * subscriptions to live changes. Those that return whole documents share the `DocumentData`
 * fragment, so the records have the same fields wherever they come from. A fragment has to be both
 * spread in the selection and appended to the text, or the operation is invalid.
 */
import { gql } from '@apollo/client';
import { BasicResponse, DocumentData } from '@/services/graphql/fragments';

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
 * The alias returns the result as `getDocuments`, like the personal list, so that the same code
 * can read either response.
 */
export const DOCUMENT_LIST_ORG = gql`
  query getOrganizationDocuments($input: GetOrganizationDocumentsInput!) {
    getDocuments: getOrganizationDocuments(input: $input) {
      hasNextPage
      cursor
      documents {
        ...DocumentData
      }
      total
    }
  }
  ${DocumentData}
`;

/**
 * Uses the same alias as the organization's list, for the same reason.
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

export const GET_DOCUMENT = gql`
  query document($documentId: ID!) {
    document: document(documentId: $documentId) { ...DocumentData }
  }
  ${DocumentData}
`;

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
 * Takes several ids at once. Each result repeats its `remoteId`, which lets a caller match it to
 * its file.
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

/**
 * A refusal can arrive as a normal response, so `statusCode` has to be requested to tell it from
 * success, and `message` to explain it.
 */
export const RENAME_DOCUMENT = gql`
  mutation renameDocument($input: RenameDocumentInput!) {
    renameDocument(input: $input) { message statusCode }
  }
`;

/**
 * Toggles the star, so sending it twice undoes the change. Look up the current star before
 * repeating it.
 */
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

export const DELETE_MULTIPLE_DOCUMENT = gql`
  mutation deleteMultipleDocument($input: DeleteMultipleDocumentInput!) {
    deleteMultipleDocument(input: $input) { ...BasicResponse }
  }
  ${BasicResponse}
`;

/**
 * The input is nullable here, unlike in the other mutations.
 */
export const DELETE_SHARED_DOCUMENTS = gql`
  mutation deleteSharedDocuments($input: DeleteSharedDocumentsInput) {
    deleteSharedDocuments(input: $input) { message statusCode }
  }
`;

/**
 * Returns no status code, just the id of the new form. Repeating it can create a second form.
 */
export const CREATE_PDF_FORM = gql`
  mutation createPDFForm($input: CreatePDFFormInput!) {
    createPDFForm(input: $input) { documentId }
  }
`;

/**
 * Also selects the team and the organization, which the subscription for a single document below
 * does not.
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
 * Takes the client's id directly and not in an input object. It returns ids and folders instead of
 * whole documents.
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
