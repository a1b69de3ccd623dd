/*
 * Carries out the organization actions: watchers start sagas that send requests through
 * organizationApi, put the results into the store and report to the callbacks in the payload. Many
 * sagas let errors escape on purpose, because the wrappers added in `organizationSagas` deal with
 * messages, failure callbacks and the loading state. Creating and joining can be repeated: when an
 * attempt may have succeeded unnoticed, they consult the server's list of Zuravas before sending
 * another mutation or reporting an error.
 */
import { call, put, race, take, takeLatest } from 'redux-saga/effects';
import { ERROR_CODE, STATUS_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { checkNotificationsPermission } from '@/services/pushPermission';
import { isResponseLost, retryTemporaryFailures, runMutationWithRetry } from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage, withFailureCallback } from '@/services/requests/sagaDecorators';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import {
  setListTeam,
  setNewOrgSelect,
  setOrgSelect,
  setTeamSelected,
  signOut,
  updateUserHasJoinedOrg,
} from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import * as triggers from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';
import { safely } from '@/state/rootSaga';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { findErrorScreen } from './findErrorScreen';
import {
  acceptInviteApi,
  createZuravaApi,
  getGoogleContactsApi,
  getMainOrganizationCanJoinApi,
  getOrganizationApi,
  getOrganizationByUrlApi,
  getSuggestedOrgListOfUserApi,
  getTeamByIdApi,
  getUsersSameDomainApi,
  hideInformMyDocumentModalApi,
  joinOrganizationApi,
  sendRequestJoinOrgApi,
} from './organizationApi';
import { setSelectedOrganizationByUrlSaga, toOrgSelect } from './workspaceChoiceSaga';

/**
 * The loading wrapper is the outer one, so it spans the error handling too. `Args` preserves the
 * parameters of the saga, so its action type is still checked.
 */
const withLoadingAndErrors = <Args extends unknown[]>(saga: (...args: Args) => Generator) =>
  withAppLoading(withErrorMessage(saga));

function* getOrganizationSaga({ payload }: ReturnType<typeof triggers.getOrganization>) {
  yield put(triggers.getOrganizationRequest());
  try {
    // If sign-out wins the race, the call is cancelled and `response` stays undefined, which leads
    // to the failure path below. Without the race, a list requested in the old session could be
    // stored after sign-out.
    const { response }: { response?: Awaited<ReturnType<typeof getOrganizationApi>> } = yield race({
      response: call(getOrganizationApi),
      signOut: take(signOut.type),
    });
    const organizations: OrgSelect[] | undefined = response?.data?.orgsOfUser;
    // Covers both a sign-out and a response without data. An empty list is truthy and passes,
    // because having no Zurava is a valid result.
    if (!organizations) throw new Error('No list of Zuravas');
    const selected = yield* typedSelect(getOrgSelect);
    // Don't select the personal workspace again, because that would clear the lists on screen.
    if (organizations.length === 0 && selected) yield put(setOrgSelect({ org: undefined }));
    // Runs before the list is stored, so the callback has to use its argument instead of reading
    // the store. It must not throw, because the `catch` below would treat that as a failed
    // request.
    payload.callbackSuccess?.(organizations);
    yield put(triggers.setOrganizations(organizations));
  } catch {
    payload.callbackFailure?.();
    yield put(triggers.getOrganizationFailure());
  }
}

function* getOrganizationByUrlSaga({ payload }: ReturnType<typeof triggers.getOrganizationByUrl>) {
  try {
    // Takes a function because a generator runs only once: each attempt needs a new `typedCall`.
    const { data } = yield* retryTemporaryFailures(() => typedCall(getOrganizationByUrlApi, payload.url));
    const organization = data?.getOrganizationByUrl?.orgData;
    // A response without `orgData` counts as a success with an empty selection. Callers therefore
    // have to check `selection.organization`, as useMigrationNotice and useWorkspaceSwitch do.
    payload.callbackSuccess?.(organization ? toOrgSelect(organization) : {});
  } catch (error) {
    // `NOT_FOUND` and `INVALID_INPUT` lead to the same screen, `NO_PERMISSION` to another. The
    // watcher turns alerts off, so a lost response has to be reported here.
    const screen = findErrorScreen(error);
    if (screen) NavigationService.navigate(screen);
    else if (isResponseLost(error)) handleError({ error });
    yield put(triggers.getOrganizationFailure());
    // Lets `withFailureCallback` notice the failure and call `callbackFailure`. If the error ended
    // here, useWorkspaceSwitch would never clear its flag.
    throw error;
  }
}

