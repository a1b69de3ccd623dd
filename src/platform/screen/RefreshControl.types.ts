import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface RefreshControlProps {
  refreshing: boolean;
  onRefresh: () => void;
  /** Distance of the indicator from the top of the list. */
  progressViewOffset?: number;
  color: string;
  /** Set by the list. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}
