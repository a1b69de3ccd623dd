import { AlertService } from '@/services/dialogs/alertService';
import { DocType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import type { DocumentData } from '@/state/records';
import { uploadToServer } from '@/upload/uploadToServer';
import { FakeService, refusal, settle, startFeature } from '../../jest/featureStore';
import { documentDetailSagas } from './documentDetailSaga';

jest.mock('@/upload/uploadToServer', () => ({ uploadToServer: jest.fn() }));

const service = new FakeService();
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const goBack = jest.spyOn(NavigationService, 'goBack').mockImplementation();
const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();

const document: DocumentData = { _id: 'a', name: 'a.pdf', mimeType: 'application/pdf', service: 'google' };
const annotation = (name: string, attributes: string, element = 'text') => ({
  annotationId: name,
  xfdf: `<?xml version="1.0"?><xfdf><add><${element} name="${name}" page="0" ${attributes}/></add><modify/><delete/></xfdf>`,
});
const annotations = [
  annotation('reply', 'inreplyto="mark" subject="Comment"'),
  annotation('comment', 'subject="Comment"'),
  annotation('mark', 'subject="Highlight"', 'highlight'),
  annotation('lost', 'inreplyto="gone" subject="Comment"'),
];

beforeEach(() => jest.clearAllMocks());

it('opens a document with its comments and marks, replies with what they answer', async () => {
  const store = await startFeature(documentDetailSagas);
  const callBackPermissionSuccess = jest.fn();
  service.answer({ document: { document }, getAnnotations: { getAnnotations: annotations } });
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', callBackPermissionSuccess }));
  expect(store.getState().document.loading).toBe(true);
  await settle();
  const { viewer, document: state } = store.getState();
  expect(state).toMatchObject({ loading: false, documentDetail: document });
  expect(Object.keys(viewer.commentsObject)).toEqual(['comment']);
  expect(Object.keys(viewer.normalAnnotationsObject)).toEqual(['mark']);
  expect(Object.keys(viewer.normalAnnotationsObject.mark.replyLists)).toEqual(['reply']);
  expect(callBackPermissionSuccess).toHaveBeenCalledWith(document);
});

it('keeps annotations away from a document that was opened meanwhile', async () => {
  const store = await startFeature(documentDetailSagas);
  const callbackSuccess = jest.fn();
  service.answer({ getAnnotations: { getAnnotations: annotations } });
  store.dispatch(slice.setDocumentDetail({ _id: 'b' }));
  store.dispatch(slice.getNewAnnotationsByDocumentId({ documentId: 'a', callbackSuccess }));
  await settle();
  expect(store.getState().document.documentDetail).toEqual({ _id: 'b' });
  expect(callbackSuccess).toHaveBeenCalledWith(annotations);
});

it.each([
  ['document_has_been_deleted', 'document_not_found', 0, 0],
  ['forbidden_resource', undefined, 1, 0],
  ['no_permission', undefined, 0, 1],
])('tells of a document that fails with %s', async (code, screen, refusals, alerts) => {
  const store = await startFeature(documentDetailSagas);
  const [callBackPermissionFail, callBackFailure] = [jest.fn(), jest.fn()];
  service.answer({ document: refusal(code) });
  store.dispatch(slice.addDocsListAfterUpload({ docs: [document], docType: DocType.MyDocs }));
  store.dispatch(slice.getDocumentDetail({ documentId: 'a', callBackPermissionFail, callBackFailure }));
  await settle();
  expect(navigate.mock.calls).toEqual(screen ? [[screen]] : []);
  expect(goBack).toHaveBeenCalledTimes(screen ? 1 : 0);
  expect(callBackPermissionFail).toHaveBeenCalledTimes(refusals);
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  expect(alert).toHaveBeenCalledTimes(alerts);
  expect(store.getState().document.loading).toBe(false);
  expect(store.getState().document.myDocs.documents).toHaveLength(screen ? 0 : 1);
});

const uploaded = { status: 201, data: { data: { uploadDocumentToPersonal: { _id: 'a', name: 'a.pdf', size: 9 } } } };

it.each([
  ['stored', uploaded, 's3', 1],
  ['refused', { status: 200, data: { errors: [{ message: 'No', extensions: { code: 'x' } }] } }, 'google', 0],
  ['failed', { status: 500, data: {} }, 'google', 0],
])("believes that the open document's file is %s", async (_outcome, answer, expected, successes) => {
  const store = await startFeature(documentDetailSagas);
  jest.mocked(uploadToServer).mockResolvedValue(answer);
  const [callbackSuccess, callbackFailure] = [jest.fn(), jest.fn()];
  store.dispatch(slice.setDocumentDetail({ ...document, imageSignedUrls: { stamp: 'address' } }));
  store.dispatch(slice.uploadFileToServer({ uri: '/tmp/a.pdf', callbackSuccess, callbackFailure }));
  await settle();
  expect(uploadToServer).toHaveBeenCalledWith(
    expect.objectContaining({
      documentId: 'a',
      clientId: 'me',
      file: expect.objectContaining({ uri: 'file:///tmp/a.pdf' }),
    }),
  );
  expect(store.getState().document.documentDetail).toMatchObject({
    service: expected,
    imageSignedUrls: { stamp: 'address' },
  });
  expect([callbackSuccess, callbackFailure].map(({ mock }) => mock.calls.length)).toEqual([successes, 1 - successes]);
});

it('takes refused bookmarks back', async () => {
  const store = await startFeature(documentDetailSagas);
  const bookmarks = JSON.stringify([{ page: 1, bookmark: [{ email: 'you', message: 'Start' }] }]);
  const callBackFailure = jest.fn();
  const change = { email: 'me', page: 1, message: 'Mine' };
  service.answer({ updateBookmarks: refusal('bad_request') });
  store.dispatch(slice.setDocumentDetail({ ...document, bookmarks }));
  store.dispatch(slice.updateBookmarks({ documentId: 'a', bookmarks: [change], callBackFailure }));
  expect(store.getState().document.documentDetail.bookmarks).toContain('Mine');
  await settle();
  expect(store.getState().document.documentDetail.bookmarks).toBe(bookmarks);
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  expect(service.asked('updateBookmarks')).toEqual([
    { input: { documentId: 'a', bookmarks: [{ page: 1, message: 'Mine' }] } },
  ]);
});
