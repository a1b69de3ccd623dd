import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** Given to a list as its `refreshControl`. */
export interface RefreshControlProps {
  refreshing: boolean;
  onRefresh: () => void;
  /** How far below the list's top the indicator stands. */
  progressViewOffset?: number;
  color: string;
  /** These two come from the list. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}
