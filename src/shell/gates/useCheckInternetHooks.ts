import { useEffect, useState } from 'react';
import { onNetworkChange } from '@/platform/networkState';

/** Null until the first report. Only Wi-Fi and cellular count as a connection. */
export function useCheckInternetHooks() {
  const [networkConnected, setNetworkConnected] = useState<boolean | null>(null);
  useEffect(
    () =>
      onNetworkChange(({ isConnected, type }) =>
        setNetworkConnected(isConnected && (type === 'wifi' || type === 'cellular')),
      ),
    [],
  );
  return { networkConnected };
}
