import { Image } from 'react-native';
import type { CoverImageProps } from './CoverImage.types';

/** An image of fixed size, cropped to fill it. */
export const CoverImage = ({ source, style, onError }: CoverImageProps) => (
  <Image
    source={typeof source === 'string' ? { uri: source } : source}
    resizeMode="cover"
    // Makes Android decode large images at a reduced size, as iOS always does.
    resizeMethod="resize"
    onError={onError}
    style={style}
  />
);
