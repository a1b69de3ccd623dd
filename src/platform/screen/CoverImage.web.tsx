import { Asset } from 'expo-asset';
import { useState } from 'react';
import type { CoverImageProps } from './CoverImage.types';

const urlOf = (source: CoverImageProps['source']) =>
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
  // Browsers send no click if the pressed element is replaced before the release, like a thumbnail that fails to load.
  pointerEvents: 'none',
} as const;

/** Even a file of a few kilobytes can contain an image that takes seconds to decode. */
const MAX_PIXELS = 10_000_000;

/** Uses a plain `<img>`: React Native's `Image` is too slow for lists with hundreds of thumbnails. */
export function CoverImage({ source, style, onError }: CoverImageProps) {
  const url = urlOf(source);
  const [checked, setChecked] = useState('');
  const check = ({ naturalWidth, naturalHeight }: HTMLImageElement) => {
    if (naturalWidth * naturalHeight > MAX_PIXELS) onError?.();
    else setChecked(url);
  };
  return (
    <img
      // Avoids flickering if the image is still in the browser's cache.
      ref={(image) => {
        if (checked !== url && image?.complete && image.naturalWidth) check(image);
      }}
      src={url}
      onLoad={({ currentTarget }) => check(currentTarget)}
      alt=""
      decoding="async"
      loading="lazy"
      draggable={false}
      onError={onError}
      // Browsers decode an image when they paint it. Until its size is known, the padding leaves no room for that.
      style={{ ...fill, ...style, paddingLeft: checked === url ? 0 : style.width - 2 * (style.borderWidth ?? 0) }}
    />
  );
}
