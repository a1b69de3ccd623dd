import { readFileSync } from 'node:fs';
import type { ExpoConfig } from 'expo/config';
import { checkBuildSettings, isForDevelopers } from './native/checkBuildSettings';
import { linkFilters } from './native/linkFilters';
import { namedServices } from './native/outsideServices';
import { checkSettingsFingerprint, withSettingsFingerprint } from './native/settingsFingerprint';
import { withIncomingIntents } from './native/withIncomingIntents';
import { withLinking } from './native/withLinking';
import { withNotificationIcon } from './native/withNotificationIcon';
import { withoutBackup } from './native/withoutBackup';
import { version } from './package.json';

// Push messages and remote configuration need the deployment's own Firebase project files.
const { GOOGLE_SERVICES_JSON, GOOGLE_SERVICES_PLIST, FACEBOOK_APP_ID, FACEBOOK_CLIENT_TOKEN, BRANCH_KEY } = process.env;
/** The app stores accept each build number only once. */
const BUILD_NUMBER = process.env.BUILD_NUMBER || '1';
const hasFirebase = namedServices.includes('firebase');
const firebasePods = ['RNFBApp', 'RNFBMessaging', 'RNFBRemoteConfig', 'RNFBAnalytics', 'RNFBCrashlytics'];

/** Read by src/platform/settings/secrets.ts. Never set them for a browser build, because visitors could read them. */
const secretNames = [
  'SENTRY_DSN',
  'IOS_GOOGLE_APP_CLIENT_ID',
  'IOS_GOOGLE_CLIENT_ID',
  'ANDROID_GOOGLE_CLIENT_ID',
  'DROPBOX_APP_KEY',
  'DROPBOX_APP_CLIENT_SECRET',
  'PINPOINT_REGION',
  'IDENTITY_POOL_ID',
  'PINPOINT_APP_ID',
  'BRAZE_ANDROID_KEY',
  'BRAZE_IOS_KEY',
  'BRAZE_ENDPOINT',
  'STORAGE_KEY',
];
const secrets = Object.fromEntries(secretNames.map((name) => [name, process.env[`TAVIX_SECRET_${name}`]]));

// Browser builds read this file as well, but contain nothing that needs protection.
if (!process.env.TAVIX_BROWSER_BUILD) {
  checkSettingsFingerprint(process.cwd(), process.env);
  checkBuildSettings(process.env);
}

const scheme = (url = 'tavix') => url.split(':')[0];
const schemes = new Set([
  'tavix',
  scheme(process.env.EXPO_PUBLIC_URI_PREFIX_APP_AUTH),
  scheme(process.env.EXPO_PUBLIC_DROPBOX_REDIRECT_URI),
]);

/** Types of files that the user can share with the app or open in it. */
const openableTypes = ['application/pdf', 'image/png', 'image/jpeg'];

/** On iOS, Google's sign-in page returns to the app by this URL scheme: the client ID with its parts reversed. */
const googleClient = process.env.TAVIX_SECRET_IOS_GOOGLE_APP_CLIENT_ID;
const googleUrlScheme = googleClient?.split('.').reverse().join('.');

const notification = { icon: './src/assets/launch/notification.png', color: '#e34863' };

/** On Android, Braze sends its messages through Firebase, which requires this sender ID. */
const googleSender = () => JSON.parse(readFileSync(String(GOOGLE_SERVICES_JSON), 'utf8')).project_info.project_number;

/** The packages of these services require Android 7.1. */
const needsNewerAndroid = namedServices.includes('replay') || namedServices.includes('braze');

/** Config plugins of the third-party services that this build uses. */
const servicePlugins: Record<string, NonNullable<ExpoConfig['plugins']>> = {
  firebase: [
    // Firebase prefers Swift packages, but those don't support the static linking that its pods need.
    ['@react-native-firebase/app', { ios: { disableSPM: true } }],
    [
      '@react-native-firebase/messaging',
      { android: { notificationIcon: notification.icon, notificationColor: notification.color } },
    ],
    '@react-native-firebase/crashlytics',
  ],
  braze: [
    [
      '@braze/expo-plugin',
      {
        enableBrazeIosPush: true,
        ...(hasFirebase && { enableFirebaseCloudMessaging: true, firebaseCloudMessagingSenderId: googleSender() }),
      },
    ],
    './native/withEngagementLaunch',
    ...(hasFirebase ? ['./native/withEngagementPush'] : []),
  ],
  facebook: [
    [
      'react-native-fbsdk-next',
      {
        appID: FACEBOOK_APP_ID,
        clientToken: FACEBOOK_CLIENT_TOKEN,
        displayName: 'Tavix',
        scheme: `fb${FACEBOOK_APP_ID}`,
        isAutoInitEnabled: false,
        autoLogAppEventsEnabled: true,
        advertiserIDCollectionEnabled: true,
      },
    ],
  ],
  branch: [['@config-plugins/react-native-branch', { apiKey: BRANCH_KEY }]],
  replay: [],
};

