import type { ExpoConfig } from 'expo/config';
import { version } from './package.json';

const config: ExpoConfig = {
  name: 'Tavix',
  slug: 'tavix-mobile',
  scheme: 'tavix',
  version,
  orientation: 'default',
  userInterfaceStyle: 'light',
  ios: { supportsTablet: true, bundleIdentifier: 'com.tavix.mobile' },
  android: { package: 'com.tavix.mobile' },
  web: { bundler: 'metro', output: 'single' },
  plugins: [],
};

export default config;
