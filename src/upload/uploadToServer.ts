/*
 * Sends one document and its optional thumbnail to the server. Uploads to a team or organization,
 * or to a member's own documents there, use a GraphQL mutation; the others use a multipart REST
 * request. In the REST case, the form is built first, then the code waits for `turn`, checks the
 * user and posts. The mutation path hands `turn` and the owner to `clientUpload`. Callers get the
 * same response shape from both.
 */
import type { AxiosProgressEvent, CancelTokenSource } from 'axios';
import axios from 'axios';
import type { DocumentNode } from 'graphql';
import { fileStore } from '@/platform/files/fileStore';
import { clientUpload } from '@/services/requests/clientUpload';
import { assertCurrentUser, currentUserId } from '@/services/requests/currentUser';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';
import type { DocumentData } from '@/state/records';
import {
  UPLOAD_DOCUMENT_TO_PERSONAL,
  UPLOAD_DOCUMENTS_TO_ORG_TEAM,
  UPLOAD_DOCUMENTS_TO_ORGANIZATION,
} from './uploadGraphql';
import type { LocalFileRecord, UploadStackItem } from './uploadStackItem';

/** Mutations omit larger thumbnails to keep the request small. The server then creates one itself. */
const MAX_THUMBNAIL_SIZE = 500000;

interface UploadOptions {
  file: UploadStackItem | (LocalFileRecord & { isNotify?: boolean; ownerId?: string });
  thumbnail?: LocalFileRecord;
  clientId?: string;
  orgId?: string;
  documentId?: string;
  folderId?: string;
  teamId?: string;
  isZurava?: boolean;
  isMyDocsInZurava?: boolean;
  isTeamUpload?: boolean;
  /** The request is prepared at once, but only sent after this promise resolves. */
  turn?: Promise<void>;
  onUploadProgress?(progress: AxiosProgressEvent): void;
  setCancelTokenSource?(source: CancelTokenSource): void;
}

export type UploadRootField = 'uploadDocumentToPersonal' | 'uploadDocumentToOrgTeam' | 'uploadDocumentToOrganization';

/** Form of the GraphQL responses. The personal workspace's REST response is converted to it. */
export interface UploadResponse {
  /**
   * GraphQL can report errors in the body of a successful HTTP response, so the status alone
   * doesn't prove that the upload worked.
   */
  status: number;
  data: {
    data?: Partial<Record<UploadRootField, Partial<DocumentData>>> | null;
    errors?: { message?: string; extensions?: { code?: string } }[];
  };
}

async function fitsInMutation(thumbnail?: LocalFileRecord) {
  if (!thumbnail?.uri) return false;
  // A thumbnail of exactly 500000 still fits. If the size can't be read, it counts as too large,
  // so the document is uploaded without it.
  return fileStore.size(thumbnail.uri).then(
    (size) => size <= MAX_THUMBNAIL_SIZE,
    () => false,
  );
}

/**
 * The first matching flag wins: with both `isTeamUpload` and `isZurava`, the team mutation is used
 * and `orgId` isn't sent. Without a flag, the result is undefined, which selects the REST request.
 */
function mutationFor({ isTeamUpload, isMyDocsInZurava, isZurava, ...options }: UploadOptions) {
  const { teamId, folderId, orgId, documentId, file } = options;
  const to = (mutation: DocumentNode, variables: object) => ({ mutation, variables });
  if (isTeamUpload) return to(UPLOAD_DOCUMENTS_TO_ORG_TEAM, { folderId, teamId });
  if (isMyDocsInZurava) return to(UPLOAD_DOCUMENT_TO_PERSONAL, { input: { orgId, folderId, documentId } });
  if (isZurava) return to(UPLOAD_DOCUMENTS_TO_ORGANIZATION, { orgId, isNotify: file.isNotify, folderId });
  return undefined;
}

export async function uploadToServer(options: UploadOptions): Promise<UploadResponse> {
  const { file, thumbnail, turn, onUploadProgress, setCancelTokenSource } = options;
  // Read before the first `await`, so that the later check uses the user who started the upload,
  // not the one who is current after the wait.
  const { ownerId = currentUserId() } = file;
  const cancellation = axios.CancelToken.source();
  // Handed out before anything is read, so that the caller can cancel during preparation, too.
  // Axios rejects a request whose token is already cancelled.
  setCancelTokenSource?.(cancellation);

  const shared = mutationFor(options);
  if (shared) {
    const files = [{ type: 'document', file }];
    if (thumbnail && (await fitsInMutation(thumbnail))) files.unshift({ type: 'thumbnail', file: thumbnail });
    return clientUpload({
      mutation: shared.mutation,
      variables: { ...shared.variables, files },
      cancelToken: cancellation.token,
      onUploadProgress,
      turn,
      ownerId,
    });
  }

  const form = new FormData();
  form.append('clientId', options.clientId ?? '');
  form.append('files', await fileStore.toFormPart(file), file.name);
  if (options.folderId) form.append('folderId', options.folderId);
  if (thumbnail?.uri) form.append('thumbnails', await fileStore.toFormPart(thumbnail), thumbnail.name);
  if (options.documentId) form.append('documentId', options.documentId);
  // Rejects if the upload is cancelled while it waits, and then nothing is posted. Without a
  // `turn`, it continues directly.
  await turn;
  assertCurrentUser(ownerId);
  const response = await api.post<{ document: DocumentData }[]>(apiEndpoint.document.upload, form, {
    headers: { 'Content-Type': 'multipart/form-data' },
    cancelToken: cancellation.token,
    onUploadProgress,
  });
  // Only the first returned document is used. An empty list gives an empty object, not an error.
  return { status: response.status, data: { data: { uploadDocumentToPersonal: response.data?.[0]?.document ?? {} } } };
}
