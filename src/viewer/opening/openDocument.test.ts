/*
 * Runs `DocumentOpening` against a fake server and a real store, and checks where it navigates,
 * which alert it shows and what it leaves in the store. Navigation, alerts, file reads and
 * password checks are replaced by mocks. The tests share these mocks, the fake service and the
 * `went` list, which is why `beforeEach` resets them. Most tests go through `open`; those that
 * need the opening object or a prepared store build it themselves.
 */
import { GoogleService } from '@/cloud/googleService';
import { documentDetailSagas } from '@/documents/documentDetailSaga';
import { takePrefetched } from '@/platform/files/prefetchFile';
import { readForPage } from '@/platform/files/readForPage';
import { AlertService } from '@/services/dialogs/alertService';
import { DecryptPDF } from '@/services/nativeModules';
import { setGoogleAuthorize, setOrgSelect, signOut } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { checkPasswordPDF } from '@/upload/checkPasswordPDF';
import { FakeService, graphqlError, startFeature, waitFor } from '../../../jest/featureStore';
import { annotationsSagas } from '../annotations/annotationsSaga';
import type { DocumentLoadingParams } from '../session/openingParams';
import { DocumentOpening } from './openDocument';

// Returns a single byte, since the tests only count the reads and look at their arguments.
jest.mock('@/platform/files/readForPage', () => ({ readForPage: jest.fn(async () => new ArrayBuffer(1)) }));
jest.mock('@/upload/checkPasswordPDF', () => ({ checkPasswordPDF: jest.fn() }));

const service = new FakeService();
/**
 * Navigation in order, as a target and its params. The screen key given to `goBack` and `replace`
 * is dropped, so the tests don't check which screen is left.
 */
const went: unknown[][] = [];
jest.spyOn(NavigationService, 'goBack').mockImplementation(() => void went.push(['back']));
jest.spyOn(NavigationService, 'navigate').mockImplementation((...to) => void went.push(to));
jest.spyOn(NavigationService, 'replace').mockImplementation((_screen, ...to) => void went.push(to));
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
/**
 * Image files contain a readable image unless a test says otherwise.
 */
const isPicture = jest.spyOn(DecryptPDF, 'loadDocumentImage').mockResolvedValue(true);
const checkPassword = jest.mocked(checkPasswordPDF);
const download = jest.spyOn(GoogleService, 'downloadFileFromGoogleDrive');
jest.spyOn(GoogleService, 'getFileInfo').mockRejectedValue(new Error('The drive is busy'));

const stored = {
  _id: 'a',
  name: 'a.pdf',
  mimeType: 'application/pdf',
  service: 's3',
  signedUrl: 'http://s/a',
  roleOfDocument: 'editor',
};
/**
 * The `inreplyto` value is the source of the `parentId` expected in the first test.
 */
const reply = {
  annotationId: 'r',
  xfdf: '<?xml version="1.0"?><xfdf><add><text name="r" page="0" inreplyto="root"/></add></xfdf>',
};

/**
 * The store has to be started first, because the opening dispatches to it. `run()` handles its own
 * errors, so this resolves for failed openings too.
 */
async function open(params: DocumentLoadingParams) {
  const store = await startFeature(documentDetailSagas, annotationsSagas);
  await new DocumentOpening(params).run();
  return store;
}

/**
 * The viewer id is random, so the record is taken by position and not looked up.
 */
const documentIn = (store: Awaited<ReturnType<typeof open>>) =>
  Object.values(store.getState().document.viewerDocuments)[0];

beforeEach(() => {
  // Empties the array in place, because the navigation mocks hold on to this one.
  went.length = 0;
  // Clears the recorded calls but keeps the implementations set above.
  jest.clearAllMocks();
  service.respondWith({ document: { document: stored }, getAnnotations: { getAnnotations: [reply] } });
});

