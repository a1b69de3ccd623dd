const { env } = process;

const isProduction = env.EXPO_PUBLIC_ENV === 'production';

/** Third-party services. A build contains only those with settings. The native packages of all others aren't linked. */
const services = {
  firebase: {
    settings: ['GOOGLE_SERVICES_JSON', 'GOOGLE_SERVICES_PLIST'],
    packages: ['app', 'messaging', 'remote-config', 'analytics', 'crashlytics'].map(
      (name) => `@react-native-firebase/${name}`,
    ),
  },
  braze: {
    settings: ['TAVIX_SECRET_BRAZE_ANDROID_KEY', 'TAVIX_SECRET_BRAZE_IOS_KEY', 'TAVIX_SECRET_BRAZE_ENDPOINT'],
    packages: ['@braze/react-native-sdk', '@braze/expo-plugin'],
  },
  facebook: { settings: ['FACEBOOK_APP_ID', 'FACEBOOK_CLIENT_TOKEN'], packages: ['react-native-fbsdk-next'] },
  branch: { settings: ['BRANCH_KEY'], packages: ['react-native-branch', '@config-plugins/react-native-branch'] },
  // Session replay is for test builds only: customers are never recorded.
  replay: { settings: ['EXPO_PUBLIC_APP_SLUG'], isForTests: true, packages: ['@logrocket/react-native'] },
};

const isNamed = ({ settings, isForTests }) => settings.every((name) => env[name]) && !(isForTests && isProduction);

exports.namedServices = Object.keys(services).filter((name) => isNamed(services[name]));

exports.unlinkedPackages = Object.values(services).flatMap((service) => (isNamed(service) ? [] : service.packages));

/**
 * Returns a setting that is missing although others of the same service are filled in.
 *
 * @param {NodeJS.ProcessEnv} given
 */
exports.findMissingSetting = (given) =>
  Object.values(services)
    .filter(({ settings }) => settings.some((name) => given[name]))
    .flatMap(({ settings }) => settings)
    .find((name) => !given[name]);
