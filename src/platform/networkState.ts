import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { NetworkListener, NetworkState } from './networkState.types';

// Turns off NetInfo's reachability check, which sends a request every few seconds. The app doesn't use its result.
NetInfo.configure({ reachabilityShouldRun: () => false });

function toNetworkState({ type, isConnected }: NetInfoState): NetworkState {
  const isNamed = type === 'wifi' || type === 'cellular' || type === 'none' || type === 'unknown';
  return { isConnected: Boolean(isConnected), type: isNamed ? type : 'other' };
}

/** Calls the listener with the current state and on every change. */
export const onNetworkChange = (listener: NetworkListener) =>
  NetInfo.addEventListener((state) => listener(toNetworkState(state)));
