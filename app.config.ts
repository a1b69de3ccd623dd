import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';

// Push messages and remote configuration need the deployment's own project files.
const { GOOGLE_SERVICES_JSON, GOOGLE_SERVICES_PLIST } = process.env;
const hasFirebase = Boolean(GOOGLE_SERVICES_JSON && GOOGLE_SERVICES_PLIST);

/** Read by src/platform/secrets.ts. Never set them for a browser build: whatever a page holds, its visitors can read. */
const secretNames = [
  'SENTRY_DSN',
  'IOS_GOOGLE_CLIENT_ID',
  'ANDROID_GOOGLE_CLIENT_ID',
  'DROPBOX_APP_KEY',
  'DROPBOX_APP_CLIENT_SECRET',
  'PINPOINT_REGION',
  'IDENTITY_POOL_ID',
  'PINPOINT_APP_ID',
  'STORAGE_KEY',
];
const secrets = Object.fromEntries(secretNames.map((name) => [name, process.env[`TAVIX_SECRET_${name}`]]));

const config: ExpoConfig = {
  name: 'Tavix',
  slug: 'tavix-mobile',
  scheme: 'tavix',
  version,
  orientation: 'default',
  userInterfaceStyle: 'light',
  icon: './src/assets/launch/icon.png',
  ios: { supportsTablet: true, bundleIdentifier: 'com.tavix.mobile', googleServicesFile: GOOGLE_SERVICES_PLIST },
  android: {
    package: 'com.tavix.mobile',
    googleServicesFile: GOOGLE_SERVICES_JSON,
    adaptiveIcon: { foregroundImage: './src/assets/launch/icon-foreground.png', backgroundColor: '#e34863' },
  },
  extra: { secrets },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ...(hasFirebase ? ['@react-native-firebase/app', '@react-native-firebase/messaging'] : []),
    [
      'expo-image-picker',
      {
        photosPermission: 'Choose your profile picture and what you attach to your feedback.',
        microphonePermission: false,
      },
    ],
    ['expo-splash-screen', { image: './src/assets/launch/splash.png', imageWidth: 96, backgroundColor: '#ffffff' }],
  ],
};

export default config;
