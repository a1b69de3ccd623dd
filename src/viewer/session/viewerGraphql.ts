/*
 * Defines the GraphQL documents for annotations, image uploads and bookmarks of the viewer. The
 * functions in `viewerApi` send the queries and mutations, and their response types repeat the
 * fields selected here, so both must change together.
 */
import { gql } from '@apollo/client';
import { BasicResponseData } from '@/services/graphql/fragments';

/**
 * Both fields are needed: `getNewAnnotationsByDocumentIdApi` drops items in which either is empty.
 */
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

export const UPDATE_BOOKMARKS = gql`
  mutation updateBookmarks($input: UpdateBookmarksInput!) {
    updateBookmarks(input: $input) { message statusCode }
  }
`;

/**
 * The fragment's definition must be part of the document, since the selection spreads it by name.
 */
export const CONFIRM_UPDATING_ANNOT_OF_ANOTHER = gql`
  mutation confirmUpdatingAnnotOfAnother($input: ConfirmUpdatingAnnotInput) {
    confirmUpdatingAnnotOfAnother(input: $input) { ...BasicResponseData }
  }
  ${BasicResponseData}
`;

/**
 * Each entry nests its message under `bookmark`, whereas the mutation takes `page` and `message`
 * side by side.
 */
export const SUB_UPDATE_BOOKMARK = gql`
  subscription updateBookmark($input: UpdateDocumentBookmarkInput!) {
    updateBookmark(input: $input) {
      bookmarks { bookmark { message email } page }
    }
  }
`;
