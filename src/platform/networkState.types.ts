export interface NetworkState {
  isConnected: boolean;
  type: 'wifi' | 'cellular' | 'other' | 'none' | 'unknown';
}

export type NetworkListener = (state: NetworkState) => void;

/** Other kinds of connection than these two count as none. */
export const isUsable = ({ isConnected, type }: NetworkState) =>
  isConnected && (type === 'wifi' || type === 'cellular');
