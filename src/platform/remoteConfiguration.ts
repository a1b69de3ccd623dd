/*
 * Reads remote values through Firebase where `namedServices` lists it; elsewhere each call does
 * nothing and each key reads as the empty text.
 */
import { fetchAndActivate, getRemoteConfig, getValue, onConfigUpdate } from '@react-native-firebase/remote-config';
import { namedServices } from './namedServices';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const FETCH_TIMEOUT = 60_000;

const firebaseConfiguration: RemoteConfiguration = {
  async setMinimumFetchInterval(minimumFetchIntervalMillis) {
    // Both settings are assigned together, so the fetch limit of 60 seconds goes along with each
    // new interval.
    getRemoteConfig().settings = { minimumFetchIntervalMillis, fetchTimeoutMillis: FETCH_TIMEOUT };
  },
  async fetchAndActivate() {
    await fetchAndActivate(getRemoteConfig());
  },
  getText: (key) => getValue(getRemoteConfig(), key).asString(),
  // The changed values are fetched but not yet active when the listener runs: `getText` shows them
  // only after `fetchAndActivate`.
  onUpdate: (listener) => onConfigUpdate(getRemoteConfig(), { next: listener, error: () => {}, complete: () => {} }),
};

const noConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  fetchAndActivate: async () => {},
  getText: () => '',
  onUpdate: () => () => {},
};

export const remoteConfiguration = namedServices.includes('firebase') ? firebaseConfiguration : noConfiguration;
