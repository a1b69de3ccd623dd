require('react-native-gesture-handler/jestSetup');

jest.mock('react-native-worklets', () => require('react-native-worklets/lib/module/mock'));
jest.mock('react-native-reanimated', () => require('react-native-reanimated/mock'));
jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);
jest.mock('@gorhom/bottom-sheet', () => require('@gorhom/bottom-sheet/mock'));
jest.mock('lottie-react-native', () => 'LottieView');
jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));
jest.mock('@sentry/react-native', () => ({}));
jest.mock('react-native-permissions', () => require('react-native-permissions/mock'));
jest.mock('@react-native-firebase/messaging', () => ({}));
jest.mock('@react-native-google-signin/google-signin', () => ({ GoogleSignin: {} }));
jest.mock('react-native-mmkv', () => require('./mmkvMock'));
jest.mock('expo-crypto', () => ({ getRandomValues: (bytes) => require('node:crypto').randomFillSync(bytes) }));

// Don't send tracking events. Tests can check the mock's calls.
jest.mock('@/platform/telemetry/recorder', () => ({ record: jest.fn() }));

global.WebSocket ??= class WebSocket {};

// React Native's own mock loses its implementation in `restoreAllMocks`. This one follows a mocked `Date.now`.
global.performance.now = () => Date.now();

// React Navigation still uses the deprecated InteractionManager. We can't change that.
const { warn } = console;
console.warn = (...given) => {
  if (!String(given[0]).startsWith('InteractionManager has been deprecated')) warn(...given);
};
