import { useEffect, useState } from 'react';
import { onNetworkChange } from '@/platform/networkState';
import { isUsable } from '@/platform/networkState.types';

/** Null until the first report. */
export function useCheckInternetHooks() {
  const [networkConnected, setNetworkConnected] = useState<boolean | null>(null);
  useEffect(() => onNetworkChange((network) => setNetworkConnected(isUsable(network))), []);
  return { networkConnected };
}
