import { Asset } from 'expo-asset';
import type { PictureProps } from './Picture.types';

const addressOf = (source: PictureProps['source']) =>
  typeof source === 'string' ? source : Asset.fromModule(source as number).uri;

/** Long lists draw hundreds of these: the browser's own element needs neither measuring nor a loader of ours. */
export const Picture = ({ source, onError, ...size }: PictureProps) => (
  <img
    src={addressOf(source)}
    alt=""
    decoding="async"
    loading="lazy"
    draggable={false}
    onError={onError}
    style={{ ...size, objectFit: 'cover', display: 'block' }}
  />
);
