/*
 * Connects the user's Google account and works with the files in its Drive. Interactive sign-ins
 * end in `takeUpAccount`, which reads token and account from the Google library and puts them in
 * the store. The library holds one configuration at a time, so a sign-in that needs certain scopes
 * calls `configure` first. Requests that carry a token themselves get it from `freshToken`, which
 * renews an expired one; `withToken` also repeats a request after a 401. Both renew through
 * `renewCloudToken`, which reaches `getNewToken` by the registration at the end.
 */
import axios from 'axios';
import { fileStore } from '@/platform/files/fileStore';
import type { FetchedFile, FormFile, TransferOptions } from '@/platform/files/fileStore.types';
import { isAndroid, isIOS } from '@/platform/platformInfo';
import { cloudHosts, SecureKey } from '@/platform/settings/configuration';
import { googleSignIn } from '@/platform/signIn/googleSignIn';
import { REVOKED_TOKEN } from '@/platform/signIn/googleSignIn.types';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/errors/extractError';
import { GoogleDriveNativeService } from '@/services/nativeModules';
import { isExpiredToken } from '@/services/requestHelpers';
import { renewCloudToken, setCloudRenewal } from '@/services/rest/cloudTokens';
import { apiEndpoint } from '@/services/rest/endpoints';
import { apiGoogleDrive } from '@/services/rest/restClient';
import { dispatch, getState } from '@/services/storeAccess';
import { getArrayFilesOffice, getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { setGoogleAuthorize } from '@/state/authentication/authenticationSlice';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import type { ExtractedError } from '@/state/records';
import { cacheName } from './cacheName';
import { checkVersion } from './fileVersions';

/**
 * A token doesn't prove access to Drive, because the user can sign in and still refuse that scope.
 * Callers have to check `hasGoogleDriveScope`.
 */
export interface GoogleConnection {
  accessToken: string;
  email: string;
  hasGoogleDriveScope: boolean;
}

export interface GoogleFile {
  id: string;
  name: string;
  mimeType?: string;
  /** Number as text. Undefined for folders. */
  size?: string;
  thumbnailLink?: string;
}

interface GoogleFileInfo extends GoogleFile {
  md5Checksum: string;
  ownedByMe: boolean;
}

/**
 * `nextPageToken` is missing on the last page. Otherwise it is passed to `listDrive` to get the
 * next one.
 */
export interface GooglePage {
  files?: GoogleFile[];
  nextPageToken?: string;
}

const FOLDER_TYPE = 'application/vnd.google-apps.folder';
const { driveScopes, contactScopes } = apiEndpoint.google;
const [driveScope] = driveScopes;

const LISTED_FIELDS = 'mimeType,id,name,webContentLink,trashed,modifiedTime,size,thumbnailLink';
const wantedTypes = [
  "mimeType='application/pdf'",
  "mimeType contains 'image/'",
  `mimeType='${FOLDER_TYPE}'`,
  ...getArrayFilesOffice().map((type) => `mimeType= '${type}'`),
].join(' or ');

/**
 * The prefix must be empty or end with an operator: "trashed=false and" gives "trashed=false and
 * (mimeType=...)". Without the parentheses, the prefix would only apply to the first of the types
 * joined by "or".
 */
const listQuery = (prefix: string, onlyFolder: boolean, pageToken?: string) => ({
  fields: `nextPageToken,files(${LISTED_FIELDS})`,
  orderBy: 'folder',
  pageSize: 20,
  pageToken,
  q: `${prefix} (${onlyFolder ? `mimeType='${FOLDER_TYPE}'` : wantedTypes})`,
  spaces: 'drive',
});

/**
 * Drive only returns the fields that are asked for, so the checksum for the version check has to
 * be named here.
 */
const fileQuery = { fields: `${LISTED_FIELDS},md5Checksum,ownedByMe` };

const fileEndpoint = (id: string) => `/files/${encodeURIComponent(id)}`;

const defaultGoogleConfig = {
  webClientId: SecureKey(isIOS ? 'IOS_GOOGLE_CLIENT_ID' : 'ANDROID_GOOGLE_CLIENT_ID'),
  scopes: [...driveScopes],
  offlineAccess: true,
};

/** Stores the account of the Google library. Resolves to undefined if it has no account or no token. */
async function takeUpAccount(): Promise<GoogleConnection | undefined> {
  const { accessToken } = await googleSignIn.getTokens();
  const account = googleSignIn.getCurrentUser();
  // Nothing is dispatched in this case, so the store keeps its previous token and email.
  if (!accessToken || !account?.email) return undefined;
  dispatch(setGoogleAuthorize({ accessToken, email: account.email }));
  return { accessToken, email: account.email, hasGoogleDriveScope: account.scopes.includes(driveScope) };
}

/**
 * Standard Base64 text contains no hyphens, so the encoded file can't contain this boundary.
 */
const BOUNDARY = '-------314159265358979323846';

/**
 * Builds the metadata part and then the content part, in the order Drive expects. The whole file
 * is held in memory as Base64, which takes a third more space: 3 MB become 4 MB.
 */
async function multipartBody({ uri, name, type }: FormFile, parentId?: string) {
  const content = await fileStore.readBase64(uri);
  if (!content) throw new Error('The file is empty');
  // `JSON.stringify` leaves out an undefined `parents`. Drive then puts the file at the top level
  // of My Drive.
  const facts = { name, mimeType: type, parents: parentId ? [parentId] : undefined };
  return [
    '',
    `--${BOUNDARY}`,
    'Content-Type: application/json',
    '',
    JSON.stringify(facts),
    `--${BOUNDARY}`,
    `Content-Type: ${type || 'application/octet-stream'}`,
    'Content-Transfer-Encoding: base64',
    '',
    content,
    `--${BOUNDARY}--`,
  ].join('\r\n');
}

/** The user's Google account and Drive files. `signInGoogle` resolves to undefined if it fails or is cancelled. */
export const GoogleService = {
  defaultGoogleConfig,

  async signInGoogle(scopes: readonly string[] = driveScopes): Promise<GoogleConnection | undefined> {
    try {
      googleSignIn.configure({ ...defaultGoogleConfig, scopes: [...scopes] });
      await googleSignIn.signIn();
      // Without `await`, a rejection of `takeUpAccount` would bypass the `catch` and reach the
      // caller.
      return await takeUpAccount();
    } catch {
      return undefined;
    }
  },

  getCurrentAccountGoogle: googleSignIn.getCurrentUser,
  isSignedIn: googleSignIn.hasPreviousSignIn,
  isFolder: ({ mimeType }: Pick<GoogleFile, 'mimeType'>) => mimeType === FOLDER_TYPE,

  listDrive: (prefix: string, onlyFolder: boolean, pageToken?: string) =>
    apiGoogleDrive.get<GooglePage>('/files', { params: listQuery(prefix, onlyFolder, pageToken) }),

  getFileInfo: (id: string) => apiGoogleDrive.get<GoogleFileInfo>(fileEndpoint(id), { params: fileQuery }),

  /** Renews the connection, without a dialog if possible. Rejects if the library can't provide a token. */
  async checkTokenExpired(storedToken = ''): Promise<GoogleConnection | undefined> {
    if (!googleSignIn.hasPreviousSignIn()) return GoogleService.signInGoogle();
    googleSignIn.configure(defaultGoogleConfig);
    try {
      const { scopes } = await googleSignIn.signInSilently();
      if (!scopes.includes(driveScope) && isAndroid) return await GoogleService.signInGoogle();
    } catch (error) {
      // A failed silent sign-in doesn't end the renewal. The token request below decides whether
      // the connection still works.
      if (String((error as Error).message).includes(REVOKED_TOKEN)) await googleSignIn.revokeAccess();
    }
    // Android caches access tokens. Unless the stored one is cleared, `getTokens` could return it
    // again.
    if (isAndroid && storedToken) await googleSignIn.clearCachedAccessToken(storedToken);
    return (await takeUpAccount()) ?? GoogleService.signInGoogleDriveAgain();
  },

  // Signing out first makes the library forget the account, so the user can choose another one in
  // the dialog.
  async signInGoogleDriveAgain() {
    try {
      if (googleSignIn.hasPreviousSignIn()) {
        googleSignIn.configure(defaultGoogleConfig);
        await googleSignIn.signOut();
      }
      return await GoogleService.signInGoogle();
    } catch {
      return undefined;
    }
  },

  // On success, the token from this sign-in replaces the stored one. It is requested for the
  // contact scopes, so `hasGoogleDriveScope` can be false here.
  async signInGoogleWithContactPermission() {
    try {
      googleSignIn.configure({ ...defaultGoogleConfig, scopes: [...contactScopes] });
      googleSignIn.revokeAccess().catch(() => {});
      await googleSignIn.signOut();
      return await GoogleService.signInGoogle(contactScopes);
    } catch {
      return undefined;
    }
  },

  // Extends the permissions of the account that is already signed in, whereas `signInGoogle`
  // starts a complete sign-in.
  async addScopeGoogleDrive() {
    try {
      await googleSignIn.addScopes([...driveScopes]);
      const connection = await takeUpAccount();
      return connection && { accessToken: connection.accessToken };
    } catch {
      return undefined;
    }
  },

  /** Signs out of Google on this device. Never rejects. */
  async signOutGoogle(accessToken?: string) {
    // Each step catches its own error, so that a failure doesn't prevent the sign-out.
    if (accessToken) await googleSignIn.clearCachedAccessToken(accessToken).catch(() => {});
    googleSignIn.revokeAccess().catch(() => {});
    await googleSignIn.signOut().catch(() => {});
  },

  /** Renews the token without a dialog. Resolves to undefined if that fails. */
  async getNewToken() {
    try {
      if (!googleSignIn.hasPreviousSignIn()) return undefined;
      // After a restart of the app, the library can know of an earlier sign-in without having
      // loaded its account. The silent sign-in loads it.
      if (!googleSignIn.getCurrentUser()) await googleSignIn.signInSilently();
      const tokens = await googleSignIn.getTokens();
      const email = googleSignIn.getCurrentUser()?.email;
      if (tokens.accessToken && email) dispatch(setGoogleAuthorize({ accessToken: tokens.accessToken, email }));
      return tokens;
    } catch {
      return undefined;
    }
  },

  /** Resolves with any HTTP status. Only rejects if there is no response. */
  async downloadFileFromGoogleDrive(
    { remoteId, name }: { remoteId: string; name: string },
    accessToken: string,
    options?: TransferOptions,
  ): Promise<FetchedFile> {
    // A 401 arrives as a result here, not as an error, so the repetition in `withToken` couldn't
    // react to it. The token is only renewed by its expiry time.
    const token = await freshToken(accessToken);
    const target = `${fileStore.cacheDirectory}google-drive/${cacheName(remoteId, getNameWithoutTypeFile(name))}`;
    const url = `${cloudHosts.google}/drive/v3${fileEndpoint(remoteId)}?alt=media`;
    const headers = { Authorization: `Bearer ${token}` };
    // The extension depends on the type in the response, so the path is completed by a callback.
    // `headers` comes last to replace any headers in the options.
    return fileStore.fetchFile(url, (type) => `${target}.${convertMimeTypeToLowerCase(type)}`, { ...options, headers });
  },

  async insertDocumentToDrive(file: FormFile, parentId?: string) {
    const body = await multipartBody(file, parentId);
    // Uploads have their own path, so the address is absolute, which makes axios ignore its base
    // URL. The boundary in the header must equal the one in the body.
    return apiGoogleDrive.post<GoogleFile>(`${cloudHosts.google}/upload/drive/v3/files`, body, {
      params: { supportsAllDrives: true, uploadType: 'multipart' },
      headers: { 'Content-Type': `multipart/mixed; boundary="${BOUNDARY}"` },
    });
  },

  /** Shows the result in a toast. Rejects if the file can't be renamed. */
  async renameFileDrive(id: string, name: string) {
    try {
      const answer = await apiGoogleDrive.patch<GoogleFile>(
        fileEndpoint(id),
        { name },
        { params: { ...fileQuery, alt: 'json' } },
      );
      ToastService.success({ msg: 'Document name has been changed and synced to Google Drive' });
      return answer;
    } catch (error) {
      const forbidden = 'Document name is not synced to Google Drive. Your permission is insufficient.';
      // If only the response was lost, the file has been renamed.
      const uncertain = 'Document name may not be synced to Google Drive. Please check it there.';
      ToastService.warning({ msg: extractError(error).code === '403' ? forbidden : uncertain });
      // The toast has already informed the user, so no error is passed on. Callers that catch this
      // must not read properties of it.
      throw undefined;
    }
  },

  /** Overwrites the file in the drive if it is still one of the known versions. */
  async syncDocumentWithDrive(
    { file, fileId, googleAccessToken, knownVersions }: DriveWriting,
    onSuccess?: (writtenVersion: string) => void,
    onFailure?: (error: ExtractedError) => void,
  ) {
    let written: string;
    try {
      // Check and upload are repeated together after a 401, so the version is compared again
      // before the second attempt. A version error has the code '412' as text and is rethrown
      // without a renewal.
      written = await withToken(googleAccessToken, async (accessToken) => {
        const { data } = await GoogleService.getFileInfo(fileId);
        checkVersion(data.md5Checksum, knownVersions);
        return GoogleDriveNativeService.syncGoogleDriveFile({ file, fileId, accessToken });
      });
    } catch (error) {
      onFailure?.(extractError(error));
      return;
    }
    // Outside the `try`, so that an exception in `onSuccess` isn't reported as a failed upload.
    onSuccess?.(written);
  },
};

interface DriveWriting {
  file: FormFile;
  fileId: string;
  googleAccessToken: string;
  /**
   * MD5 hashes in hexadecimal, like `md5Checksum`. With an empty list, nothing is ever
   * overwritten.
   */
  knownVersions: string[];
}

/**
 * Google may reject a token before it expires. Then the request is repeated with a new one, if we get that without a
 * dialog.
 */
async function withToken<Value>(storedToken: string, ask: (accessToken: string) => Promise<Value>) {
  const token = await freshToken(storedToken);
  try {
    return await ask(token);
  } catch (error) {
    // Axios has the status in the response, while other errors are expected to carry it as a
    // numeric `code`. Without a response it is undefined, and the error is rethrown.
    const code = axios.isAxiosError(error) ? error.response?.status : (error as { code?: number }).code;
    if (code !== 401) throw error;
    await googleSignIn.clearCachedAccessToken(token).catch(() => {});
    const renewed = await renewCloudToken('google');
    // The same token would be rejected again, so the first error is passed on. An error of the
    // second attempt reaches the caller directly, which limits this to one repetition.
    if (!renewed || renewed === token) throw error;
    return ask(renewed);
  }
}

/** Returns the stored token, or a new one if it has expired. */
async function freshToken(accessToken: string) {
  const isExpired = isExpiredToken(getState().authentication.googleTokenExpiration);
  // If the renewal yields nothing, the expired token is used and the server decides.
  return (isExpired && (await renewCloudToken('google'))) || accessToken;
}

setCloudRenewal('google', async () => (await GoogleService.getNewToken())?.accessToken);
