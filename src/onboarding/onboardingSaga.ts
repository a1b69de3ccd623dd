/*
 * Ends onboarding in one of three ways, each started by its own action, which `onboardingSagas`
 * connects to a worker. Two of the workers read the user's memberships from the server, choose one
 * and pass it on, either straight to the home screen or through the notification permission
 * screen. The third makes a Zurava with default settings and contains no navigation of its own.
 */
import { createAction } from '@reduxjs/toolkit';
import { put } from 'redux-saga/effects';
import { getOrganizationApi } from '@/organizations/organizationApi';
import { makeZurava } from '@/organizations/organizationSaga';
import { checkNotificationsPermission } from '@/services/pushPermission';
import { withAppLoading, withErrorMessage } from '@/services/requests/sagaDecorators';
import { getNameZuravaByEmail } from '@/services/texts/textHelpers';
import { updateDefaultWorkspaceApi } from '@/session/authenticationApi';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { setOrgSelect, updateUserHasJoinedOrg } from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { DomainVisibilitySetting } from '@/state/organization/organizationEnums';
import type { OrgSelect } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';

/** Finishes onboarding and selects the Zurava that the user has just joined. */
export const enterJoinedZurava = createAction<{ orgId?: string }>('onboarding/enterJoinedZurava');
/** Finishes onboarding and selects the user's first Zurava. */
export const enterFirstZurava = createAction('onboarding/enterFirstZurava');
/** Creates a Zurava without onboarding, for new users who want to open a document. */
export const createDefaultZurava = createAction('onboarding/createDefaultZurava');

/**
 * Turns a response without data or without a list into an empty array, so that the callers can
 * search and destructure it without checks.
 */
async function readMemberships() {
  const { data } = await getOrganizationApi();
  return data?.orgsOfUser ?? [];
}

/**
 * The selection and the joined flag go to the store before the navigation, so that the home screen
 * finds both when it opens.
 */
function* goHome(selection?: OrgSelect) {
  yield put(setOrgSelect({ org: selection }));
  yield put(updateUserHasJoinedOrg(true));
  NavigationService.reset(RouteName.HOME);
}

/** Unless notifications are allowed, asks for the permission first. That screen then selects the Zurava. */
function* enter(selection: OrgSelect) {
  // In the other case nothing is stored here. The selection travels as a route parameter instead.
  if ((yield* typedCall(checkNotificationsPermission)) === 'granted') yield* goHome(selection);
  else NavigationService.reset(RouteName.ALLOW_NOTIFICATION, { orgSelect: selection });
}

function* enterJoinedZuravaSaga({ payload }: ReturnType<typeof enterJoinedZurava>) {
  const memberships = yield* typedCall(readMemberships);
  // If the requested Zurava isn't among the memberships, the user goes home with the first one, or
  // with no selection if there is none, and isn't asked for the notification permission.
  const joined = memberships.find(({ organization }) => organization?._id === payload.orgId);
  if (joined) yield* enter(joined);
  else yield* goHome(memberships[0]);
}

function* enterFirstZuravaSaga() {
  const [first] = yield* typedCall(readMemberships);
  // Without a membership, the selection, the joined flag and the screen stay as they are.
  if (first) yield* enter(first);
}

function* createDefaultZuravaSaga() {
  const { email = '', isPopularDomain } = yield* typedSelect(getCurrentUser);
  // On a popular domain, sharing the domain doesn't let anyone in, so people must be invited. On
  // other domains they are approved automatically.
  const { _id } = yield* makeZurava({
    name: getNameZuravaByEmail(email, isPopularDomain),
    settings: {
      domainVisibility: isPopularDomain
        ? DomainVisibilitySetting.INVITE_ONLY
        : DomainVisibilitySetting.VISIBLE_AUTO_APPROVE,
    },
  });
  // Reached only if the creation didn't throw, so a failed attempt doesn't mark the user as having
  // joined.
  yield put(updateUserHasJoinedOrg(true));
  // Ignore errors, because this only preselects the destination of later uploads.
  updateDefaultWorkspaceApi(_id).catch(() => {});
}

export function* onboardingSagas() {
  yield takeLatestInSession(enterJoinedZurava, withAppLoading(withErrorMessage(enterJoinedZuravaSaga)));
  yield takeLatestInSession(enterFirstZurava, withAppLoading(withErrorMessage(enterFirstZuravaSaga)));
  yield takeLatestInSession(createDefaultZurava, withAppLoading(withErrorMessage(createDefaultZuravaSaga)));
}
