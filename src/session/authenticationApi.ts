/*
 * Gathers the server calls for signing in, checking and renewing a session, and changing what is
 * stored with the user. GraphQL calls use the shared query and mutate helpers, except one that
 * builds its own client, and the renewal goes over REST. Calls that have to return a user pass
 * through requireUser, so their callers get either a user or a rejection.
 */
import { pushTopic } from '@/platform/arrivals/pushTopic';
import { clientCustomHeader } from '@/services/graphql/graphqlClient';
import { mutate, query, requireData } from '@/services/requests/calls';
import { RejectedError } from '@/services/requests/rejection';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';
import type { CredentialsFromOpenGoogle, SignatureSignedUrl, UserData } from '@/state/records';
import * as operations from './authenticationGraphql';
import { REDIRECT_URL } from './signInConstants';

interface VerifiedSession {
  token: string;
  user: UserData;
}

export interface NewSession extends VerifiedSession {
  idToken: string;
  refreshToken: string;
}

/**
 * Everything is optional because the renewal isn't checked here: its caller has to cope with a
 * response that lacks the tokens or the user.
 */
interface RenewedSession {
  accessToken?: string;
  refreshToken?: string;
  userData?: UserData;
}

/** Throws unless the response names the user of the session. */
async function requireUser<Data extends object>(call: Promise<{ data?: Data }>) {
  const data = await requireData(call);
  // These operations have a single root field, so the first value is the result, whatever its
  // name: { getMe: { user } } and { verifyToken: { user } } pass the same check. An operation with
  // a second root field could be judged by the wrong one.
  if (!Object.values(data as Record<string, VerifiedSession | undefined>)[0]?.user) throw new RejectedError();
  return data;
}

/** In minutes, positive west of UTC. */
const timezoneOffset = () => new Date().getTimezoneOffset();

export const unsubscribeFirebaseMessage = (topic: string) => pushTopic.unsubscribe(topic);

export const queryVerifyToken = () =>
  requireUser(
    query<{ verifyToken: VerifiedSession }>(operations.VERIFY_TOKEN, { input: { timezoneOffset: timezoneOffset() } }),
  );

/**
 * Asks for the same field as queryVerifyToken but selects just a few parts of the user, so only
 * those can be read from the result.
 */
export const queryUserToSelectWorkspace = () =>
  requireUser(
    query<{ verifyToken: VerifiedSession }>(operations.QUERY_USER_TO_SELECT_WORKSPACE, {
      input: { timezoneOffset: timezoneOffset() },
    }),
  );

export const getRefreshTokenApi = (refreshToken: string) =>
  api.post<RenewedSession>(
    apiEndpoint.authentication.getRefreshToken,
    { refreshToken },
    { headers: { 'Content-Type': 'application/json' } },
  );

export const updateAnnouncementBarApi = () =>
  mutate<{ updateUserMobileFreeToolsBanner: Pick<UserData, 'metadata'> }>(operations.UPDATE_ANNOUNCEMENT_BAR);

/**
 * Signatures are addressed by position, so a deletion moves the later ones: without number 1,
 * number 2 becomes number 1. Several have to be deleted from the highest index down.
 */
export const deleteDefaultSignatureApi = (index: number) =>
  mutate<{ deleteSignatureByIndex: Pick<UserData, 'signatures'> }>(operations.DELETE_SIGNATURE_BY_ID, { index });

export const getUserSignatureSignedUrlsApi = () =>
  query<{ getUserSignatureSignedUrls?: SignatureSignedUrl[] }>(operations.GET_USER_SIGNATURE_SIGNED_URLS);

/**
 * OAuth ties a code to the redirect address it was requested with, so the sign-in page has to be
 * opened with this same address.
 */
export const signInWithTavixApi = (code: string) =>
  requireUser(
    query<{ signinWithTavix: NewSession }>(operations.SIGN_IN_BY_TAVIX, {
      code,
      redirectUri: REDIRECT_URL.Ory.login,
      timezoneOffset: timezoneOffset(),
    }),
  );

/**
 * Arguments left out are sent as an explicit null, which the operation's nullable variables
 * accept.
 */
export const getMeApi = ({
  invitationToken = null,
  skipOnboardingFlow = null,
}: {
  invitationToken?: string | null;
  skipOnboardingFlow?: boolean | null;
}) =>
  requireUser(
    query<{ getMe: VerifiedSession }>(operations.GET_ME_QUERY, {
      invitationToken,
      skipOnboardingFlow,
      timezoneOffset: timezoneOffset(),
    }),
  );

/** Sent without the session's tokens, because the link can be opened by anyone, signed in or not. */
export const getCredentialsFromOpenGoogleApi = (variables: { credentialId: string }) =>
  requireData(
    clientCustomHeader('', '', true).query<{ getCredentialsFromOpenGoogle?: CredentialsFromOpenGoogle }>({
      query: operations.GET_CREDENTIALS_FROM_OPEN_GOOGLE,
      variables,
    }),
  );

export const updateDefaultWorkspaceApi = (orgId: string) =>
  mutate<{ updateDefaultWorkspace: Pick<UserData, 'setting'> }>(operations.UPDATE_DEFAULT_WORKSPACE, { orgId });
