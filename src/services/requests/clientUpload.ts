import type { AxiosProgressEvent, CancelToken } from 'axios';
import { type DocumentNode, print } from 'graphql';
import { fileStore } from '@/platform/fileStore';
import type { FormFile } from '@/platform/fileStore.types';
import { api } from '@/services/restClient';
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
  /** Everything is put together before it, and sent only then. */
  turn?: Promise<void>;
  /** Whoever asks, unless it was begun earlier. */
  ownerId?: string;
}

export interface GraphqlResponse<Data> {
  data?: Data | null;
  errors?: { message?: string; extensions?: { code?: string; statusCode?: number } }[];
}

/** Where the service finds each part, and the variables with its place left open. */
function describeParts({ file, files = [], ...others }: UploadRequest['variables']) {
  if (file) return { parts: [file], paths: ['variables.file'], variables: { ...others, file: null } };
  return {
    parts: files.map((entry) => entry.file),
    paths: files.map((_, index) => `variables.files.${index}.file`),
    variables: { ...others, files: files.map(({ type }) => ({ type, file: null })) },
  };
}

/** What the mutation answered; fails with its errors, which arrive like a success. */
export function readUploadResponse<Data>({ data: { data, errors } }: { data: GraphqlResponse<Data> }) {
  if (errors?.length) throw Object.assign(new Error(errors[0].message), { errors });
  return data;
}

/** Some services refuse the whole request as well: the mutation's errors then lie in the refusal. */
function throwWithErrors(error: { response?: { data?: GraphqlResponse<unknown> } }): never {
  throw Object.assign(error, { errors: error.response?.data?.errors });
}

/** A mutation together with files. Errors of the mutation itself come back in the answer's body. */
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
