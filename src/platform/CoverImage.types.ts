import type { ImageSourcePropType } from 'react-native';

/** Plain values only: they go to the browser as they are. */
interface CoverImageStyle {
  width: number;
  height: number;
  borderRadius?: number;
  borderWidth?: number;
  borderColor?: string;
  backgroundColor?: string;
}

export interface CoverImageProps {
  /** A packaged picture, or the address of a remote one. */
  source: ImageSourcePropType | string;
  style: CoverImageStyle;
  onError?: () => void;
}
