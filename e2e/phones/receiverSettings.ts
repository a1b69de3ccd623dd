import { resolve } from 'node:path';

/** A build that names every outside service that watches the app. */
export const receiverSettings = {
  GOOGLE_SERVICES_JSON: resolve('e2e/phones/googleServices/google-services.json'),
  GOOGLE_SERVICES_PLIST: resolve('e2e/phones/googleServices/GoogleService-Info.plist'),
  TAVIX_SECRET_BRAZE_ANDROID_KEY: 'android-key',
  TAVIX_SECRET_BRAZE_IOS_KEY: 'ios-key',
  TAVIX_SECRET_BRAZE_ENDPOINT: 'sdk.braze.example',
  FACEBOOK_APP_ID: '123',
  FACEBOOK_CLIENT_TOKEN: 'client-token',
  EXPO_PUBLIC_APP_SLUG: 'tavix/mobile',
};
