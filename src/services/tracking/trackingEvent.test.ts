import { record } from '@/platform/telemetry/recorder';
import { initialState as authentication } from '@/state/authentication/authenticationSlice';
import { initialState as documentUpload } from '@/state/documentUpload/documentUploadSlice';
import type { RootState } from '@/state/rootReducer';
import { setStoreAccess } from '../storeAccess';
import { TRACKING_EVENT } from './trackingConstants';
import { TrackingEvent } from './trackingEvent';

const recorded = record as jest.Mock;

const hold = (session = {}, upload = {}) =>
  setStoreAccess({
    getState: () =>
      ({
        authentication: { ...authentication, ...session },
        documentUpload: { ...documentUpload, ...upload },
      }) as RootState,
    dispatch: jest.fn(),
  });

const names = () => recorded.mock.calls.map(([source, name]) => `${source} ${name}`);
const lastAttributes = () => recorded.mock.lastCall?.[2];

beforeEach(() => {
  recorded.mockClear();
  hold();
});

test('sends an event to the services in a fixed order, with the user and the Zurava', async () => {
  await TrackingEvent.logEvent(TRACKING_EVENT.DELETE_DOCUMENT, { TavixFileId: 'd' });
  expect(names()).toEqual([
    'pinpoint DeleteDocument',
    'firebase DeleteDocument',
    'braze delete_document_pinpoint',
    'logrocket DeleteDocument',
  ]);
  expect(lastAttributes()).toMatchObject({
    TavixFileId: 'd',
    TavixUserId: 'null',
    organizationId: 'null',
    signInMethod: 'null',
    isPopularDomain: 'null',
  });
});

test('names the selected Zurava, not the last used one', async () => {
  hold({ organizationSelect: { organization: { _id: 'selected', payment: { customerRemoteId: 'payer' } } } });
  const user = { _id: 'u', loginService: 'GOOGLE', lastAccessedOrg: { _id: 'last' } };
  await TrackingEvent.logEvent(TRACKING_EVENT.USER_SIGN_IN, {}, user);
  expect(lastAttributes()).toMatchObject({
    organizationId: 'selected',
    StripeCustomerId: 'payer',
    TavixUserId: 'u',
    signInMethod: 'google',
    isPopularDomain: 'false',
    flow: 'direct',
  });
});

test('joins the events of one shared file, and sends no clicks to the engagement service', async () => {
  hold({}, { eventId: 'e', shareExtensionFileWaitingLogin: {} });
  const click = { elementName: 'signIn', elementValue: 'Sign in', tagName: 'BUTTON' };
  await TrackingEvent.logEventClick({ ...click, elementPurpose: 'Prompt users to sign in from Viewer banner' });
  expect(lastAttributes()).toMatchObject({ flow: 'open with tavix', eventId: 'e' });
  expect(names()).not.toContainEqual(expect.stringContaining('braze'));
});

test.each([
  ['dazidudovod.shareextension://dataUrl=x', 'open with tavix'],
  ['file:///tmp/a.PDF', 'open with tavix'],
  ['file:///tmp/a.Pdf', 'deeplink'],
  ['https://tavix.example/open-form/7', 'templates library'],
  ['', 'all'],
])('names the flow of an app start by "%s": "%s"', async (url, flow) => {
  await TrackingEvent.logAppOpen('all', url);
  expect(lastAttributes()).toMatchObject({ flow });
});
