import type { ImageSourcePropType } from 'react-native';

export interface PictureProps {
  /** A packaged picture, or the address of a remote one. */
  source: ImageSourcePropType | string;
  width: number;
  height: number;
  borderRadius?: number;
  onError?: () => void;
}
