import type { ImageSourcePropType } from 'react-native';

/** Plain values only: the web version passes them to the `<img>` element unchanged. */
interface CoverImageStyle {
  width: number;
  height: number;
  borderRadius?: number;
  borderWidth?: number;
  borderColor?: string;
  backgroundColor?: string;
}

export interface CoverImageProps {
  /** A bundled image, or the URL of a remote one. */
  source: ImageSourcePropType | string;
  style: CoverImageStyle;
  onError?: () => void;
}
