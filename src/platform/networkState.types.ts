export interface NetworkState {
  isConnected: boolean;
  type: 'wifi' | 'cellular' | 'other' | 'none' | 'unknown';
}

export type NetworkListener = (state: NetworkState) => void;
