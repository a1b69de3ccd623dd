import { Asset } from 'expo-asset';
import type { CoverImageProps } from './CoverImage.types';

const addressOf = (source: CoverImageProps['source']) =>
  typeof source === 'string' ? source : Asset.fromModule(source as number).uri;

const fill = {
  display: 'block',
  // In a narrow row, a browser would shrink it to nothing, unlike a phone.
  flexShrink: 0,
  boxSizing: 'border-box',
  borderStyle: 'solid',
  borderWidth: 0,
  objectFit: 'cover',
  objectPosition: 'top',
  // Browsers send no click if the pressed element is replaced before the release, as a thumbnail is if it fails to load.
  pointerEvents: 'none',
} as const;

/** Uses a plain `<img>`: React Native's `Image` is too slow for lists with hundreds of thumbnails. */
export const CoverImage = ({ source, style, onError }: CoverImageProps) => (
  <img
    src={addressOf(source)}
    alt=""
    decoding="async"
    loading="lazy"
    draggable={false}
    onError={onError}
    style={{ ...fill, ...style }}
  />
);
