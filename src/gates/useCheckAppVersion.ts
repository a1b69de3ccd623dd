/*
 * Reads the newest release for this platform from the remote configuration and puts it in the
 * store, where other code can react to it. Each time the network becomes usable, a fetch runs, and
 * its result or a fallback without an update is dispatched.
 */
import { useEffect } from 'react';
import { isAndroid } from '@/platform/platformInfo';
import { getPackageVersion } from '@/platform/settings/appVersion';
import { remoteConfiguration } from '@/platform/settings/remoteConfiguration';
import { setForceUpdateVersion } from '@/state/app/appSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { FETCH_INTERVAL_MS } from './fetchInterval';
import { useCheckInternetHooks } from './useCheckInternetHooks';

interface ReleaseRecord {
  app_version: string;
  released_timestamp: number | string;
  optional_update: boolean;
  force_update: boolean;
}

async function fetchNewestRelease() {
  await remoteConfiguration.fetchAndActivate();
  const releases: Record<string, ReleaseRecord> = JSON.parse(remoteConfiguration.getText('version_info'));
  const release = releases[isAndroid ? 'android' : 'ios'];
  // Throwing leads to the same fallback as a failed fetch or invalid JSON. A missing platform
  // entry ends there too, because reading its version throws.
  if (!release.app_version) throw new Error('No version is announced for this platform');
  // Only a literal `true` turns an update on. A missing field or the text "true" counts as false,
  // so a malformed record can't lock users out.
  return {
    version: release.app_version,
    releasedTimestamp: release.released_timestamp,
    showOptionalUpdate: release.optional_update === true,
    requiredUpdate: release.force_update === true,
  };
}

/** Used if the newest version is unknown, so that the user can continue. */
const noUpdate = () => ({
  version: getPackageVersion(),
  releasedTimestamp: Date.now(),
  showOptionalUpdate: false,
  requiredUpdate: false,
});

/** Checks for a newer version at app start and after every outage. */
export function useCheckAppVersion() {
  const dispatch = useAppDispatch();
  const { networkConnected } = useCheckInternetHooks();

  useEffect(() => {
    remoteConfiguration.setMinimumFetchInterval(FETCH_INTERVAL_MS).catch(() => {});
  }, []);

  useEffect(() => {
    // Both null (not yet known) and false stop here.
    if (!networkConnected) return;
    // The catch comes before the dispatch, so the fallback is dispatched as well.
    fetchNewestRelease()
      .catch(noUpdate)
      .then((release) => dispatch(setForceUpdateVersion(release)));
  }, [networkConnected, dispatch]);
}
