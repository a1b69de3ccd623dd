import type { NetworkListener, NetworkState } from './networkState.types';

/** A browser seldom knows its kind of connection, so any connection counts as Wi-Fi. */
const readNetworkState = (): NetworkState =>
  navigator.onLine ? { isConnected: true, type: 'wifi' } : { isConnected: false, type: 'none' };

/** Tells the present state at once, then every change. */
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
