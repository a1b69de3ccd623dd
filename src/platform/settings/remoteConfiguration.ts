/*
 * Chooses once, at module load, between Firebase Remote Config and a substitute that does nothing,
 * depending on whether the build links Firebase. Both have the same interface, so callers needn't
 * know which one they got.
 */
import { linkedServices } from './linkedServices';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const FETCH_TIMEOUT = 60_000;

function connect(): RemoteConfiguration {
  // Required on demand: without its native module, the package throws as soon as it is loaded.
  const firebase: typeof import('@react-native-firebase/remote-config') = require('@react-native-firebase/remote-config');
  const configuration = firebase.getRemoteConfig();
  return {
    async setMinimumFetchInterval(minimumFetchIntervalMillis) {
      // The fetch timeout is set along with the interval, so it applies only once this method has
      // been called.
      configuration.settings = { minimumFetchIntervalMillis, fetchTimeoutMillis: FETCH_TIMEOUT };
    },
    async fetchAndActivate() {
      await firebase.fetchAndActivate(configuration);
    },
    getText: (key) => firebase.getValue(configuration, key).asString(),
    onUpdate: (listener) =>
      firebase.onConfigUpdate(configuration, { next: listener, error: () => {}, complete: () => {} }),
  };
}

/**
 * Answers like a configuration without any values, so callers fall back to their own defaults.
 */
const noConfiguration: RemoteConfiguration = {
  setMinimumFetchInterval: async () => {},
  fetchAndActivate: async () => {},
  getText: () => '',
  onUpdate: () => () => {},
};

export const remoteConfiguration = linkedServices.includes('firebase') ? connect() : noConfiguration;
