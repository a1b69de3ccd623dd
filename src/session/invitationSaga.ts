import { call, cancelled, put } from 'redux-saga/effects';
import { getOrganizationByUrlApi, inviteOrgVerificationApi } from '@/organizations/organizationApi';
import { toOrgSelect } from '@/organizations/workspaceChoiceSaga';
import { handleError } from '@/services/errors/handleError';
import { isResponseLost, retryBriefly, retryTemporaryFailures } from '@/services/requests/runMutation';
import { withAppLoading } from '@/services/requests/sagaDecorators';
import { isSameEmail } from '@/services/texts/textHelpers';
import { getAccessToken, getCurrentUserEmail, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { type openInvitation, setAuthenticationState, setOrgSelect } from '@/state/authentication/authenticationSlice';
import { waitForVerifiedSession } from '@/state/authentication/sessionEffects';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { InvitationTokenStatus } from '@/state/organization/organizationEnums';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { getMeApi } from './authenticationApi';

type Verification = NonNullable<
  Awaited<ReturnType<typeof inviteOrgVerificationApi>>['data']
>['verifyNewUserInvitationToken'];

type InvitationRequest = ReturnType<typeof openInvitation>['payload'];

const HOME_SCREENS: string[] = [RouteName.DOCUMENT, RouteName.HOME];

/** Joins the Zurava: the server adds the user as soon as it receives the token, so the request can be retried. */
function* join(orgUrl: string, invitationToken: string): SagaGenerator<RouteName | undefined> {
  const { getMe } = yield* retryTemporaryFailures(() =>
    typedCall(getMeApi, { invitationToken, skipOnboardingFlow: false }),
  );
  const { data } = yield* retryTemporaryFailures(() => typedCall(getOrganizationByUrlApi, orgUrl));
  const organization = data?.getOrganizationByUrl?.orgData;
  if (organization) yield put(setOrgSelect({ org: toOrgSelect(organization) }));
  // Must come last, because it ends the onboarding and opens Home in the selected workspace.
  yield put(setAuthenticationState({ currentUser: getMe.user }));
  // biome-ignore lint/plugin: not about a screen that has waited, but about where the user goes from here
  return HOME_SCREENS.includes(NavigationService.getCurrentRouteName()) ? undefined : RouteName.HOME;
}

function* resolveValidInvitation(
  { email, metadata }: Verification,
  invitationToken: string,
): SagaGenerator<RouteName | undefined> {
  if (!(yield* typedSelect(getAccessToken))) return RouteName.SIGN_IN;
  const { orgUrl, orgName } = metadata ?? {};
  if (isSameEmail(email, yield* typedSelect(getCurrentUserEmail))) {
    return orgUrl && orgName ? yield* join(orgUrl, invitationToken) : undefined;
  }
  const selected = yield* typedSelect(getOrgSelect);
  const isThereAlready = Boolean(orgUrl) && selected?.organization?.url === orgUrl;
  return isThereAlready ? undefined : RouteName.UNAUTHORIZED_ZURAVA;
}

/** Accepts an invitation if possible. Returns the screen to open, if there is one. */
export function* handleInviteOrgVerification(
  verification: Verification,
  invitationToken: string,
): SagaGenerator<RouteName | undefined> {
  switch (verification.status) {
    case InvitationTokenStatus.VALID:
      return yield* resolveValidInvitation(verification, invitationToken);
    case InvitationTokenStatus.REMOVED:
      return isSameEmail(verification.email, yield* typedSelect(getCurrentUserEmail))
        ? RouteName.UNAUTHORIZED_ZURAVA
        : undefined;
    case InvitationTokenStatus.INVALID:
      return RouteName.UNAUTHORIZED_ZURAVA;
    case InvitationTokenStatus.EXPIRED:
      return RouteName.EXPIRED_LINK;
  }
}

/** Checks an invitation and accepts it. Returns undefined if the check fails. */
export function* resolveInvitation(invitationToken: string): SagaGenerator<RouteName | undefined> {
  try {
    const { data } = yield* retryBriefly(() => typedCall(inviteOrgVerificationApi, invitationToken));
    return data && (yield* handleInviteOrgVerification(data.verifyNewUserInvitationToken, invitationToken));
  } catch (error) {
    handleError({ error, displayAlert: isResponseLost(error) });
    return undefined;
  }
}

const resolveWithLoading = withAppLoading(function* follow({ invitationToken, callBack }: InvitationRequest) {
  callBack(yield* resolveInvitation(invitationToken));
});

/** Waits until the session is confirmed. If it has ended instead, the user must sign in first. */
export function* openInvitationSaga({ payload }: ReturnType<typeof openInvitation>): SagaGenerator<void> {
  try {
    yield* waitForVerifiedSession();
    yield call(resolveWithLoading, payload);
  } finally {
    if (yield cancelled()) payload.callBack(RouteName.SIGN_IN);
  }
}
