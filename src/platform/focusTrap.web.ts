import type { View } from 'react-native';
import { focusScreen } from './screenFocus.web';

const focusable = 'a[href], button, iframe, input, textarea, select, [tabindex]:not([tabindex="-1"])';

/** The open layers, the newest last: only that one answers keys. */
const holders: HTMLElement[] = [];

function wrapTabKey(layer: HTMLElement, event: KeyboardEvent) {
  const stops = [...layer.querySelectorAll<HTMLElement>(focusable)].filter((stop) => stop.offsetParent);
  const edge = event.shiftKey ? stops[0] : stops.at(-1);
  const isInside = layer.contains(document.activeElement) && (document.activeElement as HTMLElement).tabIndex >= 0;
  if (isInside && document.activeElement !== edge) return;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
}

/** What lies below the newest layer is out of reach for the keyboard, also from within a frame, and isn't read out. */
function makeBackgroundInert(host: Element | null) {
  const newest = holders.at(-1);
  const drawn = [...(host?.children ?? [])] as HTMLElement[];
  const place = newest ? drawn.indexOf(newest) : 0;
  for (const [index, element] of drawn.entries()) element.inert = index < place;
}

export const passOnEscape = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));

/** Keyboard focus stays in the layer until it closes, and then returns to where it was. */
export function trapFocus(view: View, onEscape: () => void) {
  const layer = view as unknown as HTMLElement;
  const earlier = document.activeElement as HTMLElement | null;
  const pressKey = (event: KeyboardEvent) => {
    if (holders.at(-1) !== layer) return;
    if (event.key === 'Escape') onEscape();
    if (event.key === 'Tab') wrapTabKey(layer, event);
  };

  const host = layer.parentElement;
  holders.push(layer);
  makeBackgroundInert(host);
  // A field that takes the focus by itself keeps it.
  if (!layer.contains(earlier)) {
    // Where the focus lies, a screen reader begins: with the dialog's name.
    const dialog = layer.querySelector<HTMLElement>('[role="dialog"]') ?? layer;
    dialog.tabIndex = -1;
    dialog.style.outline = 'none';
    dialog.focus({ preventScroll: true });
  }
  // On the way down: text fields let no key come up again.
  document.addEventListener('keydown', pressKey, true);
  return () => {
    document.removeEventListener('keydown', pressKey, true);
    holders.splice(holders.indexOf(layer), 1);
    makeBackgroundInert(host);
    const hasLeft = document.activeElement === document.body || layer.contains(document.activeElement);
    if (hasLeft) {
      // The layer may stay drawn for a while. Left in it, the focus would be lost with it.
      (document.activeElement as HTMLElement | null)?.blur();
      earlier?.focus({ preventScroll: true });
    }
    // What opened the dialog may be gone, as with a sheet, or lie beneath another screen by now.
    focusScreen();
  };
}
