import axios from 'axios';
import { ConnectionFailure, FETCH_TIMEOUT } from '@/platform/basics/fetchWithTimeout';
import { fileStore } from '@/platform/files/fileStore';
import type { FetchedFile, FormFile, TransferOptions } from '@/platform/files/fileStore.types';
import { PublicKey, SecureKey } from '@/platform/settings/configuration';
import { signInWithCode } from '@/platform/signIn/codeSignIn';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/errors/extractError';
import { isExpiredToken } from '@/services/requestHelpers';
import { renewCloudToken, setCloudRenewal } from '@/services/rest/cloudTokens';
import { apiEndpoint } from '@/services/rest/endpoints';
import { apiDropbox } from '@/services/rest/restClient';
import { dispatch, getState } from '@/services/storeAccess';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { setDropboxAuthorize } from '@/state/authentication/authenticationSlice';
import type { ExtractedError } from '@/state/records';
import { cacheName } from './cacheName';
import { CONFLICT, checkVersion } from './fileVersions';

export interface DropboxEntry {
  /** Missing in files that others have shared with the user. */
  '.tag'?: 'file' | 'folder';
  id: string;
  name: string;
  /** Shared files have no size, and some have no path. */
  size?: number;
  path_lower?: string;
  shared_folder_id?: string;
}

export interface DropboxPage {
  entries?: DropboxEntry[];
  cursor?: string;
  has_more?: boolean;
}

const { dropbox } = apiEndpoint;

/** In seconds. The lifetime in Dropbox's response is ignored. */
const TOKEN_EXPIRES_IN = 14_400;
const getDropboxTokenExpiration = () => Date.now() + TOKEN_EXPIRES_IN * 1000;

const dropboxAuthConfig = {
  clientId: SecureKey('DROPBOX_APP_KEY'),
  clientSecret: SecureKey('DROPBOX_APP_CLIENT_SECRET'),
  redirectUrl: PublicKey().DROPBOX_REDIRECT_URI,
  scopes: [],
  authorizationEndpoint: dropbox.authorizationEndpoint,
  tokenEndpoint: dropbox.tokenEndpoint,
};

const disconnected = { dropboxToken: '', dropboxEmail: '', dropboxRefreshToken: '', dropboxTokenExpiration: 0 };

/** Escapes other characters, because HTTP headers can only contain ASCII. */
const asHeader = (argument: object) =>
  JSON.stringify(argument).replace(/[\u007f-\uffff]/g, (character) => {
    return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
  });

/**
 * Doesn't use the shared client, which would send our session headers to Dropbox. Has no body, because Dropbox rejects
 * the content type of `null`.
 */
const getCurrentAccountDropboxApi = (dropboxToken: string) =>
  axios.post<{ email: string }>(dropbox.getCurrentAccount, undefined, {
    headers: { Authorization: `Bearer ${dropboxToken}` },
  });

const contentHeaders = async (argument: object) => ({
  Authorization: `Bearer ${await DropboxService.getToken()}`,
  'Dropbox-API-Arg': asHeader(argument),
});

async function fetchContent(
  url: string,
  argument: object,
  fileName: string,
  options?: TransferOptions,
): Promise<FetchedFile> {
  const filePath = `${fileStore.cacheDirectory}dropbox/${fileName}`;
  const headers = await contentHeaders(argument);
  return fileStore.fetchFile(url, () => filePath, { ...options, method: 'POST', headers });
}

/** Dropbox would accept an empty file and overwrite the user's document with it. */
async function sendContent({ uri }: FormFile, argument: object) {
  if (!(await fileStore.size(uri))) throw new Error('The file is empty');
  const headers = { ...(await contentHeaders(argument)), 'Content-Type': 'application/octet-stream' };
  return fileStore.putFile(dropbox.uploadFile, uri, headers, { method: 'POST' }).catch(() => {
    throw new ConnectionFailure();
  });
}

/** Slashes in the name would create folders. */
const asDropboxName = (name: string) => name.replace(/[/\\]/g, '_');

interface DropboxFile {
  path_display?: string;
  rev: string;
  content_hash: string;
  size: number;
}

/** Resolves to the renamed file. If renaming fails, the file keeps its name and there is no error. */
async function renameFileDropbox(from: string, name: string, file: DropboxFile): Promise<DropboxFile> {
  const { path_display: path = '' } = file;
  const folder = path.slice(0, path.lastIndexOf('/') + 1) || '/';
  const to = `${folder}${asDropboxName(getNameWithoutTypeFile(name))}.pdf`;
  if (to === path) return file;
  // Dropbox adds a number if the name is taken. A file that already has one waits until its name is free.
  const autorename = to !== path.replace(/ \(\d+\)\.pdf$/, '.pdf');
  try {
    const moving = { from_path: from, to_path: to, autorename };
    return (await apiDropbox.post<{ metadata: DropboxFile }>('/files/move_v2', moving)).data.metadata;
  } catch {
    return file;
  }
}

/** Dropbox returns status 409 for many errors. Only the summary tells them apart. */
function readDropboxError(status = 0, summary = '') {
  if (status !== 409) return String(status);
  if (summary.includes('not_found')) return '404';
  if (summary.includes('conflict')) return CONFLICT;
  return summary.includes('permission') ? '403' : '409';
}

