/**
 * Runs the app's tracking services against mocked vendor packages and compares the calls that
 * reach those packages. The mocks append to one shared list, which is emptied before each case, so
 * a case sees only its own calls. Jest moves `jest.mock` above the other code and lets its
 * factories use outer variables only if their names start with "mock".
 */
const mockTold: unknown[][] = [];

/** Mocks a package and records every call by its name. */
const mockPackage = (name: string, answers: Record<string, unknown> = {}) =>
  new Proxy(answers, {
    // Reading a property gives a function, whatever its name, so the mocks needn't list the
    // methods of a package.
    get:
      (known, method) =>
      (...given: unknown[]) => {
        // Prepared answers are returned without being recorded: `getAnalytics()` gives 'instance'
        // and leaves no entry.
        if (String(method) in known) return known[String(method)];
        // Drops the handle, so `logEvent('instance', 'screen_view')` is recorded as
        // `['analytics.logEvent', 'screen_view']`.
        mockTold.push([`${name}.${String(method)}`, ...given.filter((value) => value !== 'instance')]);
      },
  });

// Only linked services load their package; the others would fall back to the recording telemetry.
jest.mock('../settings/linkedServices', () => ({ linkedServices: ['firebase', 'braze', 'facebook', 'replay'] }));
jest.mock('@react-native-firebase/analytics', () => mockPackage('analytics', { getAnalytics: 'instance' }));
jest.mock('@react-native-firebase/crashlytics', () => mockPackage('crashlytics', { getCrashlytics: 'instance' }));
// `__esModule` makes a default import resolve to the mock itself instead of the object around it.
jest.mock('@braze/react-native-sdk', () => ({ __esModule: true, default: mockPackage('braze') }));
jest.mock('react-native-fbsdk-next', () => ({ Settings: mockPackage('facebook') }));
jest.mock('@logrocket/react-native', () => ({ __esModule: true, default: mockPackage('replay') }));

// Required here, after the mocks: these modules load the packages as soon as they are imported.
const { Crashlog, Crashlytics }: typeof import('@/services/errors/crashlog') = require('@/services/errors/crashlog');
const {
  LogRocketService,
}: typeof import('@/services/tracking/sessionReplay') = require('@/services/tracking/sessionReplay');
const {
  Analytics,
  Braze,
  Facebook,
}: typeof import('@/services/tracking/trackingSinks') = require('@/services/tracking/trackingSinks');

/**
 * The name has three parts to show the split: the first word is the first name, and the rest,
 * "King Byron", the last name.
 */
const person = { _id: '1', email: 'ada@a.example', name: 'Ada King Byron' };

test.each<[string, () => unknown, unknown[][]]>([
  [
    'a user signs in',
    () => Crashlytics.logIn(person),
    [
      ['crashlytics.setUserId', '1'],
      ['crashlytics.setAttributes', { email: 'ada@a.example', name: 'Ada King Byron' }],
    ],
  ],
  [
    'the engagement service receives the name',
    () => Braze.login(person),
    [
      ['braze.changeUser', '1'],
      ['braze.setEmail', 'ada@a.example'],
      ['braze.setFirstName', 'Ada'],
      ['braze.setLastName', 'King Byron'],
    ],
  ],
  [
    'a step is logged',
    () => Crashlog.trackEvents({ eventName: 'open_document', eventInfo: '{"token":"eyJhbGci.eyJzdWIi.c2ln"}' }),
    [['crashlytics.log', 'open_document: {"token":"…"}']],
  ],
  [
    'an error is reported',
    () => Crashlog.reportError(new Error('No answer from https://a.example/?code=77&page=2')),
    [['crashlytics.recordError', new Error('No answer from https://a.example/?code=…&page=2')]],
  ],
  [
    'a screen opens',
    () => Analytics.logScreen('home'),
    [['analytics.logEvent', 'screen_view', { screen_name: 'home', screen_class: 'home' }]],
  ],
  [
    'an event is tracked',
    () => {
      // Each service gets a secret under a different field name. All three names match the pattern
      // in `maskSecrets`, so their values become empty while `flow` passes unchanged.
      Analytics.logEvent({ key: 'pdfOpen', value: { flow: 'direct', password: 'x' } });
      Braze.logEvent('pdfOpen', { flow: 'direct', accessToken: 'x' });
      LogRocketService.track({ eventName: 'pdfOpen', attributes: { flow: 'direct', 'x-mb': 'x' } });
    },
    [
      ['analytics.logEvent', 'pdfOpen', { flow: 'direct', password: '' }],
      ['braze.logCustomEvent', 'pdf_open_pinpoint', { flow: 'direct', accessToken: '' }],
      ['replay.track', 'pdfOpen', { flow: 'direct', 'x-mb': '' }],
    ],
  ],
  ['advertising starts', () => Facebook.init(), [['facebook.initializeSDK']]],
])('sends the expected data without secrets when %s', async (_what, act, told) => {
  // Emptied in place, because the mocks hold on to this very array.
  mockTold.length = 0;
  await act();
  // Compares the whole list, so an additional call or a different order fails too.
  expect(mockTold).toEqual(told);
});
