import { Image } from 'react-native';
import type { PictureProps } from './Picture.types';

/** A picture of fixed size, cut to fill it. */
export const Picture = ({ source, style, onError }: PictureProps) => (
  <Image
    source={typeof source === 'string' ? { uri: source } : source}
    resizeMode="cover"
    onError={onError}
    style={style}
  />
);