it('opens a stored document by its URL, with the requested thread', async () => {
  const store = await open({ documentId: 'a', defaultAnnotationId: 'r', defaultPassword: 'p', fromEmail: true });
  const params = {
    parentId: 'root',
    roleOfDocument: 'EDITOR',
    passwordProps: 'p',
    defaultAnnotationId: 'r',
    fromEmail: true,
  };
  expect(went).toEqual([['viewer', expect.objectContaining(params)]]);
  // The URL is a web address, so asking for a password is left to the viewer.
  expect(checkPassword).not.toHaveBeenCalled();
  expect(documentIn(store)).toMatchObject({ ...stored, newAnnotations: [reply] });
});

it.each([
  ['on the page that the user saw, wherever it is now', 2, 3, [3]],
  ['on the previous page if that page was deleted', 3, 3, []],
])('reopens a document %s', async (_what, pageNumber, expected, areaPages) => {
  const insertion = { type: 'INSERT_BLANK_PAGE', option: { insertPages: [1] } };
  const removal = { type: 'REMOVE_PAGE', option: { pagesRemove: [4] } };
  // Numbers the changes 5, 6 and 7, all later than revision 4, which the user last saw.
  const pageChanges = [insertion, removal, insertion].map((step, index) => ({ ...step, pageRevision: 5 + index }));
  service.respondWith({ connection: { pageChanges } });
  // The annotations are loaded at revision 6, so only the first insertion and the removal count.
  // Page 2 becomes 3 and stays there. Page 3 becomes 4 and is removed, so page 2 is used in its
  // place and again gives 3. Applying the second insertion as well would give 4.
  service.pageRevision = 6;
  const redactionAreas = [{ pageNumber, boxes: [] }];
  const initialViewState = { pageNumber, pageRevision: 4, top: 0, left: 0, zoom: 1, toolbar: '', redactionAreas };
  await open({ documentId: 'a', initialViewState });
  // `beforeEach` sets only the responses, so the revision would otherwise carry over into later
  // tests.
  service.pageRevision = undefined;
  // The redaction area follows its page to page 3 in the first case. In the second it is dropped
  // along with the deleted page and doesn't move to the previous one.
  const areas = areaPages.map((page) => ({ pageNumber: page }));
  expect(went).toMatchObject([['viewer', { initialViewState: { pageNumber: expected, redactionAreas: areas } }]]);
});

it('selects the workspace in which the server has created a form', async () => {
  const store = await startFeature(documentDetailSagas, annotationsSagas);
  store.dispatch(setOrgSelect({ org: { organization: { _id: 'z', name: 'Z', url: 'z' } } }));
  store.dispatch(setTab(DocumentFilterTypes.Zurava));
  service.respondWith({ document: { document: { ...stored, belongsTo: { type: 'PERSONAL', workspaceId: null } } } });
  await new DocumentOpening({ documentId: 'a' }).run();
  // An ordinary opening leaves the selected workspace alone, even though the document is a
  // personal one. Only the second opening, with `fromTemplateLink`, changes it.
  expect(store.getState().authentication.organizationSelect).toBeDefined();
  await new DocumentOpening({ documentId: 'a', fromTemplateLink: true }).run();
  expect(store.getState().authentication.organizationSelect).toBeUndefined();
  expect(getTab(store.getState())).toBe(DocumentFilterTypes.MyDocument);
});

it('prefetches the file while the annotations load, for one viewer only', async () => {
  service.respondWith({
    // This runs when the annotations are requested, so the check proves that the file was being
    // read before they arrived.
    getAnnotations: () => {
      expect(readForPage).toHaveBeenCalledWith('http://s/a', expect.anything());
      return { getAnnotations: [reply] };
    },
  });
  await open({ documentId: 'a' });
  expect(went).toEqual([['viewer', expect.anything()]]);
  // The first take uses the prefetched file, so the count stays at 1. The second finds nothing
  // left and reads the file again.
  await takePrefetched('http://s/a');
  expect(readForPage).toHaveBeenCalledTimes(1);
  await takePrefetched('http://s/a');
  expect(readForPage).toHaveBeenCalledTimes(2);
});

