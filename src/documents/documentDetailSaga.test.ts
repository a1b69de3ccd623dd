/*
 * Checks how a document is opened: with its annotations, after a lost connection, with errors from
 * the server, and when the request is overtaken. The tests dispatch `getDocumentDetail` with
 * callbacks and compare the callbacks, alerts, navigation and store with what the error code calls
 * for. Alerts and navigation are mocked, so they are recorded but not carried out.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { signOut } from '@/state/authentication/authenticationSlice';
import { DocType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import type { DocumentData } from '@/state/records';
import { annotationsSagas } from '@/viewer/annotations/annotationsSaga';
import { FakeService, flushPromises, graphqlError, startFeature, waitFor } from '../../jest/featureStore';
import { documentDetailSagas } from './documentDetailSaga';

const service = new FakeService();
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();

const document: DocumentData = { _id: 'a', name: 'a.pdf', mimeType: 'application/pdf', service: 'google' };
/**
 * Builds the stored form of one annotation. The same name serves as its id and inside the XML, so
 * that `inreplyto` can refer to it.
 */
const annotation = (name: string, attributes: string, element = 'text') => ({
  annotationId: name,
  xfdf: `<?xml version="1.0"?><xfdf><add><${element} name="${name}" page="0" ${attributes}/></add><modify/><delete/></xfdf>`,
});
/**
 * `reply` comes before the highlight it belongs to, so threads must not depend on the order of the
 * response. `lost` answers an annotation that doesn't exist and is expected in neither of the
 * objects checked below.
 */
const annotations = [
  annotation('reply', 'inreplyto="highlight" subject="Comment"'),
  annotation('comment', 'subject="Comment"'),
  annotation('highlight', 'subject="Highlight"', 'highlight'),
  annotation('lost', 'inreplyto="gone" subject="Comment"'),
];

beforeEach(() => jest.clearAllMocks());

it('opens a document with its annotations, and replies in their threads', async () => {
  // Both sagas are needed: the detail saga merely requests the annotations by an action, and the
  // success callback waits for the annotations saga.
  const store = await startFeature(documentDetailSagas, annotationsSagas);
  const callBackPermissionSuccess = jest.fn();
  service.respondWith({ document: { document }, getAnnotations: { getAnnotations: annotations } });
  store.dispatch(slice.updateViewerDocument({ viewerId: 'viewer', _id: 'a' }));
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', callBackPermissionSuccess }));
  expect(store.getState().document.loading).toBe(true);
  await flushPromises();
  const { viewer, document: state } = store.getState();
  expect(state).toMatchObject({ loading: false, documentDetail: document });
  expect(Object.keys(viewer.commentsObject)).toEqual(['comment']);
  expect(Object.keys(viewer.normalAnnotationsObject)).toEqual(['highlight']);
  expect(Object.keys(viewer.normalAnnotationsObject.highlight.replyLists)).toEqual(['reply']);
  expect(callBackPermissionSuccess).toHaveBeenCalledWith(document);
});

it('opens a document if only the first request gets no response', async () => {
  const store = await startFeature(documentDetailSagas);
  const callBackFailure = jest.fn();
  // Fails once without a response and then answers, so a single retry is enough.
  const answer = jest.fn().mockRejectedValueOnce(new Error('Network Error')).mockResolvedValue({ document });
  service.respondWith({ document: answer });
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', withoutAnnotations: true, callBackFailure }));
  // The retry may follow a pause, so this waits for the loading flag and not just for pending
  // promises.
  await waitFor(() => !store.getState().document.loading);
  expect(store.getState().document.documentDetail).toEqual(document);
  expect(callBackFailure).not.toHaveBeenCalled();
});

it('does not retry a request for a document after a timeout', async () => {
  const store = await startFeature(documentDetailSagas);
  const callBackFailure = jest.fn();
  const begun = Date.now();
  const clock = jest.spyOn(Date, 'now');
  const answer = jest.fn(async () => {
    // Moves the clock by a minute during the request, so that the failure looks like a timeout. A
    // retry would make the user wait that long again.
    clock.mockReturnValue(begun + 60_000);
    throw new Error('Network Error');
  });
  service.respondWith({ document: answer });
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', withoutAnnotations: true, callBackFailure }));
  await flushPromises();
  // `clearAllMocks` doesn't restore the real clock, so this does, and before the checks, which may
  // throw.
  clock.mockRestore();
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  expect(answer).toHaveBeenCalledTimes(1);
});

// The columns are the error code, the screen to open, the calls of `callBackPermissionFail`, and
// the alerts. The rows cover the three branches of the saga: deleted, no access, and any other
// error.
it.each([
  ['document_has_been_deleted', 'document_not_found', 0, 0],
  ['forbidden_resource', undefined, 1, 0],
  ['no_permission', undefined, 0, 1],
])('reports a document that fails to open with %s', async (code, screen, refusals, alerts) => {
  const store = await startFeature(documentDetailSagas);
  const [callBackPermissionFail, callBackFailure] = [jest.fn(), jest.fn()];
  service.respondWith({ document: graphqlError(code) });
  // Puts the document into a list, to show that only a deletion takes it out again.
  store.dispatch(slice.addDocsListAfterUpload({ docs: [document], docType: DocType.MyDocs }));
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', callBackPermissionFail, callBackFailure }));
  await flushPromises();
  expect(navigate.mock.calls).toEqual(screen ? [[screen]] : []);
  expect(callBackPermissionFail).toHaveBeenCalledTimes(refusals);
  // Expected in each of the three cases, even if the refusal has been reported through the other
  // callback.
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  expect(alert).toHaveBeenCalledTimes(alerts);
  expect(store.getState().document.loading).toBe(false);
  expect(store.getState().document.myDocs.documents).toHaveLength(screen ? 0 : 1);
});

it.each([
  ['another document is requested', slice.getDocumentDetail({ documentId: 'b' })],
  ['the session ends', signOut()],
])('ends the pending request for a document if %s', async (_end, next) => {
  const store = await startFeature(documentDetailSagas);
  const callBackFailure = jest.fn();
  // This promise never settles, so the saga for `a` can end only by being cancelled.
  service.respondWith({ document: () => new Promise(() => {}) });
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', callBackFailure }));
  store.dispatch(next);
  // Checked without waiting, because cancelling runs the saga's `finally` block during the
  // dispatch. The request for `b` has no callback and so can't add to the count.
  expect(callBackFailure).toHaveBeenCalledTimes(1);
});
