/*
 * Turns the code from the sign-in page into a stored session. signInWithTavixSaga exchanges the
 * code under the loading overlay, checks the user against a pending invitation, and either starts
 * the session or turns the user away; tracking follows after that. A session is stored first, then
 * a workspace is chosen, then an invitation is resolved. setAuthenticationStateSaga takes the
 * payload of setAuthenticationState, stores and saves it, and only then tells the tracking
 * services about a new user.
 */
import { call, delay, put } from 'redux-saga/effects';
import { getLastAccessedOrgByUrlApi } from '@/organizations/organizationApi';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { Crashlog, Crashlytics, Sentry } from '@/services/errors/crashlog';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { withAppLoading } from '@/services/requests/sagaDecorators';
import { isSameEmail } from '@/services/texts/textHelpers';
import { isBlockedEmail, LogRocketService } from '@/services/tracking/sessionReplay';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { Braze } from '@/services/tracking/trackingSinks';
import { Flow, LoadingGetLastAccessedOrgState } from '@/state/authentication/authenticationEnums';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import {
  authenticationFail,
  authenticationSuccess,
  type getMe,
  setAuthenticationState,
  setLoadingGetLastAccessedOrg,
  type signInWithTavix,
  startAuthentication,
} from '@/state/authentication/authenticationSlice';
import { saveNow } from '@/state/authentication/savedSession';
import { LocalStorageService } from '@/state/localStorageService';
import { setSelectedOrganizationByUrl } from '@/state/organization/organizationSlice';
import type { UserData } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openFromOutside } from '@/ui/openFromOutside';
import { getMeApi, type NewSession, signInWithTavixApi } from './authenticationApi';
import { checkDomainBlocked } from './checkDomainBlocked';
import { getHashKeyFromBcrypt } from './getHashKeyFromBcrypt';
import { resolveInvitation } from './invitationSaga';
import { forgetInvitation, keepInvitation } from './pendingInvitation';
import { getSession, leaveSession } from './sharedSessionSaga';
import { getFlowUserSignIn, getLoginService } from './signInConstants';
import { TavixAuthService } from './tavixAuthService';

type SignIn = ReturnType<typeof signInWithTavix>['payload'];

/** Gives React time to render the changed session before the next step. */
export const SESSION_RENDER_DELAY_MS = 100;

export const chooseWorkspace = ({ lastAccessedOrgUrl, payment }: UserData) =>
  setSelectedOrganizationByUrl({ lastAccessedOrgUrl: lastAccessedOrgUrl ?? '', paymentType: payment?.type });

/**
 * The template link wins if both flags are set.
 */
const findFlow = ({ formTemplateLink, fromShareExtension }: SignIn): Flow => {
  if (formTemplateLink) return Flow.TemplateLink;
  return fromShareExtension ? Flow.ShareExtension : Flow.Direct;
};

/**
 * A missing URL, a failed request and an answer without data all give undefined, so the caller can
 * still log its event.
 */
async function findLastAccessedOrg({ lastAccessedOrgUrl }: UserData) {
  if (!lastAccessedOrgUrl) return undefined;
  try {
    return (await getLastAccessedOrgByUrlApi(lastAccessedOrgUrl)).data?.getOrganizationByUrl.orgData ?? undefined;
  } catch {
    // Ignored: the Zurava is only needed for a tracking event.
    return undefined;
  }
}

export async function trackSignIn(user: UserData, flow: Flow) {
  // Lowers the case first, because getLoginService expects it: 'GOOGLE' becomes 'google' and then
  // 'Google'.
  const attributes = { method: getLoginService(user.loginService?.toLowerCase()), flow: getFlowUserSignIn(flow) };
  const lastAccessedOrg = await findLastAccessedOrg(user);
  await TrackingEvent.logEvent(TRACKING_EVENT.USER_SIGN_IN, attributes, { ...user, lastAccessedOrg });
}

function* startSession({ token, idToken, refreshToken, user }: NewSession, invitationToken?: string) {
  const own = yield* typedSelect(getSession);
  // A link or another tab may have signed in somebody else while the sign-in page was open.
  if (own.refreshToken && own.currentUser._id !== user._id) yield* leaveSession();
  // Computed before the put, so that tokens, user and xmb are passed on in one action.
  const xmb = yield* typedCall(getHashKeyFromBcrypt, user._id);
  yield put(
    setAuthenticationState({
      accessToken: token,
      fetchTokenSuccess: true,
      refreshToken,
      idToken,
      currentUser: user,
      xmb,
    }),
  );
  // endSession may have opened this dialog for the session that is now replaced.
  ModalSessionExpireService.hide();
  yield put(setLoadingGetLastAccessedOrg(LoadingGetLastAccessedOrgState.INPROGRESS));
  yield put(chooseWorkspace(user));
  const screen = invitationToken ? yield* resolveInvitation(invitationToken) : undefined;
  if (!screen) return;
  yield delay(SESSION_RENDER_DELAY_MS);
  // Not awaited, so signIn can return while the screen is still opening.
  void openFromOutside(screen);
}

