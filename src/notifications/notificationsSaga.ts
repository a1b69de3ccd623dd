/*
 * Carries out the notification actions: loads the lists page by page, marks notifications as read,
 * keeps the unread counters current and answers invitations. Each saga calls the API and puts
 * further actions to store the result or to trigger another saga. Lists and counters can also
 * change while a request is running, so first pages and counters are fetched again until the store
 * stayed the same throughout. Marking everything as read lowers the counter before the server
 * answers, whereas a single read mark and the removal of an invitation wait for success.
 */
import { call, put } from 'redux-saga/effects';
import { acceptInviteApi } from '@/organizations/organizationApi';
import { joinUnlessMember } from '@/organizations/organizationSaga';
import { ToastService } from '@/services/dialogs/toastService';
import { extractError } from '@/services/errors/extractError';
import { delay } from '@/services/requestHelpers';
import { runMutation } from '@/services/requests/runMutation';
import { withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import { getMeApi } from '@/session/authenticationApi';
import { updateNotificationStatus, updateNotificationStatusByTab } from '@/state/authentication/authenticationSlice';
import {
  takeEveryInSession,
  takeLatestInSession,
  takeLatestPerItemInSession,
  waitForVerifiedSession,
} from '@/state/authentication/sessionEffects';
import {
  IStateNotificationStatus,
  NotificationFetchType,
  NotificationTabFilterTypes,
} from '@/state/notification/notificationEnums';
import * as slice from '@/state/notification/notificationSlice';
import { getOrganization } from '@/state/organization/organizationSlice';
import type { NotificationData, UserNewNotificationsData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import * as api from './notificationsApi';

/** Debounce delay for new notifications, so that they are counted and listed together. */
export const NOTIFICATION_DEBOUNCE_MS = 150;

/**
 * Passed for loading, single read marks and counters. Marking all as read and answering an
 * invitation keep the default.
 */
const withoutAlert = { displayAlert: false };

/**
 * Returns the stored object itself, because the sagas compare it by identity to notice that the
 * counters were touched.
 */
const readCounters = (state: RootState) => state.authentication.currentUser.notificationStatus;

/**
 * Repeats a request if the data in the store has changed in the meantime. The response may be older than that change
 * and would undo it.
 */
function* fetchUntilUnchanged<Result>(
  read: (state: RootState) => unknown,
  fetchOnce: () => SagaGenerator<Result>,
): SagaGenerator<Result> {
  while (true) {
    // Has to be read inside the loop and before the request, so that every repetition is compared
    // with the state it started from.
    const earlier = yield* typedSelect(read);
    const response = yield* fetchOnce();
    // Compares by identity. The read function must therefore return something held in the store:
    // one that builds a new array or object on each call would never match, and the loop would not
    // end.
    if ((yield* typedSelect(read)) === earlier) return response;
  }
}

type PageRequest = ReturnType<typeof slice.getNotification>;

const isNextPage = ({ payload }: PageRequest) => payload.fetchBehavior === NotificationFetchType.FetchMore;

/**
 * An answer without a page throws, so the shown list isn't replaced by an empty one. Fields
 * missing inside a page get defaults, which make it the last page.
 */
const pageOf = (answer: Awaited<ReturnType<typeof api.getNotificationApi>>, { payload }: PageRequest) => {
  const page = answer.data?.notifications;
  if (!page) throw new Error('No page of notifications');
  return {
    notifications: page.notifications ?? [],
    cursor: page.cursor ?? '',
    hasNextPage: page.hasNextPage ?? false,
    fetchBehavior: payload.fetchBehavior,
    tab: payload.tab,
  };
};

/** Keeps the pages that the user has already loaded when the first page is refreshed in the background. */
function withFollowingPages(page: slice.NotificationBatch, shown: NotificationData[]): slice.NotificationBatch {
  // With n, a, c refreshed and a, c, d, e shown, c is found at index 1, so d and e follow the new
  // page. If the last refreshed entry isn't shown, or the page is empty, nothing connects the two
  // lists and the page is used alone.
  const end = shown.findIndex(({ _id }) => _id === page.notifications.at(-1)?._id);
  const following = end === -1 ? [] : shown.slice(end + 1);
  if (following.length === 0) return page;
  // Leaves out the cursor and hasNextPage of the refreshed page. They describe its end, but the
  // list still ends with the later pages, whose values in the store remain valid.
  const { fetchBehavior, tab, notifications } = page;
  return { fetchBehavior, tab, notifications: [...notifications, ...following] };
}

function* loadFirstPage(request: PageRequest) {
  const { cursor, tab, hideLoading } = request.payload;
  const readList = ({ notification }: RootState) => notification[`${slice.prefixOf(tab)}Notifications`];
  const response = yield* fetchUntilUnchanged(readList, () => typedCall(api.getNotificationApi, cursor, tab));
  const page = pageOf(response, request);
  // Reads the list again after the request, so that the merge uses what is shown now. A load with
  // a visible indicator replaces the list and starts over from the first page.
  yield put(slice.updateNotification(hideLoading ? withFollowingPages(page, yield* typedSelect(readList)) : page));
}

/**
 * Compares cursors, not lists, since a new entry at the top doesn't affect what follows the end.
 * If the request used 'e' and a reload has moved the cursor to 'c', the answer would leave a gap,
 * so it is dropped and the page after 'c' is requested.
 */
function* loadNextPage(request: PageRequest) {
  const { cursor, tab } = request.payload;
  const response = yield* typedCall(api.getNotificationApi, cursor, tab);
  const newest = yield* typedSelect(({ notification }) => notification[`${slice.prefixOf(tab)}Cursor`]);
  // The list was reloaded in the meantime and continues from another cursor.
  const isOutdated = newest !== cursor;
  yield put(
    isOutdated
      ? slice.getNotification({ ...request.payload, cursor: newest })
      : slice.updateNotification(pageOf(response, request)),
  );
}

/**
 * The two kinds of load have separate flags, so fetching a further page doesn't mark the whole
 * list as loading.
 */
const loadNextPageWithLoading = withLoading(slice.setLoadingFetchMore, loadNextPage);
const loadFirstPageWithLoading = withLoading(slice.setLoading, loadFirstPage);

/**
 * Returns the generator of the chosen loader. The hideLoading option matters only for a first
 * page.
 */
function getNotificationSaga(request: PageRequest) {
  if (isNextPage(request)) return loadNextPageWithLoading(request);
  return request.payload.hideLoading ? loadFirstPage(request) : loadFirstPageWithLoading(request);
}

function* markAsReadNotificationSaga({ payload }: ReturnType<typeof slice.markAsReadNotification>) {
  const { notificationIds, tabValue: tab } = payload;
  if (notificationIds.length === 0) return;
  // Has to be taken before the request, as it is compared with the counters afterwards.
  const counted = yield* typedSelect(readCounters);
  yield* runMutation(api.markAsReadNotificationApi, notificationIds);
  yield put(slice.updateIsReadNotification(notificationIds));
  // If new counters have arrived in the meantime, they may already include this change.
  const isRecounted = (yield* typedSelect(readCounters)) !== counted;
  const decrease = { tab, notificationState: IStateNotificationStatus.Decrease };
  // Lowering counters that already include the change would count it twice. With two quick taps,
  // the first one lowers the count and the second one asks the server.
  yield put(isRecounted ? slice.readNotificationList({ tab }) : updateNotificationStatusByTab(decrease));
}

function* markReadAllNotificationSaga() {
  const tab = NotificationTabFilterTypes.General;
  // Resets the counter before the request, so the user sees the effect at once. The catch block
  // has to undo it.
  yield put(updateNotificationStatusByTab({ tab, notificationState: IStateNotificationStatus.Reset }));
  try {
    yield* runMutation(api.markReadAllNotificationApi);
  } catch (error) {
    // Brings back the server's read marks. The reload is silent, so no loading indicator appears
    // and later pages stay in the list.
    yield put(
      slice.getNotification({ cursor: '', fetchBehavior: NotificationFetchType.ReFetch, tab, hideLoading: true }),
    );
    yield put(slice.readNotificationList({ tab }));
    // Rethrown so that the surrounding withErrorMessage still learns of the failure.
    throw error;
  }
}

/**
 * The delay is part of the repeated function. A notification that is counted during the request or
 * the delay changes the counters, and the answer is fetched again instead of overwriting it.
 */
function* storeNewestCounters(fetchOnce: () => SagaGenerator<UserNewNotificationsData | undefined>) {
  const response = yield* fetchUntilUnchanged(readCounters, function* fetchCounters() {
    const counted = yield* fetchOnce();
    // The counters may include notifications that are still being debounced here.
    yield* typedCall(delay, NOTIFICATION_DEBOUNCE_MS);
    return counted;
  });
  // Without counters in the answer, the store keeps its present ones.
  if (response?.notificationStatus) yield put(updateNotificationStatus(response.notificationStatus));
}

const readNotificationListSaga = ({ payload: { tab } }: ReturnType<typeof slice.readNotificationList>) =>
  storeNewestCounters(function* markTabSeen() {
    // If the counters change meanwhile, this mutation is sent again and not just its answer
    // reused.
    return (yield* runMutation(api.readNotificationListApi, tab)).seenNewNotificationsTab;
  });

/** Reads the counters from the user's record, which marks no tab as seen. */
function* renewCountersSaga() {
  // The session check changes the counters, too, so an earlier request would have to be repeated.
  yield* waitForVerifiedSession();
  yield* storeNewestCounters(function* fetchUser() {
    return (yield* typedCall(getMeApi, {})).getMe.user;
  });
}

/** Removes an answered invitation and refetches the counters. */
function* removeInvitation(notificationId: string) {
  const tab = NotificationTabFilterTypes.Invites;
  // Called only after the server has accepted the answer, so a failed one leaves the invitation in
  // the list.
  yield put(slice.removeNotificationById({ tab, notificationId }));
  yield put(slice.readNotificationList({ tab }));
}

/** The counter was lowered when the user answered the invitation. If that fails, the counters are reloaded. */
const withCountersRestored = <Answer>(answer: (action: Answer) => Generator) =>
  function* restoringSaga(action: Answer) {
    try {
      // The call effect waits for the saga to end, so its errors arrive in this catch block.
      yield call(answer, action);
    } catch (error) {
      // Only triggers the reload and doesn't wait for it, so the error is passed on without delay.
      yield put(slice.renewCounters());
      throw error;
    }
  };

function* acceptInviteOrgSaga({ payload }: ReturnType<typeof slice.acceptInviteOrg>) {
  const { orgId, notificationId, callbackSuccess } = payload;
  // If joining throws, none of the following steps run: the invitation stays, and neither the
  // toast nor the callback reports a success.
  yield* joinUnlessMember(acceptInviteApi, orgId);
  yield* removeInvitation(notificationId);
  yield put(getOrganization({}));
  ToastService.success({ msg: 'Request has been accepted' });
  callbackSuccess?.();
}

function* rejectInviteOrgSaga({ payload }: ReturnType<typeof slice.rejectInviteOrg>) {
  // Separates the callback from the payload, because the rest is sent as the input of the
  // mutation.
  const { callbackSuccess, ...input } = payload;
  yield* runMutation(api.rejectInvitationApi, input);
  yield* removeInvitation(input.notificationId);
  ToastService.success({ msg: 'Request has been rejected' });
  callbackSuccess?.();
}

function* getNotificationByIdSaga({ payload }: ReturnType<typeof slice.getNotificationById>) {
  const { notificationId, callbackSuccess, callbackFailure } = payload;
  try {
    // Only the outcome of the request is used. The record isn't stored.
    yield* typedCall(api.getNotificationByIdApi, notificationId);
  } catch (error) {
    callbackFailure?.(extractError(error).statusCode);
    return;
  }
  // Stands outside the try block, so an error thrown by this callback isn't reported as a failed
  // request.
  callbackSuccess?.();
}

export function* notificationSagas() {
  // Tabs load independently, and so do a tab's first and next page: none cancels another.
  const loadOf = (request: PageRequest) => `${request.payload.tab} ${isNextPage(request)}`;
  // Recognises a second request for the same following page, for example when the end of the list
  // is reached twice. An empty cursor never counts as repeated, since a reload of the first page
  // must get through.
  const isRepeated = (earlier: PageRequest, { payload }: PageRequest) =>
    payload.cursor !== '' && payload.cursor === earlier.payload.cursor;
  yield takeLatestPerItemInSession(
    slice.getNotification,
    loadOf,
    withErrorMessage(getNotificationSaga, withoutAlert),
    isRepeated,
  );
  // Each action carries its own ids, so a later tap must not cancel an earlier one. For the
  // counters below, the latest request is enough.
  yield takeEveryInSession(slice.markAsReadNotification, withErrorMessage(markAsReadNotificationSaga, withoutAlert));
  yield takeLatestInSession(slice.markReadAllNotification, withErrorMessage(markReadAllNotificationSaga));
  yield takeLatestInSession(slice.readNotificationList, withErrorMessage(readNotificationListSaga, withoutAlert));
  yield takeLatestInSession(slice.renewCounters, withErrorMessage(renewCountersSaga, withoutAlert));
  // The error message has to be the outer wrapper, as the inner one rethrows after requesting the
  // counters.
  yield takeEveryInSession(slice.acceptInviteOrg, withErrorMessage(withCountersRestored(acceptInviteOrgSaga)));
  yield takeEveryInSession(slice.rejectInviteOrg, withErrorMessage(withCountersRestored(rejectInviteOrgSaga)));
  // Needs no error wrapper, because the saga turns a failed request into a callback.
  yield takeLatestInSession(slice.getNotificationById, getNotificationByIdSaga);
}
