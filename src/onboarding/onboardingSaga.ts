import { createAction } from '@reduxjs/toolkit';
import { put } from 'redux-saga/effects';
import { getOrganizationApi } from '@/organizations/organizationApi';
import { makeZurava } from '@/organizations/organizationSaga';
import { checkNotificationsPermission } from '@/services/pushPermission';
import { withAppLoading, withErrorMessage } from '@/services/requests/sagaDecorators';
import { getNameZuravaByEmail } from '@/services/textHelpers';
import { updateDefaultWorkspaceApi } from '@/session/authenticationApi';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { setOrgSelect, updateUserHasJoinedOrg } from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { DomainVisibilitySetting } from '@/state/organization/organizationEnums';
import type { OrgSelect } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';

/** Ends the onboarding in the Zurava that was joined just now. */
export const enterJoinedZurava = createAction<{ orgId?: string }>('onboarding/enterJoinedZurava');
/** Ends it in the person's first one. */
export const enterFirstZurava = createAction('onboarding/enterFirstZurava');
/** For a newcomer who came for a document: they get a Zurava without being asked anything. */
export const createDefaultZurava = createAction('onboarding/createDefaultZurava');

async function readMemberships() {
  const { data } = await getOrganizationApi();
  return data?.orgsOfUser ?? [];
}

function* goHome(selection?: OrgSelect) {
  yield put(setOrgSelect({ org: selection }));
  yield put(updateUserHasJoinedOrg(true));
  NavigationService.reset(RouteName.HOME);
}

/** By way of the question about notifications, which then selects the Zurava, unless they are allowed already. */
function* enter(selection: OrgSelect) {
  if ((yield* typedCall(checkNotificationsPermission)) === 'granted') yield* goHome(selection);
  else NavigationService.reset(RouteName.ALLOW_NOTIFICATION, { orgSelect: selection });
}

function* enterJoinedZuravaSaga({ payload }: ReturnType<typeof enterJoinedZurava>) {
  const memberships = yield* typedCall(readMemberships);
  const joined = memberships.find(({ organization }) => organization?._id === payload.orgId);
  if (joined) yield* enter(joined);
  else yield* goHome(memberships[0]);
}

function* enterFirstZuravaSaga() {
  const [first] = yield* typedCall(readMemberships);
  if (first) yield* enter(first);
}

function* createDefaultZuravaSaga() {
  const { email = '', isPopularDomain } = yield* typedSelect(getCurrentUser);
  const { _id } = yield* makeZurava({
    name: getNameZuravaByEmail(email, isPopularDomain),
    settings: {
      domainVisibility: isPopularDomain
        ? DomainVisibilitySetting.INVITE_ONLY
        : DomainVisibilitySetting.VISIBLE_AUTO_APPROVE,
    },
  });
  yield put(updateUserHasJoinedOrg(true));
  // Only a convenience for later uploads.
  updateDefaultWorkspaceApi(_id).catch(() => {});
}

export function* onboardingSagas() {
  yield takeLatestInSession(enterJoinedZurava, withAppLoading(withErrorMessage(enterJoinedZuravaSaga)));
  yield takeLatestInSession(enterFirstZurava, withAppLoading(withErrorMessage(enterFirstZuravaSaga)));
  yield takeLatestInSession(createDefaultZurava, withAppLoading(withErrorMessage(createDefaultZuravaSaga)));
}
