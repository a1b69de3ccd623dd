/*
 * Holds the mutations that upload files to an organization, a team or the personal documents, and
 * the query for signed storage URLs. The mutations share one fragment, so their answers have the
 * same document fields, under a root field named after the mutation.
 */
import { gql } from '@apollo/client';
import { DocumentData } from '@/services/graphql/fragments';

export const UPLOAD_DOCUMENTS_TO_ORGANIZATION = gql`
  mutation uploadDocumentToOrganization($orgId: ID!, $files: [Upload]!, $isNotify: Boolean, $folderId: ID) {
    uploadDocumentToOrganization(orgId: $orgId, files: $files, isNotify: $isNotify, folderId: $folderId) {
      ...DocumentData
    }
  }
  ${DocumentData}
`;

export const UPLOAD_DOCUMENTS_TO_ORG_TEAM = gql`
  mutation uploadDocumentToOrgTeam($teamId: ID!, $files: [Upload]!, $folderId: ID) {
    uploadDocumentToOrgTeam(teamId: $teamId, files: $files, folderId: $folderId) {
      ...DocumentData
    }
  }
  ${DocumentData}
`;

/**
 * Takes no folderId variable, unlike the other two mutations. Whatever isn't a file has to go into
 * the input.
 */
export const UPLOAD_DOCUMENT_TO_PERSONAL = gql`
  mutation uploadDocumentToPersonal($input: UploadPersonalDocumentInput!, $files: [Upload]!) {
    uploadDocumentToPersonal(input: $input, files: $files) {
      ...DocumentData
    }
  }
  ${DocumentData}
`;

export const GET_PRESIGNED_URL_UPLOAD_DOC = gql`
  query getPresignedUrlForUploadDoc($input: GetPresignedUrlForUploadDocInput!) {
    getPresignedUrlForUploadDoc(input: $input) {
      document { url fields { key } }
      thumbnail { url fields { key } }
      encodedUploadData
    }
  }
`;
