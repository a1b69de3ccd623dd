/*
 * Changes the link setting of a document, requests access to a document and invites people to one.
 * The link setting is changed optimistically: some roles see it at once, while the request is
 * built from what the server holds, and users with the document open are told over the socket. The
 * two other flows answer their caller through onFinished, where the first call counts, because the
 * finally block calls it again with false. For the link setting and for invitations, a lost
 * response leads to a fresh read, since the server may already have acted. The watchers at the end
 * connect these sagas to the slice's actions.
 */
import { call, put } from 'redux-saga/effects';
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { scheduleRatingPrompt } from '@/services/ratingPrompt';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { RejectedError } from '@/services/requests/rejection';
import {
  isResponseLost,
  retryTemporaryFailures,
  runMutation,
  runMutationOnce,
  runMutationWithRetry,
} from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import {
  takeEveryInSession,
  takeLatestInSession,
  takeLatestPerItemInSession,
} from '@/state/authentication/sessionEffects';
import { DocumentLinkType, RoleOfDocument } from '@/state/document/documentEnums';
import { showStoredDocument, updateDocumentDetail } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import * as slice from '@/state/documentPermission/documentPermissionSlice';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { SourceRatingPrompt } from '@/state/rating/ratingSlice';
import type { ShareSetting } from '@/state/records';
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openFromOutside } from '@/ui/openFromOutside';
import { emitRoleChange, trackShared } from './shareEvents';
import { markListsWithNewPeople } from './shareeLists';
import { getShareesDocumentOrgSaga, getShareesDocumentSaga } from './shareesSaga';
import { selectSharedDocument } from './shareView';
import {
  mutationShareDocument,
  queryGetShareesDocument,
  queryGetShareesOrgDocument,
  requestAccessDocumentApi,
  updateShareSettingApi,
} from './sharingApi';
import { asMember, asPerson } from './sharingRules';
import { readLinkSetting } from './sharingVocabulary';

/**
 * The element type includes undefined so that a missing role can be looked up too; it matches
 * nothing. The role is upper-cased before the lookup.
 */
const sharingRoles: (string | undefined)[] = [RoleOfDocument.OWNER, RoleOfDocument.SHARER];

/** Notifies users who have the document open that the link is now restricted or has another permission. */
function emitSettingChange(documentId: string, confirmed: ShareSetting, earlier: ShareSetting | undefined) {
  // Tested first because a restricted link is announced whatever its permission is. Without an
  // earlier setting, any defined permission counts as changed in the other branch.
  if (confirmed.linkType === DocumentLinkType.Invited) {
    socket.emit(SocketEvent.CHANGE_SHARE_SETTING, { documentId, invited: true });
  } else if (confirmed.permission !== earlier?.permission) {
    socket.emit(SocketEvent.CHANGE_SHARE_SETTING, { documentId, role: confirmed.permission });
  }
}

/** The server only accepts the whole setting, so the change is applied to what it holds at this moment. */
function* requestSettingChange(documentId: string, change: ShareSetting) {
  // Declared outside the retried generator so that its value outlives a failed attempt.
  let earlier: ShareSetting | undefined;
  const confirmed = yield* retryTemporaryFailures(function* changeStoredSetting(): SagaGenerator<ShareSetting> {
    const { data } = yield* typedCall(queryGetDocumentDetail, documentId);
    const stored = data?.document.shareSetting;
    // Keeps the first setting that was read. Suppose the permission goes from A to B and the
    // response is lost: a retry reads B, but earlier is still A, so emitSettingChange sees the
    // difference and sends the event.
    earlier ??= stored;
    // The change is spread last and wins; fields it leaves out keep the server's values. Because
    // each attempt reads the setting again, a retry doesn't write back fields from an outdated
    // copy.
    const wanted = { ...readLinkSetting(stored), ...change };
    const { updateShareSetting: answer } = yield* runMutation(updateShareSettingApi, { documentId, ...wanted });
    // An answer with another link type counts as a rejection, so it is neither returned as
    // confirmed nor announced.
    if (answer.linkType !== wanted.linkType) throw new RejectedError();
    return answer;
  });
  // Stays outside the retried part, so that several attempts still lead to at most one event.
  emitSettingChange(documentId, confirmed, earlier);
  return confirmed;
}

