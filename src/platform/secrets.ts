import Constants from 'expo-constants';
import { DEVELOPMENT_STORAGE_KEY, type ReadSecret } from './secrets.types';

/** app.config.ts puts the secrets of a phone build into the native package, outside the script bundle. */
export const readSecret: ReadSecret = (name) => {
  const secrets: Partial<Record<string, string>> = Constants.expoConfig?.extra?.secrets ?? {};
  return secrets[name] || (name === 'STORAGE_KEY' ? DEVELOPMENT_STORAGE_KEY : '');
};
