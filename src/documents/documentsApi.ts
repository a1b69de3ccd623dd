/*
 * Wraps the document operations in typed functions that build the variables and name the expected
 * result. Page requests share fetchDocuments, which guarantees an array of documents. Functions
 * that use requireData return the data itself, while the others hand on what query or mutate gives
 * them, so callers must treat the two kinds differently. The result types are written by hand, and
 * their root keys have to match the names or aliases in the operations.
 */
import type { DocumentNode } from 'graphql';
import { mutate, query, queryAtPageRevision, requireData } from '@/services/requests/calls';
import { DocService } from '@/state/document/documentEnums';
import type { DocumentListRequest, StoredCloudFile } from '@/state/document/documentSlice';
import type { BasicResponse, DocumentData } from '@/state/records';
import * as operations from './documentGraphql';

interface DocumentPage {
  documents?: DocumentData[];
  cursor?: string;
  hasNextPage?: boolean;
  total?: number;
}

/** The server may send null instead of an empty list. */
export async function fetchDocuments(operation: DocumentNode, input: object) {
  const { getDocuments: page } = await requireData(query<{ getDocuments: DocumentPage }>(operation, { input }));
  // The documents key must come after the spread, or a null from the page would replace the empty
  // list.
  return { getDocuments: { ...page, documents: page.documents ?? [] } };
}

/**
 * The presence of orgId selects the operation; the input itself is sent unchanged in both cases.
 */
export const getDocumentsApi = (input: DocumentListRequest) =>
  fetchDocuments(input.orgId ? operations.DOCUMENT_LIST_ORG : operations.DOCUMENT_LIST, input);

export const getDocumentsTeamApi = (input: DocumentListRequest) =>
  fetchDocuments(operations.GET_ORGANIZATION_TEAM_DOCUMENTS, input);

/**
 * A missing document gives undefined data instead of an error, so callers have to check for it.
 * The page revision is stored in the document itself.
 */
export async function queryGetDocumentDetail(documentId: string) {
  const { data, pageRevision } = await queryAtPageRevision<{ document: DocumentData }>(operations.GET_DOCUMENT, {
    documentId,
  });
  if (!data?.document) return { data: undefined };
  const { document } = data;
  // Some servers only name other services than their own, or have their own name for it.
  const service = Object.values(DocService).find((known) => known === document.service) ?? DocService.LOCAL;
  // An unknown or missing service has become LOCAL by now, and it overrides the server's value
  // because it follows the spread.
  return { data: { document: { ...document, service, pageRevision } } };
}

/** The dates are milliseconds since the epoch, as text. */
export interface PDFInfo {
  organizationName?: string;
  teamName?: string;
  fileName?: string;
  fileType?: string;
  fileSize?: number;
  creator?: string;
  creationDate?: string;
  modificationDate?: string;
  storage?: string;
}

export const getPDFInfoApi = async (documentId: string) =>
  (await requireData(query<{ getPDFInfo: PDFInfo }>(operations.GET_DOCUMENT_INFO, { documentId }))).getPDFInfo;

/**
 * The list is renamed to documentIds, the name the input uses.
 */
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

/**
 * id and documentId are separate values: id is sent as _id, next to documentId.
 */
export const updateDocumentStarApi = ({
  id,
  documentId,
  clientId,
}: {
  id: string;
  documentId: string;
  clientId: string;
}) => mutate<{ starDocument: BasicResponse }>(operations.STAR_DOCUMENT, { input: { _id: id, documentId, clientId } });

export const renameDocumentApi = (input: { documentId: string; newDocumentName: string }) =>
  mutate<{ renameDocument: BasicResponse }>(operations.RENAME_DOCUMENT, { input });

export const checkThirdPartyStorageApi = ({ remoteIds }: { remoteIds: string[] }) =>
  query<{ checkThirdPartyStorage: StoredCloudFile[] }>(operations.CHECK_THIRD_PARTY_STORAGE, { remoteIds });

/**
 * remoteId is sent as _id. The result still has the createPDFForm key around the documentId,
 * unlike getPDFInfoApi, which unwraps its root field.
 */
export const createPDFFormApi = ({
  remoteId,
  formStaticPath,
  source,
}: {
  remoteId: string;
  formStaticPath: string;
  source: string;
}) =>
  requireData(
    mutate<{ createPDFForm: { documentId: string } }>(operations.CREATE_PDF_FORM, {
      input: { _id: remoteId, formStaticPath, source },
    }),
  );
