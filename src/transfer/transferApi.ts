/*
 * Sends the requests that copy or move documents to a workspace or a folder. Each of the four
 * mutations has a plain variant and one that uploads a file, and the two take the same request
 * apart from `file`, so a caller can choose between them by whether it has a file. Nothing is
 * caught here: errors and refusals are left to the caller.
 */
import type { FormFile } from '@/platform/files/fileStore.types';
import { mutate } from '@/services/requests/calls';
import { clientUpload } from '@/services/requests/clientUpload';
import type { BasicResponse } from '@/state/records';
import * as operations from './transferGraphql';

/** For documents stored by the server. Those in a cloud drive need `duplicateDocumentApi`, which uploads the file. */
export const duplicateDocumentTavixApi = ({ params }: { params: object }) =>
  mutate<{ duplicateDocument: { _id: string } }>(operations.DUPLICATE_DOCUMENT, { input: params });

/**
 * `file` stays beside `input`, because the mutation declares it as a variable of its own.
 */
export const duplicateDocumentApi = ({ params, file }: { params: object; file: FormFile }) =>
  clientUpload<{ duplicateDocument: { _id: string } }>({
    mutation: operations.DUPLICATE_DOCUMENT,
    variables: { input: params, file },
  });

/**
 * The answer has a status code, so a response that arrives does not yet mean that the move
 * succeeded.
 */
export const moveDocumentToFolderWithFileApi = ({ input, file }: { input: object; file: FormFile }) =>
  clientUpload<{ moveDocumentsToFolder: BasicResponse }>({
    mutation: operations.MOVE_DOCUMENTS_TO_FOLDER,
    variables: { input, file },
  });

export const moveDocumentsWithFileApi = ({ input, file }: { input: object; file: FormFile }) =>
  clientUpload<{ moveDocuments: BasicResponse }>({ mutation: operations.MOVE_DOCUMENTS, variables: { input, file } });

/**
 * Takes the input wrapped in an object, so that a file can be added next to it for the uploading
 * variant.
 */
export const moveDocumentsToFolderApi = ({ input }: { input: object }) =>
  mutate<{ moveDocumentsToFolder: BasicResponse }>(operations.MOVE_DOCUMENTS_TO_FOLDER, { input });

export const moveDocumentsApi = ({ input }: { input: object }) =>
  mutate<{ moveDocuments: BasicResponse }>(operations.MOVE_DOCUMENTS, { input });

/** For documents in a cloud drive: uploads the file, too. */
export const duplicateDocsInFolderApi = ({ params, file }: { params: object; file: FormFile }) =>
  clientUpload<{ duplicateDocumentToFolder: { _id: string } }>({
    mutation: operations.DUPLICATE_DOCUMENT_TO_FOLDER,
    variables: { input: params, file },
  });

/**
 * Uses the same mutation as the upload and simply omits `file`, which the mutation allows to be
 * null.
 */
export const duplicateDocsInFolderApiTavix = ({ params }: { params: object }) =>
  mutate<{ duplicateDocumentToFolder: { _id: string } }>(operations.DUPLICATE_DOCUMENT_TO_FOLDER, { input: params });
