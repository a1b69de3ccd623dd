import type { Signal } from './Signal';

export type PickSource = 'camera' | 'library' | 'file';

/** Set a function to open the menu of image sources. It is called with the user's choice. */
export type ImageRequest = Signal<((source: PickSource) => void) | undefined>;

const accepted: Record<PickSource, string> = {
  camera: 'image/*',
  library: 'image/*',
  file: 'image/*,application/pdf,.pdf',
};

let isAway = false;

/**
 * True while the camera or a file picker is open. The app then doesn't treat the return as coming back from another
 * app.
 */
export const isPicking = () => isAway;

/**
 * Opens the file picker or the camera. Resolves to an empty list if the user cancels. Browsers allow it only in
 * response to a user action.
 */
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
    // The app calls `isPicking` shortly after the page is visible again.
    setTimeout(() => {
      isAway = false;
    }, 3000);
  });
}
