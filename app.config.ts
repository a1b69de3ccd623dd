import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';

// Push messages and remote configuration need the deployment's own project files.
const { GOOGLE_SERVICES_JSON, GOOGLE_SERVICES_PLIST } = process.env;
const hasFirebase = Boolean(GOOGLE_SERVICES_JSON && GOOGLE_SERVICES_PLIST);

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
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ...(hasFirebase ? ['@react-native-firebase/app', '@react-native-firebase/messaging'] : []),
    ['expo-splash-screen', { image: './src/assets/launch/splash.png', imageWidth: 96, backgroundColor: '#ffffff' }],
  ],
};

export default config;
