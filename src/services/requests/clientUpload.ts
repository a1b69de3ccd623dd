import type { AxiosProgressEvent, CancelToken } from 'axios';
import { type DocumentNode, print } from 'graphql';
import { fileStore } from '@/platform/files/fileStore';
import type { FormFile } from '@/platform/files/fileStore.types';
import { api } from '@/services/rest/restClient';
import { assertCurrentUser, currentUserId } from './currentUser';

interface TypedFile {
  type: string;
  file: FormFile;
}

interface UploadRequest {
  mutation: DocumentNode;
  variables: Record<string, unknown> & { file?: FormFile; files?: TypedFile[] };
  cancelToken?: CancelToken;
  onUploadProgress?: (progress: AxiosProgressEvent) => void;
  /** The request is prepared at once, but only sent after this promise resolves. */
  turn?: Promise<void>;
  /** The user who started the upload. By default, the current user. */
  ownerId?: string;
}

export interface GraphqlResponse<Data> {
  data?: Data | null;
  errors?: { message?: string; extensions?: { code?: string; statusCode?: number } }[];
}

/** For a GraphQL multipart request: the files, their paths in the variables, and the variables without them. */
function describeParts({ file, files = [], ...others }: UploadRequest['variables']) {
  if (file) return { parts: [file], paths: ['variables.file'], variables: { ...others, file: null } };
  return {
    parts: files.map((entry) => entry.file),
    paths: files.map((_, index) => `variables.files.${index}.file`),
    variables: { ...others, files: files.map(({ type }) => ({ type, file: null })) },
  };
}

/** Returns the mutation's data. Throws its errors, which arrive with a success status. */
export function readUploadResponse<Data>({ data: { data, errors } }: { data: GraphqlResponse<Data> }) {
  if (errors?.length) throw Object.assign(new Error(errors[0].message), { errors });
  return data;
}

/** Some services also send an error status. The mutation's errors are then in the error response. */
function throwWithErrors(error: { response?: { data?: GraphqlResponse<unknown> } }): never {
  throw Object.assign(error, { errors: error.response?.data?.errors });
}

/** Sends a mutation with files. Use `readUploadResponse` to get its data or errors from the response. */
export async function clientUpload<Data>({
  mutation,
  variables,
  cancelToken,
  onUploadProgress,
  turn,
  ownerId = currentUserId(),
}: UploadRequest) {
  const described = describeParts(variables);
  const form = new FormData();
  form.append('operations', JSON.stringify({ query: print(mutation), variables: described.variables }));
  form.append('map', JSON.stringify(Object.fromEntries(described.paths.map((path, index) => [index, [path]]))));
  for (const [index, file] of described.parts.entries()) {
    form.append(String(index), await fileStore.toFormPart(file), file.name);
  }
  await turn;
  assertCurrentUser(ownerId);
  const settings = { headers: { 'Content-Type': 'multipart/form-data' }, cancelToken, onUploadProgress };
  return api.post<GraphqlResponse<Data>>('/graphql', form, settings).catch(throwWithErrors);
}
