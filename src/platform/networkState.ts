import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { PublicKey } from './configuration';
import type { NetworkListener, NetworkState } from './networkState.types';

export type { NetworkState } from './networkState.types';

// The package would otherwise ask a public host whether the internet is there.
NetInfo.configure({ reachabilityUrl: PublicKey().APP_BASE_URL });

function toNetworkState({ type, isConnected }: NetInfoState): NetworkState {
  const isNamed = type === 'wifi' || type === 'cellular' || type === 'none' || type === 'unknown';
  return { isConnected: Boolean(isConnected), type: isNamed ? type : 'other' };
}

/** Tells the present state at once, then every change. */
export const onNetworkChange = (listener: NetworkListener) =>
  NetInfo.addEventListener((state) => listener(toNetworkState(state)));
