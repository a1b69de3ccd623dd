import { Image } from 'react-native';
import type { CoverImageProps } from './CoverImage.types';

/** A picture of fixed size, cut to fill it. */
export const CoverImage = ({ source, style, onError }: CoverImageProps) => (
  <Image
    source={typeof source === 'string' ? { uri: source } : source}
    resizeMode="cover"
    onError={onError}
    style={style}
  />
);
