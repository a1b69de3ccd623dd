import { resolve } from 'node:path';

/** Settings of a build with all third-party services. */
export const serviceSettings = {
  GOOGLE_SERVICES_JSON: resolve('e2e/phones/googleServices/google-services.json'),
  GOOGLE_SERVICES_PLIST: resolve('e2e/phones/googleServices/GoogleService-Info.plist'),
  TAVIX_SECRET_SENTRY_DSN: 'https://key@errors.example/1',
  TAVIX_SECRET_BRAZE_ANDROID_KEY: 'android-key',
  TAVIX_SECRET_BRAZE_IOS_KEY: 'ios-key',
  TAVIX_SECRET_BRAZE_ENDPOINT: 'sdk.braze.example',
  FACEBOOK_APP_ID: '123',
  FACEBOOK_CLIENT_TOKEN: 'client-token',
  BRANCH_KEY: 'key_live_1',
  EXPO_PUBLIC_LINK_SERVICE_HOSTS: 'tavix.links.example',
  EXPO_PUBLIC_APP_SLUG: 'tavix/mobile',
};