function* updateSharingSettingSaga({ payload }: ReturnType<typeof slice.updateSharingSetting>) {
  // Takes the callback out, so that change holds just the setting's fields when it is merged into
  // the state and the request.
  const { documentId, callbackSuccess, ...change } = payload;
  const { shareSetting: earlier, roleOfDocument } = yield* selectSharedDocument(documentId);
  const wanted: ShareSetting = { ...earlier, ...change };
  // Managers of the Zurava or team who aren't sharers see the change only after the server has confirmed it.
  const isShownAtOnce = sharingRoles.includes(roleOfDocument?.toUpperCase());
  yield* optimisticUpdate({
    item: `link of ${documentId}`,
    from: earlier,
    to: wanted,
    // Compares by reference: for other roles, the wanted object itself is held back, while the
    // server's answer is a different object and gets through. Copying wanted on the way here would
    // defeat the check.
    *show(setting) {
      if (isShownAtOnce || setting !== wanted)
        yield put(updateDocumentDetail({ _id: documentId, shareSetting: setting }));
    },
    // Passes the change rather than wanted, because wanted is based on the store, which may be
    // older than the server's setting.
    mutate: () => requestSettingChange(documentId, change),
    readConfirmed: (confirmed) => confirmed,
  });
  ToastService.success({ msg: 'Permission updated' });
  callbackSuccess?.();
}

function* readSharingSettingSaga({ payload: { documentId } }: { payload: { documentId: string } }) {
  const { data } = yield* typedCall(queryGetDocumentDetail, documentId);
  // The requested ID is written last, so the store receives it whatever the response contains.
  // Without data, the stored document stays as it is.
  if (data) yield put(showStoredDocument({ ...data.document, _id: documentId }));
}

/** If the response is lost, the server may still have made the change. Reload the setting to find out. */
function* changeSetting(action: ReturnType<typeof slice.updateSharingSetting>) {
  try {
    yield call(updateSharingSettingSaga, action);
  } catch (error) {
    if (isResponseLost(error)) yield* readSharingSettingSaga(action);
    // Thrown again after the reload so that withErrorMessage still gets to handle the failure.
    throw error;
  }
}

/** Returns the screen that requests access to this document if it is still open. */
const findPageOf = (documentId: string) =>
  NavigationService.getRouteStack()?.routes.findLast(
    ({ name, params }) =>
      name === RouteName.REQUEST_ACCESS_DOCUMENT && (params as { documentId?: string }).documentId === documentId,
  )?.key as ScreenKey | undefined;

const showRequestSent = () => ToastService.success({ msg: 'Request has been sent' });

/**
 * Replaces the route with the given key, which findPageOf took from the stack, so the request
 * screen is found even if it isn't the current one.
 */
function* leaveRequestScreen(screen: ScreenKey, documentId: string) {
  const { showRequest } = yield* typedCall(checkRequestPermissionNotification);
  const name = showRequest ? RouteName.REQUEST_NOTI_PERMISSION : RouteName.REQUEST_SENT_DOCUMENT;
  NavigationService.replace(screen, name, { documentId });
}

/** Returns true if there is no need to send the request again. */
function showRequestFailed(error: unknown, documentId: string) {
  const { code, message } = extractError(error);
  switch (code) {
    case ERROR_CODE.UNPROCESSABLE_ERROR:
      NavigationService.goBack(findPageOf(documentId));
      handleError({ error, customMessage: 'Document not found' });
      return false;
    case ERROR_CODE.REQUEST_ACCESS_ALREADY_SENT:
      showRequestSent();
      // The server already has a request, so the user sees the same message as after a success and
      // the caller may treat the request as sent.
      return true;
    case ERROR_CODE.ALREADY_HAVE_PERMISSION:
      AlertService.show({
        title: 'Your permission has been updated',
        content: message,
        image: ImageAssets.TOAST_INFO,
        labelButtonNo: 'Ok',
        onPressNo: () => void openFromOutside(RouteName.DOCUMENT_LOADING, { documentId }),
      });
      return true;
    default:
      handleError({ error });
      return false;
  }
}

function* requestAccessDocumentSaga({ payload }: ReturnType<typeof slice.requestAccessDocument>) {
  // The caller's callback is kept out of the request. On a normal run it is called twice, for
  // example with true and then with false from the finally block, so the caller must keep the
  // first answer.
  const { onFinished, ...request } = payload;
  yield put(slice.documentPermissionStart());
  try {
    yield* runMutationWithRetry(requestAccessDocumentApi, request);
    yield put(slice.documentPermissionSuccess());
    onFinished?.(true);
    // Looked up after the response, because the user may have left the screen while waiting. In
    // that case a toast replaces the navigation.
    const screen = findPageOf(request.documentId);
    if (screen) yield* leaveRequestScreen(screen, request.documentId);
    else showRequestSent();
  } catch (error) {
    yield put(slice.documentPermissionFail(extractError(error)));
    const isSettled = showRequestFailed(error, request.documentId);
    onFinished?.(isSettled);
  } finally {
    // Also runs if a sign-out or a newer request has cancelled this saga. Otherwise, the caller has its answer already.
    onFinished?.(false);
  }
}