function* refreshOrganizationByUrlSaga({ payload }: ReturnType<typeof triggers.refreshOrganizationByUrl>) {
  if (!payload.url) return;
  try {
    const { data } = yield* typedCall(getOrganizationByUrlApi, payload.url);
    const organization = data?.getOrganizationByUrl?.orgData;
    // Read after the response, because the selection can change during the request. If "harbor" is
    // being refreshed and the user switches to "castell", the URLs differ and the late answer is
    // dropped.
    const selected = yield* typedSelect(getOrgSelect);
    // The user may have selected another workspace in the meantime.
    const isStillSelected = selected?.organization?.url === payload.url;
    if (organization && isStillSelected) yield put(setNewOrgSelect({ org: toOrgSelect(organization) }));
  } catch {
    // Keep the current data. Callers that depend on an update send their own request and handle its errors.
  }
}

function* getMainOrganizationCanJoinSaga() {
  const { data } = yield* typedCall(getMainOrganizationCanJoinApi);
  const organization = data?.getMainOrganizationCanJoin;
  if (organization) yield put(triggers.setOrganizationCanJoin(organization));
}

function* getSuggestedOrgListOfUserSaga() {
  const { data } = yield* typedCall(getSuggestedOrgListOfUserApi);
  const organizations = data?.getSuggestedOrgListOfUser;
  if (organizations) yield put(triggers.setSuggestedOrgListOfUser(organizations));
}

/**
 * Uses the stored flag `isCreationOpen` to recognize a repeated attempt. At first the flag is
 * false, so it is set and the mutation is sent. If the response gets lost, the flag is still true
 * on the next attempt, which then asks for the list first and returns the Zurava found there. Only
 * if the list is empty does it send the mutation again.
 */
function* findOrCreateZurava(input: triggers.NewZurava): SagaGenerator<OrganizationData | undefined> {
  let organization: OrganizationData | undefined;
  if (yield* typedSelect((state) => state.organization.isCreationOpen)) {
    const { data } = yield* typedCall(getOrganizationApi);
    organization = data?.orgsOfUser[0]?.organization;
  }
  if (!organization) {
    // Has to come before the mutation. If it were set afterwards, a lost response would leave no
    // trace, and the retry would create a second Zurava.
    yield put(triggers.setIsCreationOpen(true));
    const { data } = yield* typedCall(createZuravaApi, input);
    organization = data?.createOrganization.organization;
  }
  return organization;
}

/** Creates a Zurava and selects it. Before a retry, it checks whether the first attempt has succeeded. */
export function* makeZurava(input: triggers.NewZurava): SagaGenerator<OrganizationData> {
  const organization = yield* retryTemporaryFailures(() => findOrCreateZurava(input));
  if (!organization) throw new Error('No Zurava was created');
  // Reached only with a Zurava in hand. After a failure the flag stays true, so that a later call
  // also starts by checking the list.
  yield put(triggers.setIsCreationOpen(false));
  yield put(setOrgSelect({ org: toOrgSelect(organization) }));
  return organization;
}

function* createZuravaSaga({ payload }: ReturnType<typeof triggers.createZurava>) {
  // Removes both callbacks, so that `input` contains only what the mutation accepts. The wrapper
  // in `organizationSagas` calls `callbackFailure`.
  const { callbackSuccess, callbackFailure: _, ...input } = payload;
  const { _id } = yield* makeZurava(input);
  callbackSuccess?.(_id);
}

function* createOrgStartedDocumentSaga() {
  const permission = yield* typedCall(checkNotificationsPermission);
  // Anything but "granted" ends the flow at the notification screen, before the user is marked as
  // having joined.
  if (permission !== 'granted') {
    NavigationService.reset(RouteName.ALLOW_NOTIFICATION);
    return;
  }
  yield put(updateUserHasJoinedOrg(true));
  yield put(triggers.setUsersSameDomain([]));
  NavigationService.reset(RouteName.HOME);
}

