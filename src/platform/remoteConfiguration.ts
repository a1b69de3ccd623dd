import { fetchAndActivate, getRemoteConfig, getValue, onConfigUpdate } from '@react-native-firebase/remote-config';
import type { RemoteConfiguration } from './remoteConfiguration.types';

const FETCH_TIMEOUT = 60_000;

export const remoteConfiguration: RemoteConfiguration = {
  async setMinimumFetchInterval(minimumFetchIntervalMillis) {
    getRemoteConfig().settings = { minimumFetchIntervalMillis, fetchTimeoutMillis: FETCH_TIMEOUT };
  },
  async fetchAndActivate() {
    await fetchAndActivate(getRemoteConfig());
  },
  getText: (key) => getValue(getRemoteConfig(), key).asString(),
  onUpdate: (listener) => onConfigUpdate(getRemoteConfig(), { next: listener, error: () => {}, complete: () => {} }),
};
