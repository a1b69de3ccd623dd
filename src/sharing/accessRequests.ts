import { call, put } from 'redux-saga/effects';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { ToastService } from '@/services/dialogs/toastService';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { runMutationWithRetry } from '@/services/requests/runMutation';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { getDocumentDetailState, getRequestAccessListState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { NotificationFetchType, NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getNotification, removeNotificationById, renewCounters } from '@/state/notification/notificationSlice';
import { typedSelect } from '@/state/typedEffects';
import { tellNewRole } from './shareEvents';
import { pointOut, withoutPeople } from './shareeLists';
import { endOlderLoads, getShareesDocumentOrgSaga, getShareesDocumentSaga } from './shareeLoads';
import { isShareScreenOpen } from './shareScreens';
import * as api from './sharingApi';

type RequestAnswer = ReturnType<typeof slice.acceptRequestPermission>['payload'];

function recordAnswer(
  eventName: typeof CRASH_LOG_EVENT.ACCEPT_PERMISSION | typeof CRASH_LOG_EVENT.REJECT_PERMISSION,
  payload: RequestAnswer,
) {
  const isAccepted = eventName === CRASH_LOG_EVENT.ACCEPT_PERMISSION;
  const event = isAccepted ? TRACKING_EVENT.ACCEPT_DOCUMENT_PERMISSION : TRACKING_EVENT.REJECT_DOCUMENT_PERMISSION;
  Crashlog.trackEvents({ eventName, eventInfo: JSON.stringify(payload) });
  for (const role of payload.role ?? []) {
    TrackingEvent.logEvent(event, { TavixFileId: payload.documentId, Permission: role.toLowerCase() });
  }
}

/** Answered in the notification centre, a request leaves it at once, and returns when the answer fails. */
const leavingCentre = (answer: (payload: RequestAnswer) => Generator) =>
  function* answerInCentre({ payload }: { payload: RequestAnswer }) {
    const { notificationId } = payload;
    const tab = NotificationTabFilterTypes.Request;
    if (notificationId) yield put(removeNotificationById({ notificationId, tab }));
    try {
      yield call(answer, payload);
    } catch (error) {
      if (notificationId) {
        yield put(getNotification({ cursor: '', fetchBehavior: NotificationFetchType.ReFetch, tab }));
        yield put(renewCounters());
      }
      throw error;
    }
  };

function* showNewSharees({ documentId, requesterIds, isMyOrg, isMyTeam }: RequestAnswer) {
  const { _id, isPersonal } = yield* typedSelect(getDocumentDetailState);
  // Its people would stand in for those of the document whose screen has been opened meanwhile.
  if (_id !== documentId) return;
  if (isShareScreenOpen()) {
    const isShared = !isPersonal && (isMyOrg || isMyTeam);
    // Their lists may not know of this answer yet.
    yield put(endOlderLoads());
    yield call(isShared ? getShareesDocumentOrgSaga : getShareesDocumentSaga, { documentId });
  }
  yield* pointOut(({ id }) => requesterIds.includes(id));
}

export const acceptRequestPermissionSaga = leavingCentre(function* accept(payload) {
  const { documentId, requesterIds, role = [] } = payload;
  recordAnswer(CRASH_LOG_EVENT.ACCEPT_PERMISSION, payload);
  yield* runMutationWithRetry(api.acceptRequestAccessDocumentApi, documentId, requesterIds);
  for (const [place, id] of requesterIds.entries()) tellNewRole(documentId, role[place] ?? '', id);
  yield* showNewSharees(payload);
  ToastService.success({ msg: 'Request has been accepted' });
});

export const rejectRequestPermissionSaga = leavingCentre(function* reject(payload) {
  const { documentId, requesterIds } = payload;
  const { requestAccessList } = yield* typedSelect((state) => state.document);
  recordAnswer(CRASH_LOG_EVENT.REJECT_PERMISSION, payload);
  yield* optimisticUpdate({
    item: `requests of ${requesterIds} for ${documentId}`,
    from: false,
    to: true,
    show: withoutPeople(
      documentId,
      requestAccessList,
      ({ _id }) => requesterIds.includes(_id),
      getRequestAccessListState,
      slice.setRequestAccessList,
    ),
    ask: () => runMutationWithRetry(api.rejectRequestAccessDocumentApi, documentId, requesterIds),
  });
  ToastService.success({ msg: 'Request has been rejected' });
});
