import Constants from 'expo-constants';
import { DEVELOPMENT_STORAGE_KEY, type ReadSecret } from './secrets.types';

/** app.config.ts writes the secrets into the native app, outside the JavaScript bundle. */
export const readSecret: ReadSecret = (name) => {
  const secrets: Partial<Record<string, string>> = Constants.expoConfig?.extra?.secrets ?? {};
  return secrets[name] || (name === 'STORAGE_KEY' ? DEVELOPMENT_STORAGE_KEY : '');
};
