import type { View } from 'react-native';
import { focusScreen } from './screenFocus.web';

const focusable = 'a[href], button, iframe, input, textarea, select, [tabindex]:not([tabindex="-1"])';

/** Open portals, newest last. Only the newest one handles keys. */
const holders: HTMLElement[] = [];

function wrapTabKey(layer: HTMLElement, event: KeyboardEvent) {
  const stops = [...layer.querySelectorAll<HTMLElement>(focusable)].filter((stop) => stop.offsetParent);
  const edge = event.shiftKey ? stops[0] : stops.at(-1);
  const isInside = layer.contains(document.activeElement) && (document.activeElement as HTMLElement).tabIndex >= 0;
  if (isInside && document.activeElement !== edge) return;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
}

/** Makes everything below the newest portal inert: out of reach for the keyboard, screen readers and iframes. */
function makeBackgroundInert(host: Element | null) {
  const newest = holders.at(-1);
  const drawn = [...(host?.children ?? [])] as HTMLElement[];
  const newestIndex = newest ? drawn.indexOf(newest) : 0;
  for (const [index, element] of drawn.entries()) element.inert = index < newestIndex;
}

export const passOnEscape = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));

/** Keeps keyboard focus in the portal until it closes, then returns it to the previous element. */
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
  // Don't move the focus if a field with autofocus already has it.
  if (!layer.contains(earlier)) {
    // Focus the dialog itself, so that screen readers start with its name.
    const dialog = layer.querySelector<HTMLElement>('[role="dialog"]') ?? layer;
    dialog.tabIndex = -1;
    dialog.style.outline = 'none';
    dialog.focus({ preventScroll: true });
  }
  // Listens in the capture phase, because text fields stop the propagation of key events.
  document.addEventListener('keydown', pressKey, true);
  return () => {
    document.removeEventListener('keydown', pressKey, true);
    holders.splice(holders.indexOf(layer), 1);
    makeBackgroundInert(host);
    const hasLeft = document.activeElement === document.body || layer.contains(document.activeElement);
    if (hasLeft) {
      // The portal may stay rendered for a while, and the focus would be lost when it is removed.
      (document.activeElement as HTMLElement | null)?.blur();
      earlier?.focus({ preventScroll: true });
    }
    // The element that opened the dialog may be gone, or covered by another screen. Then the screen takes the focus.
    focusScreen();
  };
}
