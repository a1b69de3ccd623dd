/*
 * Keeps the maintenance notice in step with the remote configuration. When the network becomes
 * usable, it fetches the current value once and then listens for updates, each of which runs the
 * same fetch again.
 */
import { useEffect } from 'react';
import { remoteConfiguration } from '@/platform/settings/remoteConfiguration';
import { ModalMaintenanceService } from '@/services/dialogs/modalMaintenanceService';
import { FETCH_INTERVAL_MS } from './fetchInterval';
import { useCheckInternetHooks } from './useCheckInternetHooks';

async function applyMaintenance() {
  await remoteConfiguration.fetchAndActivate();
  const { showMaintenanceModal } = JSON.parse(remoteConfiguration.getText('maintenance_info'));
  // Two strict comparisons instead of an else: if the value is missing or isn't a boolean, the
  // notice doesn't change.
  if (showMaintenanceModal === true) ModalMaintenanceService.show();
  if (showMaintenanceModal === false) ModalMaintenanceService.hide();
}

/** If the configuration can't be fetched or parsed, the notice stays as it is. */
const refreshMaintenance = () => {
  applyMaintenance().catch(() => {});
};

function listenForUpdates() {
  try {
    return remoteConfiguration.onUpdate(refreshMaintenance);
  } catch {
    // If subscribing throws, the effect simply has no cleanup, and the value fetched on connection
    // still applies.
    return undefined;
  }
}

/** Shows and hides the maintenance notice, without an app restart. */
export function useRemoteConfig() {
  const { networkConnected } = useCheckInternetHooks();

  useEffect(() => {
    remoteConfiguration.setMinimumFetchInterval(FETCH_INTERVAL_MS).catch(() => {});
  }, []);

  useEffect(() => {
    if (!networkConnected) return;
    refreshMaintenance();
    // The listener's return value becomes the effect's cleanup, which runs when the connection
    // drops or the component unmounts.
    return listenForUpdates();
  }, [networkConnected]);
}
