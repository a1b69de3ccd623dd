import { PublicKey } from '@/platform/settings/configuration';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';

const atAccountService = () => ({ baseURL: PublicKey().TAVIX_AUTH_API_URL });

export const updateUserAPI = (newName: string) =>
  api.patch(apiEndpoint.user.changeName, { newName }, atAccountService());

/** The response contains the key of the new avatar. */
export const uploadAvatarToServerApi = (form: FormData, signal?: AbortSignal) =>
  api.patch<{ remotePath?: string }>(apiEndpoint.user.uploadAvatar, form, {
    ...atAccountService(),
    headers: { 'Content-Type': 'multipart/form-data' },
    signal,
  });

export const removeAvatarApi = () => api.patch(apiEndpoint.user.removeAvatar, undefined, atAccountService());

/** The response is a single-use URL that opens the web app's profile page signed in. */
export const createTemporaryAccessUrl = () =>
  api.post<string>(apiEndpoint.ory.createTemporaryAccess, undefined, atAccountService());
