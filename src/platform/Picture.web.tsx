import { Asset } from 'expo-asset';
import type { PictureProps } from './Picture.types';

const addressOf = (source: PictureProps['source']) =>
  typeof source === 'string' ? source : Asset.fromModule(source as number).uri;

const fill = {
  display: 'block',
  boxSizing: 'border-box',
  borderStyle: 'solid',
  borderWidth: 0,
  objectFit: 'cover',
  objectPosition: 'top',
} as const;

/** Long lists draw hundreds of these: the browser's own element needs neither measuring nor a loader of ours. */
export const Picture = ({ source, style, onError }: PictureProps) => (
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