function extractDropboxError(error: unknown): ExtractedError {
  const extracted = extractError(error);
  if (!axios.isAxiosError<{ error_summary?: string }>(error)) return extracted;
  const { status, data } = error.response ?? {};
  return { ...extracted, code: readDropboxError(status, data?.error_summary) };
}

/** The user's Dropbox account and files. `signIn` resolves to undefined if it fails or is cancelled. */
export const DropboxService = {
  /** Overwrites the document's file if it is still a known version. The file also gets the document's name. */
  async syncDocumentWithDropbox(
    file: FormFile,
    path: string,
    onSuccess: (writtenVersion: string) => void,
    onFailure: (error: ExtractedError) => void,
    knownVersions: string[],
  ) {
    let written: string;
    try {
      const held = await DropboxService.getFileInfo(path);
      checkVersion(held.content_hash, knownVersions);
      const { rev } = await renameFileDropbox(path, file.name, held);
      const { status, body } = await sendContent(file, { mode: { '.tag': 'update', update: rev }, path });
      if (status !== 200) {
        throw Object.assign(new Error('Dropbox refused the file'), { code: readDropboxError(status, body) });
      }
      written = (JSON.parse(body) as DropboxFile).content_hash;
    } catch (error) {
      onFailure(extractDropboxError(error));
      return;
    }
    onSuccess(written);
    ToastService.success({ msg: 'Your file has been synced to Dropbox' });
  },

  getFileInfo: async (path: string) => (await apiDropbox.post<DropboxFile>('/files/get_metadata', { path })).data,

  insertDocumentToDropbox: (file: FormFile) =>
    sendContent(file, { mode: 'add', path: `/${asDropboxName(file.name)}`, autorename: true }),

  async signIn() {
    try {
      const { accessToken, refreshToken } = await signInWithCode(dropboxAuthConfig);
      const { data } = await getCurrentAccountDropboxApi(accessToken);
      dispatch(
        setDropboxAuthorize({
          dropboxToken: accessToken,
          dropboxRefreshToken: refreshToken,
          dropboxTokenExpiration: getDropboxTokenExpiration(),
          dropboxEmail: data.email,
        }),
      );
      return { accessToken };
    } catch {
      return undefined;
    }
  },

  getListData: (path = '') =>
    apiDropbox.post<DropboxPage>('/files/list_folder', {
      include_deleted: false,
      include_has_explicit_shared_members: false,
      include_media_info: false,
      include_mounted_folders: true,
      include_non_downloadable_files: true,
      path,
      recursive: false,
    }),
  getMoreListData: (cursor: string) => apiDropbox.post<DropboxPage>('/files/list_folder/continue', { cursor }),

  getListDataShared: () => apiDropbox.post<DropboxPage>('/sharing/list_received_files', { actions: [], limit: 20 }),
  getMoreListDataShared: (cursor: string) =>
    apiDropbox.post<DropboxPage>('/sharing/list_received_files/continue', { cursor }),

  getThumbnail: ({ path, name, remoteId }: { path: string; name: string; remoteId: string }) =>
    fetchContent(
      dropbox.getThumbnailV2,
      { format: 'jpeg', mode: 'strict', resource: { '.tag': 'path', path }, size: 'w64h64' },
      `${cacheName(remoteId, getNameWithoutTypeFile(name))}.jpeg`,
    ),

  /** Resolves to the HTTP status for the connected account, or to undefined without a response. */
  async checkUser(): Promise<number | undefined> {
    try {
      return (await apiDropbox.post('/check/user', { query: 'foo' })).status;
    } catch (error) {
      return axios.isAxiosError(error) ? error.response?.status : undefined;
    }
  },

  /** Resolves with any HTTP status. Only rejects if there is no response. */
  downloadFileFromDropbox: (
    { _id, remoteId, name }: { _id?: string; remoteId: string; name: string },
    options?: TransferOptions,
  ) => fetchContent(dropbox.downloadFile, { path: remoteId }, cacheName(_id || remoteId, name), options),

  /** Disconnects the account if the renewal fails for any reason. */
  async refreshToken() {
    const { clientId, clientSecret, tokenEndpoint } = dropboxAuthConfig;
    try {
      const { data } = await axios.post<{ access_token: string }>(
        tokenEndpoint,
        new URLSearchParams({
          grant_type: 'refresh_token',
          refresh_token: getState().authentication.dropboxRefreshToken,
          client_id: clientId,
          client_secret: clientSecret,
        }).toString(),
        { headers: { 'content-type': 'application/x-www-form-urlencoded' }, timeout: FETCH_TIMEOUT },
      );
      const accessToken = data.access_token;
      dispatch(setDropboxAuthorize({ dropboxToken: accessToken, dropboxTokenExpiration: getDropboxTokenExpiration() }));
      return { accessToken };
    } catch {
      dispatch(setDropboxAuthorize(disconnected));
      return undefined;
    }
  },

  async getToken() {
    const { dropboxToken, dropboxTokenExpiration } = getState().authentication;
    return (isExpiredToken(dropboxTokenExpiration) && (await renewCloudToken('dropbox'))) || dropboxToken;
  },
};

setCloudRenewal('dropbox', async () => (await DropboxService.refreshToken())?.accessToken);