function* getUsersSameDomainSaga() {
  const { data } = yield* typedCall(getUsersSameDomainApi);
  yield put(triggers.setUsersSameDomain(data?.getUsersSameDomain ?? []));
}

function* getGoogleContactsSaga({ payload }: ReturnType<typeof triggers.getGoogleContacts>) {
  const { accessToken, callbackSuccess, callbackFailure } = payload;
  try {
    const { data } = yield* typedCall(getGoogleContactsApi, accessToken);
    // Replaces the people from the user's domain, because both sources fill the same list.
    // Whichever response comes last determines its content.
    yield put(triggers.setUsersSameDomain(data?.getGoogleContacts ?? []));
    callbackSuccess?.();
  } catch (error) {
    // The user hasn't granted access to their contacts. The caller requests it.
    if (extractError(error).statusCode === STATUS_CODE.FORBIDDEN) callbackFailure?.(STATUS_CODE.FORBIDDEN);
    else throw error;
  }
}

/**
 * Joins a Zurava or requests to join it. Also succeeds if the user is already a member or has already sent a request,
 * for example because an earlier response was lost.
 */
export function* joinUnlessMember<Result>(
  join: (orgId: string) => Promise<Result>,
  orgId: string,
): SagaGenerator<Result | undefined> {
  try {
    return yield* typedCall(join, orgId);
  } catch (error) {
    // Needs its own check, because a pending request doesn't make the user a member, which is what
    // the list below is searched for.
    if (extractError(error).code === ERROR_CODE.ALREADY_REQUEST_TO_JOIN_ORG) return undefined;
    // Other errors may hide a join that went through, so the list decides. If `orgId` isn't in it,
    // the original error is thrown, which preserves its code for the caller. If the list can't be
    // loaded, that newer error is thrown instead.
    const { data } = yield* typedCall(getOrganizationApi);
    if (!data?.orgsOfUser.some(({ organization }) => organization?._id === orgId)) throw error;
    return undefined;
  }
}

function* sendRequestJoinOrgSaga({ payload }: ReturnType<typeof triggers.sendRequestJoinOrg>) {
  const { orgId, callbackSuccess } = payload;
  // Undefined if the request had already been made. The event is then logged without a request ID,
  // and the caller still gets its success callback.
  const response = yield* joinUnlessMember(sendRequestJoinOrgApi, orgId);
  TrackingEvent.logEvent(TRACKING_EVENT.USER_REQUEST_ORGANIZATION_ACCESS, {
    targetOrganizationId: orgId,
    organizationAccessRequestId: response?.data?.sendRequestJoinOrg.requestData?._id,
  });
  callbackSuccess?.();
}

function* joinOrgSaga({ payload }: ReturnType<typeof triggers.joinOrg>) {
  const { orgId, callbackSuccess } = payload;
  const response = yield* joinUnlessMember(joinOrganizationApi, orgId);
  const organization = response?.data?.joinOrganization?.organization;
  // After an earlier join there is no response to take the Zurava from, so `callbackSuccess`
  // doesn't imply that the selection has changed.
  if (organization) yield put(setOrgSelect({ org: toOrgSelect(organization) }));
  callbackSuccess?.();
}

function* acceptInviteSaga({ payload }: ReturnType<typeof triggers.acceptInvite>) {
  yield* joinUnlessMember(acceptInviteApi, payload.orgId);
  payload.callbackSuccess?.();
}

function* getTeamsByOrgUrlSaga({ payload }: ReturnType<typeof triggers.getTeamsByOrgUrl>) {
  const { data } = yield* typedCall(getOrganizationByUrlApi, payload.url);
  const teams = data?.getOrganizationByUrl?.orgData?.teams;
  // An empty list is stored too. Only a response without teams leaves the current ones in place.
  if (teams) yield put(setListTeam(teams));
}

function* getTeamsByIdSaga({ payload }: ReturnType<typeof triggers.getTeamsById>) {
  const { data } = yield* typedCall(getTeamByIdApi, payload.id);
  const team = data?.team;
  if (!team) return;
  yield put(setTeamSelected(team));
  payload.callbackSuccess?.(team);
}

