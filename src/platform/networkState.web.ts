import type { NetworkListener, NetworkState } from './networkState.types';

/** Browsers rarely know the type of connection, so any connection counts as Wi-Fi. */
const readNetworkState = (): NetworkState =>
  navigator.onLine ? { isConnected: true, type: 'wifi' } : { isConnected: false, type: 'none' };

/** Calls the listener with the current state and on every change. */
export function onNetworkChange(listener: NetworkListener) {
  const report = () => listener(readNetworkState());
  window.addEventListener('online', report);
  window.addEventListener('offline', report);
  report();
  return () => {
    window.removeEventListener('online', report);
    window.removeEventListener('offline', report);
  };
}