/**
 * Accepts an invitation before the loading overlay closes. The onboarding starts after that, and users who have joined
 * a Zurava don't need it.
 */
const signIn = withAppLoading(function* signInUnderOverlay(payload: SignIn) {
  yield put(startAuthentication());
  const { signinWithTavix: session } = yield* typedCall(signInWithTavixApi, payload.code);
  const { user } = session;
  const { invitationEmail, invitationToken, isInvitationOptional } = payload;
  const isInvited = isSameEmail(invitationEmail, user.email);
  // A required invitation lets in only the invited address. Without an invitation, or with an
  // optional one, other users may sign in too.
  if (!invitationEmail || isInvited || isInvitationOptional) {
    // A user with another address gives up the invitation before the session starts. For the
    // invited user, it is dropped only after startSession, so an error in there skips that step.
    if (!isInvited) forgetInvitation();
    yield* startSession(session, isInvited ? invitationToken : undefined);
    forgetInvitation();
    return { user, isSignedIn: true };
  }
  // Stored as optional, so that an attempt whose payload carries this value passes the check above
  // even with another address.
  keepInvitation({ invitationEmail, invitationToken, isInvitationOptional: true });
  // Ends the attempt without passing an error; the alert below gives the explanation.
  yield put(authenticationFail());
  // Otherwise the identity provider would sign in the same user again on the next attempt.
  yield* typedCall(() => TavixAuthService.signOut(session.idToken).catch(Crashlog.reportError));
  // Reached even if the provider's sign-out fails, because that error is only reported.
  AlertService.show({
    image: ImageAssets.TOAST_INFO,
    title: 'Another account is invited',
    content: `This invitation was sent to ${invitationEmail}. To accept it, sign in with that address.`,
    labelButtonNo: 'Ok',
  });
  return { user, isSignedIn: false };
});

export function* signInWithTavixSaga({ payload }: ReturnType<typeof signInWithTavix>) {
  try {
    const { user, isSignedIn }: { user: UserData; isSignedIn: boolean } = yield call(signIn, payload);
    checkDomainBlocked(user.email);
    // A user who was turned away is not tracked. This runs after signIn has returned, so the
    // overlay doesn't wait for the organization request.
    if (isSignedIn) yield* typedCall(trackSignIn, user, findFlow(payload));
  } catch (error) {
    yield put(authenticationFail(extractError(error)));
    handleError({ error });
  }
}

const identify = (user: Partial<UserData>) => {
  const { _id = '', email = '', name = '' } = user;
  const identity = { userId: _id, userEmail: email, userName: name };
  Braze.login(user);
  Sentry.configureScope(identity);
  // init runs inside this check, so this function starts no session recording for a blocked
  // address.
  if (!isBlockedEmail(email)) {
    LogRocketService.init();
    LogRocketService.identify(identity);
  }
  Crashlytics.logIn({ _id, email, name });
};

export function* setAuthenticationStateSaga({ payload }: ReturnType<typeof setAuthenticationState>) {
  const { currentUser } = payload;
  // Read before authenticationSuccess passes on the new user. Afterwards, the last check couldn't
  // tell a new sign-in from an update of a known user's session.
  const knownUserId = yield* typedSelect(getCurrentUserId);
  yield put(authenticationSuccess(payload));
  yield put(saveNow());
  if (currentUser) {
    LocalStorageService.saveSentryUser({
      userId: currentUser._id,
      userEmail: currentUser.email,
      userName: currentUser.name,
    });
  }
  // Must come last, so that a failing tracking service can't stop the sign-in.
  if (!knownUserId && currentUser?._id) identify(currentUser);
}

/**
 * Refreshes only the user, as the payload it stores has no tokens. If the request fails, the error
 * is only reported and callBackSuccess isn't called.
 */
export function* getMeSaga({ payload }: ReturnType<typeof getMe>) {
  try {
    const { user } = (yield* typedCall(getMeApi, payload)).getMe;
    yield put(setAuthenticationState({ currentUser: user }));
    yield delay(SESSION_RENDER_DELAY_MS);
    yield put(chooseWorkspace(user));
    // Runs once the choice is dispatched; put doesn't wait for a request that the action may
    // start.
    payload.callBackSuccess?.();
  } catch (error) {
    Crashlog.reportError(error);
  }
}