function* hideInformMyDocumentModalSaga({ payload }: ReturnType<typeof triggers.hideInformMyDocumentModal>) {
  // Nothing waits for this result: useMigrationNotice closes the notice and updates the store
  // before it dispatches the action.
  yield* runMutationWithRetry(hideInformMyDocumentModalApi, payload.orgId);
}

/** Checks whether the user has access to the team. */
function* getTeamByIdFromDeeplinkSaga({ payload }: ReturnType<typeof triggers.getTeamByIdFromDeeplink>) {
  try {
    yield* typedCall(getTeamByIdApi, payload.teamId);
    payload.callbackSuccess?.();
  } catch (error) {
    // The error ends here, because the watcher adds no wrapper that would handle it. The caller
    // decides by the code what to show.
    payload.callbackFailure?.(extractError(error).code);
  }
}

/**
 * A new action cancels the saga still running for the previous action of the same type, so the
 * remaining steps of that saga, including its callbacks, are skipped. A mutation already sent can
 * still take effect on the server.
 */
export function* organizationSagas() {
  // Not cancelled on sign-out, because it must call one of its callbacks.
  yield takeLatest(triggers.getOrganization.type, safely(getOrganizationSaga));
  // Has to be inside `withErrorMessage`, so that it sees the error before that wrapper handles it.
  const getByUrl = withFailureCallback(getOrganizationByUrlSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(
    triggers.getOrganizationByUrl,
    withAppLoading(withErrorMessage(getByUrl, { displayAlert: false })),
  );
  // Has no wrappers, because this saga catches its errors and passes their codes to the callback
  // itself.
  yield takeLatestInSession(triggers.setSelectedOrganizationByUrl, setSelectedOrganizationByUrlSaga);
  yield takeLatestInSession(triggers.refreshOrganizationByUrl, refreshOrganizationByUrlSaga);
  yield takeLatestInSession(triggers.getMainOrganizationCanJoin, withLoadingAndErrors(getMainOrganizationCanJoinSaga));
  // The type argument is written out because the saga has no parameter from which the action type
  // could be inferred. The payload is optional here, hence `payload?.`.
  const suggest = withFailureCallback<[ReturnType<typeof triggers.getSuggestedOrgListOfUser>]>(
    getSuggestedOrgListOfUserSaga,
    ({ payload }) => payload?.callbackFailure?.(),
  );
  yield takeLatestInSession(triggers.getSuggestedOrgListOfUser, withLoadingAndErrors(suggest));
  const create = withFailureCallback(createZuravaSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(triggers.createZurava, withLoadingAndErrors(create));
  yield takeLatestInSession(triggers.createOrgStartedDocument, withLoadingAndErrors(createOrgStartedDocumentSaga));
  yield takeLatestInSession(triggers.getUsersSameDomain, withLoadingAndErrors(getUsersSameDomainSaga));
  yield takeLatestInSession(triggers.getGoogleContacts, withLoadingAndErrors(getGoogleContactsSaga));
  yield takeLatestInSession(triggers.sendRequestJoinOrg, withLoadingAndErrors(sendRequestJoinOrgSaga));
  yield takeLatestInSession(triggers.joinOrg, withLoadingAndErrors(joinOrgSaga));
  yield takeLatestInSession(triggers.acceptInvite, withLoadingAndErrors(acceptInviteSaga));
  yield takeLatestInSession(
    triggers.getTeamsByOrgUrl,
    // Sent for live notifications, not by the user.
    withAppLoading(withErrorMessage(getTeamsByOrgUrlSaga, { displayAlert: false })),
  );
  yield takeLatestInSession(triggers.getTeamsById, withLoadingAndErrors(getTeamsByIdSaga));
  yield takeLatestInSession(
    triggers.hideInformMyDocumentModal,
    withErrorMessage(hideInformMyDocumentModalSaga, { displayAlert: false }),
  );
  yield takeLatestInSession(triggers.getTeamByIdFromDeeplink, getTeamByIdFromDeeplinkSaga);
}
