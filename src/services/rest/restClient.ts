/*
 * Creates the axios clients for the app's own API and for the two cloud storage providers. Request
 * interceptors read the session from the store when a request is sent, so a client created at
 * startup still uses the current tokens. Responses pass a check that refuses web pages before
 * callers see them. The cloud clients also renew an expired token first.
 */
import axios, { type AxiosResponse } from 'axios';
import { FETCH_TIMEOUT, rejectWebPage } from '@/platform/basics/fetchWithTimeout';
import { replaceNulls } from '@/platform/basics/replaceNulls';
import { isBrowser } from '@/platform/platformInfo';
import { PublicKey } from '@/platform/settings/configuration';
import { isExpiredToken } from '../requestHelpers';
import { getState } from '../storeAccess';
import { type CloudProvider, renewCloudToken } from './cloudTokens';
import { watchUploads } from './uploadTimeout';

export const api = axios.create({ baseURL: PublicKey().API_BASE_URL, timeout: FETCH_TIMEOUT });

api.interceptors.request.use((request) => {
  const { accessToken, refreshToken, xmb } = getState().authentication;
  request.headers.set({
    Authorization: `Bearer ${accessToken}`,
    refreshToken: `Bearer ${refreshToken}`,
    'x-mb': xmb,
    'x-mobile': 'mobile',
  });
  // Browsers don't allow scripts to set the cookie header.
  if (!isBrowser) {
    request.headers.set('cookie', `accessToken=${accessToken};refreshToken=${refreshToken}`);
  }
  return request;
});

// Axios runs response interceptors in the order they were added. Added before the check below,
// this one stops its timer even if the response is then refused.
watchUploads(api);

/**
 * A web page can arrive with status 200, for example from a hotspot's sign-in page, so the status
 * alone doesn't show that the API has answered.
 */
function checkResponse(response: AxiosResponse) {
  rejectWebPage(response.data);
  return response;
}

// Only this client replaces nulls. The cloud clients hand on the provider's data as it came.
api.interceptors.response.use((response) => ({ ...checkResponse(response), data: replaceNulls(response.data) }));

interface CloudSession {
  token: string;
  expiration: number;
}

/** Requests are sent even if renewing the token fails, because the provider's error is more useful to the caller. */
function createCloudClient(provider: CloudProvider, baseURL: string, readSession: () => CloudSession) {
  const client = axios.create({ baseURL, timeout: FETCH_TIMEOUT });
  client.interceptors.request.use(async (request) => {
    // `renewCloudToken` resolves to undefined when a renewal fails, and the stored token is then
    // used. The session is read again after the wait, so a token stored meanwhile is picked up.
    const renewed = isExpiredToken(readSession().expiration) ? await renewCloudToken(provider) : undefined;
    request.headers.set('Authorization', `Bearer ${renewed ?? readSession().token}`);
    return request;
  });
  client.interceptors.response.use(checkResponse);
  return client;
}

/**
 * The session is passed as a function, because values read here would stay those of the moment the
 * module was loaded.
 */
export const apiGoogleDrive = createCloudClient('google', PublicKey().GOOGLE_DRIVE_URL, () => {
  const { googleAccessToken, googleTokenExpiration } = getState().authentication;
  return { token: googleAccessToken, expiration: googleTokenExpiration };
});

export const apiDropbox = createCloudClient('dropbox', PublicKey().DROPBOX_URL, () => {
  const { dropboxToken, dropboxTokenExpiration } = getState().authentication;
  return { token: dropboxToken, expiration: dropboxTokenExpiration };
});
