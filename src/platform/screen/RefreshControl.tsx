/*
 * Hands one color to both platforms: Android reads the `colors` list, iOS reads `tintColor`.
 */
import { RefreshControl as PlatformRefreshControl } from 'react-native';
import type { RefreshControlProps } from './RefreshControl.types';

export const RefreshControl = ({ color, ...rest }: RefreshControlProps) => (
  <PlatformRefreshControl {...rest} colors={[color]} tintColor={color} />
);