type Invitation = ReturnType<typeof slice.addUserToDocument>['payload'];

/** Checked before an invitation is sent again, so that people don't get two emails. */
function* areInvited({ documentId, emails, role }: Invitation, document: DocumentDetail): SagaGenerator<boolean> {
  const readPeople = document.isPersonal ? queryGetShareesDocument : queryGetShareesOrgDocument;
  const { internalShareList, internalMemberPayload } = yield* typedCall(readPeople, documentId);
  const invited = (internalShareList?.sharees ?? []).map(asPerson);
  const people = [...invited, ...(internalMemberPayload?.members ?? []).map(asMember)];
  // Later entries overwrite earlier ones, so for an email in both lists the member's role counts.
  // Keys are in lower case because the typed address may differ in case from the stored one.
  const held = new Map(people.map((person) => [person.email.toLowerCase(), person.role]));
  // One missing person or one different role makes the result false. The held role is compared as
  // it is, so asPerson and asMember have to supply it in lower case.
  return emails.every((email) => held.get(email.toLowerCase()) === role.toLowerCase());
}

function* sendInvitation(invitation: Invitation) {
  const { documentId, emails, message, role, users = [] } = invitation;
  const document = yield* selectSharedDocument(documentId);
  yield* runMutationOnce(
    () => runMutation(mutationShareDocument, { documentId, emails, message, role }),
    () => areInvited(invitation, document),
  );
  // Goes through users rather than emails, because the live update and the tracking need an _id.
  // Without users, the invitation is sent but no event follows.
  for (const { _id } of users) {
    emitRoleChange(documentId, role, _id);
    trackShared(document, _id, role);
  }
  NavigationService.leave(RouteName.ADD_SHARE_USER);
  ToastService.success({ msg: `Shared with ${emails.length} recipient${emails.length > 1 ? 's' : ''}` });
}

function* showInvited({ documentId, emails }: Invitation) {
  const { _id, isPersonal } = yield* selectSharedDocument(documentId);
  // Without this check, a missing document would have no isPersonal either and the organization's
  // lists would be loaded.
  if (!_id) return;
  // Waits for the reload, so that the new people are in the lists before these are marked.
  yield call(isPersonal ? getShareesDocumentSaga : getShareesDocumentOrgSaga, { documentId });
  yield* markListsWithNewPeople(({ email }) => emails.includes(email));
}

function showInvitationFailed(error: unknown) {
  const image = ImageAssets.TOAST_WARNING;
  if (extractError(error).code !== ERROR_CODE.NO_PERMISSION) {
    handleError({ error, image });
    return;
  }
  ConfirmModalService.show({
    image,
    title: 'Permission denied',
    content: 'Your permission may have been changed.',
    labelButtonYes: 'Got It',
  });
}

function* addUserToDocumentSaga({ payload }: ReturnType<typeof slice.addUserToDocument>) {
  try {
    // With no emails, nothing is sent, but the caller still gets true and the lists are reloaded.
    if (payload.emails.length > 0) yield* sendInvitation(payload);
    // Answers before the reload, so the caller doesn't have to wait for the lists.
    payload.onFinished?.(true);
    yield* showInvited(payload);
    scheduleRatingPrompt(SourceRatingPrompt.SHARE);
  } catch (error) {
    showInvitationFailed(error);
  } finally {
    // Also runs if a sign-out has cancelled this saga. After a success, the caller has its answer already.
    payload.onFinished?.(false);
  }
}

export function* documentPermissionSagas() {
  // Takes every action, so a second change doesn't cancel the first, which may already have
  // reached the server.
  yield takeEveryInSession(
    slice.updateSharingSetting,
    withLoading(slice.setLoadingDocumentPermission, withErrorMessage(changeSetting)),
  );
  yield takeLatestInSession(
    slice.readSharingSetting,
    withErrorMessage(readSharingSettingSaga, { displayAlert: false }),
  );
  // Grouped by document: a newer request replaces a running one for the same document, while
  // requests for other documents continue.
  yield takeLatestPerItemInSession(
    slice.requestAccessDocument,
    ({ payload }) => payload.documentId,
    requestAccessDocumentSaga,
  );
  yield takeLatestInSession(slice.addUserToDocument, withAppLoading(addUserToDocumentSaga));
}
