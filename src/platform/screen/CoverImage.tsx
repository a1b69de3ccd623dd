import { Image } from 'react-native';
import type { CoverImageProps } from './CoverImage.types';

/** An image of fixed size, cropped to fill it. */
export const CoverImage = ({ source, style, onError }: CoverImageProps) => (
  <Image
    source={typeof source === 'string' ? { uri: source } : source}
    resizeMode="cover"
    onError={onError}
    style={style}
  />
);
