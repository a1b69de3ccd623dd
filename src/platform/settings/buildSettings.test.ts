/*
 * Runs `checkBuildSettings` on a valid environment with one case's changes laid over it, and
 * expects either no error or one whose message contains the given name. Separate tests cover the
 * splitting of lists and the completeness of `.env.example`.
 */
import { readFileSync } from 'node:fs';
import { checkBuildSettings } from '../../../native/checkBuildSettings';
import { buildSettings, splitList } from './buildSettings';
import { DEVELOPMENT_STORAGE_KEY } from './secrets.types';

/**
 * Has to pass the check unchanged, or a refusal would say nothing about the variable that a case
 * changes.
 */
const settings: Record<string, string> = {
  EXPO_PUBLIC_ENV: 'production',
  EXPO_PUBLIC_SERVICE: 'https://tavix.example',
  TAVIX_SECRET_STORAGE_KEY: 'a-key-of-25-characters-01',
};

it.each([
  ['with valid settings', {}, undefined],
  ['for development without settings', { EXPO_PUBLIC_ENV: '', TAVIX_SECRET_STORAGE_KEY: '' }, undefined],
  ['with a misspelled environment', { EXPO_PUBLIC_ENV: 'Production' }, 'EXPO_PUBLIC_ENV'],
  ['with a short storage key', { TAVIX_SECRET_STORAGE_KEY: 'x' }, 'STORAGE_KEY'],
  ['with the development storage key', { TAVIX_SECRET_STORAGE_KEY: DEVELOPMENT_STORAGE_KEY }, 'STORAGE_KEY'],
  [
    'for testers with an unencrypted connection',
    { EXPO_PUBLIC_ENV: 'staging', EXPO_PUBLIC_SOCKET_URL: 'ws://a.example' },
    'SOCKET_URL',
  ],
  ['with a server URL without a protocol', { EXPO_PUBLIC_SERVICE: 'tavix.example' }, 'EXPO_PUBLIC_SERVICE'],
  ['with an invalid build number', { BUILD_NUMBER: '1.2' }, 'BUILD_NUMBER'],
  ['with incomplete settings for a service', { GOOGLE_SERVICES_JSON: 'a.json' }, 'GOOGLE_SERVICES_PLIST'],
])('checks a build %s', (_case, changes, refusal) => {
  // The later spread wins, so a case can blank a variable with an empty string.
  const check = () => checkBuildSettings({ ...settings, ...changes } as unknown as NodeJS.ProcessEnv);
  if (refusal) expect(check).toThrow(refusal);
  else expect(check).not.toThrow();
});

it('reads lists without empty entries', () => {
  // The first text splits into '', 'a.example', 'b.example' and '', and the filter drops both
  // empty ends. `undefined` takes the default parameter.
  expect([' a.example, b.example,', undefined].map(splitList)).toEqual([['a.example', 'b.example'], []]);
});

it('describes every setting in the example file', () => {
  const example = readFileSync('.env.example', 'utf8');
  // Keeps the names that are missing, so a failure lists them.
  const names = Object.keys(buildSettings).filter((name) => !example.includes(`#EXPO_PUBLIC_${name}=`));
  expect(names).toEqual([]);
});
