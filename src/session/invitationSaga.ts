import { call, cancelled, put, take } from 'redux-saga/effects';
import { getOrganizationByUrlApi, inviteOrgVerificationApi } from '@/organizations/organizationApi';
import { toOrgSelect } from '@/organizations/workspaceChoiceSaga';
import { handleError } from '@/services/handleError';
import { isResponseLost, retryWhenUnanswered } from '@/services/requests/runMutation';
import { withAppLoading } from '@/services/requests/sagaDecorators';
import {
  getAccessToken,
  getCurrentUserEmail,
  getFetchTokenSuccessState,
  getOrgSelect,
} from '@/state/authentication/authenticationSelectors';
import {
  authenticationSuccess,
  type openInvitation,
  setAuthenticationState,
  setOrgSelect,
  setTeamSelected,
} from '@/state/authentication/authenticationSlice';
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

/** The service makes the person a member when it sees the token, also when its answer is lost. */
function* join(orgUrl: string, invitationToken: string): SagaGenerator<RouteName | undefined> {
  const { getMe } = yield* retryWhenUnanswered(() =>
    typedCall(getMeApi, { invitationToken, skipOnboardingFlow: false }),
  );
  const { data } = yield* retryWhenUnanswered(() => typedCall(getOrganizationByUrlApi, orgUrl));
  const organization = data?.getOrganizationByUrl?.orgData;
  if (organization) yield put(setOrgSelect({ org: toOrgSelect(organization) }));
  if (!organization?.teams?.length) yield put(setTeamSelected(undefined));
  // Last: it ends the onboarding, and Home then starts in the right place.
  yield put(setAuthenticationState({ currentUser: getMe.user }));
  return HOME_SCREENS.includes(NavigationService.getCurrentRouteName()) ? undefined : RouteName.HOME;
}

function* resolveValidInvitation(
  { email, metadata }: Verification,
  invitationToken: string,
): SagaGenerator<RouteName | undefined> {
  if (!(yield* typedSelect(getAccessToken))) return RouteName.SIGN_IN;
  const { orgUrl, orgName } = metadata ?? {};
  if (email === (yield* typedSelect(getCurrentUserEmail))) {
    return orgUrl && orgName ? yield* join(orgUrl, invitationToken) : undefined;
  }
  const selected = yield* typedSelect(getOrgSelect);
  const isThereAlready = Boolean(orgUrl) && selected?.organization?.url === orgUrl;
  return isThereAlready ? undefined : RouteName.UNAUTHORIZED_ZURAVA;
}

/** Takes up an invitation to a Zurava as far as it holds, and gives the screen to go to, if there is one. */
export function* handleInviteOrgVerification(
  verification: Verification,
  invitationToken: string,
): SagaGenerator<RouteName | undefined> {
  switch (verification.status) {
    case InvitationTokenStatus.VALID:
      return yield* resolveValidInvitation(verification, invitationToken);
    case InvitationTokenStatus.REMOVED:
      return verification.email === (yield* typedSelect(getCurrentUserEmail))
        ? RouteName.UNAUTHORIZED_ZURAVA
        : undefined;
    case InvitationTokenStatus.INVALID:
      return RouteName.UNAUTHORIZED_ZURAVA;
    case InvitationTokenStatus.EXPIRED:
      return RouteName.EXPIRED_LINK;
  }
}

/** An invitation that can't be checked leads nowhere. */
export function* resolveInvitation(invitationToken: string): SagaGenerator<RouteName | undefined> {
  try {
    const { data } = yield* typedCall(inviteOrgVerificationApi, invitationToken);
    return data && (yield* handleInviteOrgVerification(data.verifyNewUserInvitationToken, invitationToken));
  } catch (error) {
    handleError({ error, displayAlert: isResponseLost(error) });
    return undefined;
  }
}

const resolveWithLoading = withAppLoading(function* follow({ invitationToken, callBack }: InvitationRequest) {
  callBack(yield* resolveInvitation(invitationToken));
});

/** A stored session may turn out to have ended: the invitation is then for the next one. */
export function* openInvitationSaga({ payload }: ReturnType<typeof openInvitation>): SagaGenerator<void> {
  try {
    while (!(yield* typedSelect(getFetchTokenSuccessState))) yield take(authenticationSuccess.type);
    yield call(resolveWithLoading, payload);
  } finally {
    if (yield cancelled()) payload.callBack(RouteName.SIGN_IN);
  }
}
