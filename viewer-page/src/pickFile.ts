import type { Signal } from './Signal';

export type PickSource = 'camera' | 'library' | 'file';

/** Whoever puts a function here gets the source that the user chooses for a picture. */
export type ImageRequest = Signal<((source: PickSource) => void) | undefined>;

const accepted: Record<PickSource, string> = {
  camera: 'image/*',
  library: 'image/*',
  file: 'image/*,application/pdf,.pdf',
};

let isAway = false;

/** True while camera or picker cover the page, so that the app doesn't take the return for one from elsewhere. */
export const isPicking = () => isAway;

/** Lets the user choose; nothing when they think better of it. Only works within a touch. */
export function pickFiles(
  source: PickSource,
  options: { accept?: string; isMultiple?: boolean } = {},
): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = options.accept ?? accepted[source];
  input.multiple = options.isMultiple ?? false;
  if (source === 'camera') input.setAttribute('capture', 'environment');
  isAway = true;
  return new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
    input.click();
  }).finally(() => {
    // The app asks right after the page is in front again.
    setTimeout(() => {
      isAway = false;
    }, 3000);
  });
}
