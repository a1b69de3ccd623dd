const { env } = process;

const isProduction = env.EXPO_PUBLIC_ENV === 'production';

/** Third-party services. A build contains only those with settings. The native packages of all others aren't linked. */
const services = {
  firebase: {
    isNamed: env.GOOGLE_SERVICES_JSON && env.GOOGLE_SERVICES_PLIST,
    packages: ['app', 'messaging', 'remote-config', 'analytics', 'crashlytics'].map(
      (name) => `@react-native-firebase/${name}`,
    ),
  },
  braze: {
    isNamed: env.TAVIX_SECRET_BRAZE_ANDROID_KEY && env.TAVIX_SECRET_BRAZE_IOS_KEY && env.TAVIX_SECRET_BRAZE_ENDPOINT,
    packages: ['@braze/react-native-sdk', '@braze/expo-plugin'],
  },
  facebook: {
    isNamed: env.FACEBOOK_APP_ID && env.FACEBOOK_CLIENT_TOKEN,
    packages: ['react-native-fbsdk-next'],
  },
  branch: { isNamed: env.BRANCH_KEY, packages: ['react-native-branch', '@config-plugins/react-native-branch'] },
  // Session replay is for test builds only: customers are never recorded.
  replay: { isNamed: env.EXPO_PUBLIC_APP_SLUG && !isProduction, packages: ['@logrocket/react-native'] },
};

exports.namedServices = Object.keys(services).filter((name) => services[name].isNamed);

exports.unlinkedPackages = Object.values(services).flatMap(({ isNamed, packages }) => (isNamed ? [] : packages));