it('opens a document if only the first request for annotations gets no response', async () => {
  // Used up in order: the first request fails as if the network were down, and the second gets the
  // reply.
  const answers = [new TypeError('Failed to fetch'), { getAnnotations: [reply] }];
  service.respondWith({ getAnnotations: () => answers.shift() });
  const store = await open({ documentId: 'a' });
  expect(documentIn(store).newAnnotations).toEqual([reply]);
});

it('cancels the prefetched file if the viewer does not open', async () => {
  service.respondWith({ getAnnotations: graphqlError('x') });
  await startFeature(documentDetailSagas, annotationsSagas);
  const opening = new DocumentOpening({ documentId: 'a' });
  await opening.run();
  opening.stop();
  // The second argument of the read is its abort signal.
  expect(jest.mocked(readForPage).mock.calls[0][1]?.aborted).toBe(true);
  // The cancelled file must not be handed out, so this take has to read again.
  await takePrefetched('http://s/a');
  expect(readForPage).toHaveBeenCalledTimes(2);
});

it('downloads a cloud file while the annotations load, and cancels it silently if they fail', async () => {
  const store = await startFeature(documentDetailSagas, annotationsSagas);
  const email = 'maya@fernhill.example';
  store.dispatch(setGoogleAuthorize({ accessToken: 't', email }));
  // Holds back the annotations until the given number of downloads has started. If the download
  // began only after the annotations had loaded, each would wait for the other and the test would
  // fail.
  const answerOnceFetched = (count: number, answer: object) => async () => {
    await waitFor(() => download.mock.calls.length === count);
    return answer;
  };
  const file = { status: 200, mimeType: 'application/pdf', filePath: 'file:///a.pdf', size: 9 };
  // The second download fails by itself. That error must not cause an alert of its own.
  download.mockResolvedValueOnce(file).mockRejectedValueOnce(new Error('Network Error'));
  checkPassword.mockResolvedValue({ isUnlockSuccess: true, password: '', localUrl: file.filePath });
  service.respondWith({
    document: { document: { ...stored, service: 'google', remoteId: 'r', remoteEmail: email, signedUrl: null } },
    getAnnotations: answerOnceFetched(1, { getAnnotations: [reply] }),
  });
  await new DocumentOpening({ documentId: 'a' }).run();
  // The store now has the path of the downloaded file in place of the missing URL.
  expect(documentIn(store).signedUrl).toBe(file.filePath);

  service.respondWith({ getAnnotations: answerOnceFetched(2, graphqlError('x')) });
  const opening = new DocumentOpening({ documentId: 'a' });
  await opening.run();
  opening.stop();
  // A single alert for both openings: the one for the annotations that failed.
  expect(alert.mock.calls.map(([{ title }]) => title)).toEqual(['Error']);
  // The finished download was left alone, and the one that belonged to the failed opening was
  // aborted.
  expect(download.mock.calls.map(([, , options]) => options?.signal?.aborted)).toEqual([false, true]);
});

it('treats an image file that contains no image as a PDF', async () => {
  service.respondWith({ document: { document: { ...stored, mimeType: 'image/jpeg' } } });
  isPicture.mockResolvedValueOnce(false);
  const store = await open({ documentId: 'a' });
  expect(documentIn(store).mimeType).toBe('application/pdf');
});

