import type { View } from 'react-native';

/** Where the focus was last, by screen. */
const lastStops = new WeakMap<HTMLElement, HTMLElement>();
let shown: HTMLElement | undefined;

/** On nothing, or on what can't be reached any more. */
function isFocusLost() {
  const { activeElement, body } = document;
  return !activeElement || activeElement === body || !!activeElement.closest('[inert]');
}

/** The screen in front takes the focus when nothing else has it. */
export function focusScreen() {
  if (!shown || !isFocusLost()) return;
  lastStops.get(shown)?.focus({ preventScroll: true });
  if (isFocusLost()) shown.focus({ preventScroll: true });
}

/**
 * The keyboard and screen readers go on in the screen in front: where they left it, else at its beginning. When another
 * one covers it, it stays drawn beneath, but out of their reach.
 */
export function showScreen(view: View) {
  const screen = view as unknown as HTMLElement;
  const remember = () => {
    const stop = document.activeElement as HTMLElement | null;
    if (stop !== screen && screen.contains(stop)) lastStops.set(screen, stop as HTMLElement);
  };
  screen.inert = false;
  screen.tabIndex = -1;
  screen.style.outline = 'none';
  shown = screen;
  focusScreen();
  // On the way back the screen is displayed only once the movement has begun; before, nothing in it can be focused.
  const display = new ResizeObserver(() => {
    if (!screen.clientWidth) return;
    display.disconnect();
    if (shown === screen) focusScreen();
  });
  display.observe(screen);
  screen.addEventListener('focusin', remember);
  // All that is heard of a focus within a frame.
  window.addEventListener('blur', remember);
  return () => {
    display.disconnect();
    screen.removeEventListener('focusin', remember);
    window.removeEventListener('blur', remember);
    screen.inert = true;
  };
}
