/*
 * Defines the mutations that copy or move documents. `$file` is nullable in each, so the same
 * mutation serves requests with and without an upload. Copies return the ID of the new document,
 * while moves return a message and a status code.
 */
import { gql } from '@apollo/client';

export const DUPLICATE_DOCUMENT = gql`
  mutation duplicateDocument($input: DuplicateDocumentInput!, $file: Upload) {
    duplicateDocument(input: $input, file: $file) { _id }
  }
`;

export const DUPLICATE_DOCUMENT_TO_FOLDER = gql`
  mutation duplicateDocumentToFolder($input: DuplicateDocumentToFolderInput!, $file: Upload) {
    duplicateDocumentToFolder(input: $input, file: $file) { _id }
  }
`;

export const MOVE_DOCUMENTS = gql`
  mutation moveDocuments($input: MoveDocumentsInput!, $file: Upload) {
    moveDocuments(input: $input, file: $file) { message statusCode }
  }
`;

export const MOVE_DOCUMENTS_TO_FOLDER = gql`
  mutation moveDocumentsToFolder($input: MoveDocumentsToFolderInput!, $file: Upload) {
    moveDocumentsToFolder(input: $input, file: $file) { message statusCode }
  }
`;