// Each row gives the params, the server's answers, the expected navigation and the alert's title.
// Undefined means that no alert is shown.
it.each([
  ['if there is nothing to open', {}, {}, [['back']], 'Error'],
  [
    'if the document has no URL',
    { documentId: 'a' },
    { document: { document: { ...stored, signedUrl: null } } },
    [['back']],
    'Error',
  ],
  ['if the annotations fail to load', { documentId: 'a' }, { getAnnotations: graphqlError('x') }, [['back']], 'Error'],
  [
    'if the user has no access',
    { documentId: 'a' },
    { document: graphqlError('forbidden_resource') },
    [['request_access_document', { documentId: 'a' }]],
    undefined,
  ],
])('leaves the loading screen %s', async (_case, params, answers, ways, title) => {
  service.respondWith(answers);
  await open(params);
  expect(went).toEqual(ways);
  expect(alert.mock.calls[0]?.[0].title).toBe(title);
});

it('stops opening a document after 30 seconds without a response', async () => {
  await startFeature(documentDetailSagas, annotationsSagas);
  service.respondWith({ getAnnotations: () => new Promise(() => {}) });
  // Switched on after the store has started but before `run()`, so that only the timeout of the
  // opening is under the test's control.
  jest.useFakeTimers();
  const running = new DocumentOpening({ documentId: 'a' }).run();
  await jest.advanceTimersByTimeAsync(30_000);
  // Restored before waiting, so that whatever remains of the run can use real timers.
  jest.useRealTimers();
  await running;
  expect(went).toEqual([['back']]);
  expect(alert.mock.calls[0]?.[0].title).toBe('Error');
});

const MB = 1024 * 1024;

const unlocked = { isUnlockSuccess: true };
const locked = { isUnlockSuccess: false };
const damaged = { isUnlockSuccess: false, isPDFCorrupted: true };

// The first two rows mark the limit: exactly 200 MB opens, and one byte more is rejected. The
// third shows that a guest gets the error screen where a signed-in user gets an alert.
it.each([
  ['200 MB', 'x.pdf', 200 * MB, true, unlocked, 'viewer', undefined],
  ['more than 200 MB', 'x.pdf', 200 * MB + 1, true, unlocked, 'back', 'File size exceeded'],
  ['more than 200 MB for a guest', 'x.pdf', 200 * MB + 1, false, unlocked, 'file_exceeded', undefined],
  ['a PDF that stays locked', 'x.pdf', 1, true, locked, 'back', undefined],
  ['a damaged PDF', 'x.pdf', 1, true, damaged, 'back', 'Cannot open file'],
  ['an office file that stays locked', 'x.docx', 1, true, locked, 'back', 'Cannot open file due to file format'],
])('opens or rejects a shared file: %s', async (_case, name, sizeFile, isSignedIn, check, way, title) => {
  // The fake clock moves on by itself, so the delay before a shared file opens passes without the
  // test advancing it.
  jest.useFakeTimers({ advanceTimers: 50 });
  checkPassword.mockResolvedValue({ ...check, password: 'p', localUrl: '' });
  const store = await startFeature(function* nothing() {});
  if (!isSignedIn) store.dispatch(signOut());
  // The encoded space makes the path differ from the URL, as with real shared files.
  const params = { urlLocal: `file:///a%20b/${name}`, fromShareExtension: true, sizeFile, nameDocument: name };
  await new DocumentOpening(params).run();
  jest.useRealTimers();
  expect(went.map(([to]) => to)).toEqual([way]);
  expect(alert.mock.calls[0]?.[0].title).toBe(title);
  if (way === 'viewer') expect(documentIn(store)).toMatchObject({ name, service: 'device', _id: '' });
});

it('does not navigate after the user has left the loading screen', async () => {
  await startFeature(documentDetailSagas, annotationsSagas);
  // A local URL is needed here, because the password check is skipped for web addresses.
  service.respondWith({ document: { document: { ...stored, signedUrl: 'file:///a.pdf' } } });
  const opening = new DocumentOpening({ documentId: 'a' });
  // The user leaves during the check, and the answer then says that the file is still locked.
  // Without the stop, that answer would lead to going back.
  checkPassword.mockImplementation(async () => {
    opening.stop();
    return { isUnlockSuccess: false, password: '', localUrl: '' };
  });
  await opening.run();
  expect(went).toEqual([]);
});
