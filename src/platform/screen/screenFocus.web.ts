import type { View } from 'react-native';

/** The element that last had the focus, by screen. */
const lastStops = new WeakMap<HTMLElement, HTMLElement>();
let shown: HTMLElement | undefined;

/** True if no element has the focus, or one that is inert. */
function isFocusLost() {
  const { activeElement, body } = document;
  return !activeElement || activeElement === body || !!activeElement.closest('[inert]');
}

/** Focuses the current screen if nothing else has the focus. */
export function focusScreen() {
  if (!shown || !isFocusLost()) return;
  lastStops.get(shown)?.focus({ preventScroll: true });
  if (isFocusLost()) shown.focus({ preventScroll: true });
}

/**
 * Makes this the current screen for the keyboard and screen readers. The focus returns to where it was, or starts at
 * the top. The returned function makes the screen inert, for when another one covers it.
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
  // After going back, the screen stays hidden until the transition starts, and hidden elements can't be focused.
  const display = new ResizeObserver(() => {
    if (!screen.clientWidth) return;
    display.disconnect();
    if (shown === screen) focusScreen();
  });
  display.observe(screen);
  screen.addEventListener('focusin', remember);
  // When the focus moves into an iframe, `blur` is the only event.
  window.addEventListener('blur', remember);
  return () => {
    display.disconnect();
    screen.removeEventListener('focusin', remember);
    window.removeEventListener('blur', remember);
    screen.inert = true;
  };
}
