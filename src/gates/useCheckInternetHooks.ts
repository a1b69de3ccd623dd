import { useEffect, useState } from 'react';
import { onNetworkChange } from '@/platform/networkState';
import { isUsable } from '@/platform/networkState.types';

/** `networkConnected` is null until the network state is known. */
export function useCheckInternetHooks() {
  const [networkConnected, setNetworkConnected] = useState<boolean | null>(null);
  useEffect(() => onNetworkChange((network) => setNetworkConnected(isUsable(network))), []);
  return { networkConnected };
}
