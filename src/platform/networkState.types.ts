export interface NetworkState {
  isConnected: boolean;
  type: 'wifi' | 'cellular' | 'other' | 'none' | 'unknown';
}

export type NetworkListener = (state: NetworkState) => void;

/** Other types of connection, such as Bluetooth, count as offline. */
export const isUsable = ({ isConnected, type }: NetworkState) =>
  isConnected && (type === 'wifi' || type === 'cellular');