/** Links to these hosts open the app instead of the browser, if the hosts confirm that they belong to it. */
const { EXPO_PUBLIC_APP_BASE_URL, EXPO_PUBLIC_SERVICE, EXPO_PUBLIC_LINK_SERVICE_HOSTS = '' } = process.env;
const webAppUrl = EXPO_PUBLIC_APP_BASE_URL || EXPO_PUBLIC_SERVICE || '';
const webApp = webAppUrl.startsWith('https:') ? new URL(webAppUrl) : undefined;
const linkServiceHosts = EXPO_PUBLIC_LINK_SERVICE_HOSTS.split(/[\s,]+/).filter(Boolean);
const linkHosts = [...(webApp ? [webApp.hostname] : []), ...linkServiceHosts];

const config: ExpoConfig = {
  name: 'Tavix',
  slug: 'tavix-mobile',
  scheme: [...schemes],
  version,
  orientation: 'default',
  userInterfaceStyle: 'light',
  icon: './src/assets/launch/icon.png',
  ios: {
    supportsTablet: true,
    bundleIdentifier: 'com.tavix.mobile',
    buildNumber: BUILD_NUMBER,
    googleServicesFile: GOOGLE_SERVICES_PLIST,
    // Even an empty list requires a paid Apple developer account.
    associatedDomains: linkHosts.length ? linkHosts.map((host) => `applinks:${host}`) : undefined,
    // For the store, the app is signed again with the production environment.
    entitlements: hasFirebase || namedServices.includes('braze') ? { 'aps-environment': 'development' } : {},
    // The app reads shared files from the settings of its app group. React Native adds the reasons of the packages.
    privacyManifests: {
      NSPrivacyAccessedAPITypes: [
        {
          NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryUserDefaults',
          NSPrivacyAccessedAPITypeReasons: ['1C8F.1'],
        },
      ],
    },
    // iOS terminates apps that request a permission without giving a reason.
    infoPlist: {
      // The app only encrypts its own traffic and the data on the device.
      ITSAppUsesNonExemptEncryption: false,
      LSSupportsOpeningDocumentsInPlace: false,
      CFBundleDocumentTypes: [
        {
          CFBundleTypeName: 'Documents',
          LSHandlerRank: 'Alternate',
          LSItemContentTypes: ['com.adobe.pdf', 'public.png', 'public.jpeg'],
        },
      ],
      NSCameraUsageDescription: 'Take pictures to place them in your documents.',
      NSPhotoLibraryAddUsageDescription: 'Keep pictures that you choose to save.',
      NSUserTrackingUsageDescription: 'Lets us see which of our advertisements bring people to Tavix.',
    },
  },
  android: {
    package: 'com.tavix.mobile',
    versionCode: Number(BUILD_NUMBER),
    // Keeps documents and the session out of Android's cloud backup.
    allowBackup: false,
    googleServicesFile: GOOGLE_SERVICES_JSON,
    adaptiveIcon: { foregroundImage: './src/assets/launch/icon-foreground.png', backgroundColor: '#e34863' },
    intentFilters: [
      { action: 'VIEW', category: ['DEFAULT'], data: openableTypes.map((mimeType) => ({ mimeType })) },
      ...linkFilters(webApp, linkServiceHosts),
    ],
    permissions: ['android.permission.POST_NOTIFICATIONS'],
    // Requested by packages, but not needed: the app uses the system's file pickers and camera app. If the manifest
    // declared the camera permission, Android would only open the camera app once the user has granted it.
    blockedPermissions: [
      'android.permission.CAMERA',
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.WRITE_EXTERNAL_STORAGE',
    ],
  },
  extra: { secrets, services: namedServices },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ...namedServices.flatMap((name) => servicePlugins[name]),
    [
      'expo-image-picker',
      {
        photosPermission: 'Choose your profile picture and what you attach to your feedback.',
        microphonePermission: false,
      },
    ],
    [
      'expo-build-properties',
      {
        ios: {
          // iOS 27 terminates apps without a scene.
          enableSceneSupport: true,
          ...(hasFirebase && { useFrameworks: 'static', forceStaticLinking: firebasePods }),
        },
        // Developers use a local service without HTTPS.
        android: {
          usesCleartextTraffic: isForDevelopers(process.env),
          ...(namedServices.includes('replay') && {
            extraMavenRepos: ['https://storage.googleapis.com/logrocket-maven/'],
          }),
          ...(needsNewerAndroid && { minSdkVersion: 25 }),
        },
      },
    ],
    ...(googleUrlScheme
      ? [['@react-native-google-signin/google-signin', { iosUrlScheme: googleUrlScheme }] as [string, object]]
      : []),
    [
      './native/withSharing',
      {
        scheme: 'tavix',
        appGroupId: process.env.EXPO_PUBLIC_APP_GROUP || 'group.com.tavix.mobile',
        mimeTypes: openableTypes,
      },
    ],
    ['react-native-permissions', { iosPermissions: ['Notifications'] }],
    ['expo-splash-screen', { image: './src/assets/launch/splash.png', imageWidth: 96, backgroundColor: '#ffffff' }],
  ],
};

export default withSettingsFingerprint(
  withNotificationIcon(withIncomingIntents(withLinking(withoutBackup(config))), notification),
);
