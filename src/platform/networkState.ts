import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { NetworkListener, NetworkState } from './networkState.types';

// The package would otherwise ask a host every few seconds whether the internet is there, and nobody here wants to know.
NetInfo.configure({ reachabilityShouldRun: () => false });

function toNetworkState({ type, isConnected }: NetInfoState): NetworkState {
  const isNamed = type === 'wifi' || type === 'cellular' || type === 'none' || type === 'unknown';
  return { isConnected: Boolean(isConnected), type: isNamed ? type : 'other' };
}

/** Tells the present state at once, then every change. */
export const onNetworkChange = (listener: NetworkListener) =>
  NetInfo.addEventListener((state) => listener(toNetworkState(state)));
