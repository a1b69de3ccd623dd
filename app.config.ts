import type { ExpoConfig } from 'expo/config';

const config: ExpoConfig = {
  name: 'Tavix',
  slug: 'tavix-mobile',
  scheme: 'tavix',
  version: '1.0.0',
  orientation: 'default',
  userInterfaceStyle: 'light',
  ios: { supportsTablet: true, bundleIdentifier: 'com.tavix.mobile' },
  android: { package: 'com.tavix.mobile' },
  web: { bundler: 'metro', output: 'single' },
  plugins: [],
};

export default config;
