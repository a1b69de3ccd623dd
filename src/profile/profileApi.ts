import { PublicKey } from '@/platform/configuration';
import { apiEndpoint } from '@/services/endpoints';
import { api } from '@/services/restClient';

const atAccountService = () => ({ baseURL: PublicKey().TAVIX_AUTH_API_URL });

export const updateUserAPI = (newName: string) =>
  api.patch(apiEndpoint.user.changeName, { newName }, atAccountService());

/** Answers with the new picture's key. */
export const uploadAvatarToServerApi = (form: FormData, signal?: AbortSignal) =>
  api.patch<{ remotePath?: string }>(apiEndpoint.user.uploadAvatar, form, {
    ...atAccountService(),
    headers: { 'Content-Type': 'multipart/form-data' },
    signal,
  });

export const removeAvatarApi = () => api.patch(apiEndpoint.user.removeAvatar, undefined, atAccountService());

/** The address at which the web app's profile page opens signed in, once. */
export const createTemporaryAccessUrl = () =>
  api.post<string>(apiEndpoint.ory.createTemporaryAccess, undefined, atAccountService());
