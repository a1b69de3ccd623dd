import { pushTopic } from '@/platform/pushTopic';
import { apiEndpoint } from '@/services/endpoints';
import { client, clientCustomHeader } from '@/services/graphqlClient';
import { api } from '@/services/restClient';
import type { CredentialsFromOpenGoogle, SignatureSignedUrl, UserData } from '@/state/records';
import {
  DELETE_SIGNATURE_BY_ID,
  GET_CREDENTIALS_FROM_OPEN_GOOGLE,
  GET_ME_QUERY,
  GET_USER_SIGNATURE_SIGNED_URLS,
  QUERY_USER_TO_SELECT_WORKSPACE,
  SIGN_IN_BY_TAVIX,
  UPDATE_ANNOUNCEMENT_BAR,
  UPDATE_DEFAULT_WORKSPACE,
  VERIFY_TOKEN,
} from './authenticationOperations';
import { REDIRECT_URL } from './signInVocabulary';

interface VerifiedSession {
  token: string;
  user: UserData;
}

export interface NewSession extends VerifiedSession {
  idToken: string;
  refreshToken: string;
}

interface RenewedSession {
  accessToken?: string;
  refreshToken?: string;
  userData?: UserData;
}

/** In minutes, UTC minus local time. */
const timezoneOffset = () => new Date().getTimezoneOffset();

export const unsubscribeFirebaseMessage = (topic: string) => pushTopic.unsubscribe(topic);

export const queryVerifyToken = async () =>
  (
    await client.query<{ verifyToken: VerifiedSession }>({
      query: VERIFY_TOKEN,
      variables: { input: { timezoneOffset: timezoneOffset() } },
    })
  ).data;

export const queryUserToSelectWorkspace = async () =>
  (
    await client.query<{ verifyToken: VerifiedSession }>({
      query: QUERY_USER_TO_SELECT_WORKSPACE,
      variables: { input: { timezoneOffset: timezoneOffset() } },
    })
  ).data;

export const getRefreshTokenApi = (refreshToken: string) =>
  api.post<RenewedSession>(
    apiEndpoint.authentication.getRefreshToken,
    { refreshToken },
    { headers: { 'Content-Type': 'application/json' } },
  );

export const updateAnnouncementBarApi = () =>
  client.mutate<{ updateUserMobileFreeToolsBanner: Pick<UserData, 'metadata'> }>({
    mutation: UPDATE_ANNOUNCEMENT_BAR,
    variables: {},
  });

export const deleteDefaultSignatureApi = (index: number) =>
  client.mutate<{ deleteSignatureByIndex: Pick<UserData, 'signatures'> }>({
    mutation: DELETE_SIGNATURE_BY_ID,
    variables: { index },
  });

export const getUserSignatureSignedUrlsApi = () =>
  client.query<{ getUserSignatureSignedUrls?: SignatureSignedUrl[] }>({
    query: GET_USER_SIGNATURE_SIGNED_URLS,
  });

export const signInWithTavixApi = async (code: string) =>
  (
    await client.query<{ signinWithTavix: NewSession }>({
      query: SIGN_IN_BY_TAVIX,
      variables: { code, redirectUri: REDIRECT_URL.Ory.login, timezoneOffset: timezoneOffset() },
    })
  ).data;

export const getMeApi = async ({
  invitationToken = null,
  skipOnboardingFlow = null,
}: {
  invitationToken?: string | null;
  skipOnboardingFlow?: boolean | null;
}) =>
  (
    await client.query<{ getMe: VerifiedSession }>({
      query: GET_ME_QUERY,
      variables: { invitationToken, skipOnboardingFlow, timezoneOffset: timezoneOffset() },
    })
  ).data;

/** Asked for by whoever follows a hand-over link, signed in or not, so no session travels with it. */
export const getCredentialsFromOpenGoogleApi = async ({ credentialId }: { credentialId: string }) =>
  (
    await clientCustomHeader('', '', true).query<{ getCredentialsFromOpenGoogle: CredentialsFromOpenGoogle }>({
      query: GET_CREDENTIALS_FROM_OPEN_GOOGLE,
      variables: { credentialId },
    })
  ).data;

export const updateDefaultWorkspaceApi = (orgId: string) =>
  client.mutate<{ updateDefaultWorkspace: Pick<UserData, 'setting'> }>({
    mutation: UPDATE_DEFAULT_WORKSPACE,
    variables: { orgId },
  });
