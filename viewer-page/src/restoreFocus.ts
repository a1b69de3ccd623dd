/**
 * Browsers forget which element of the viewer has the focus when the app shows a dialog above it. This returns the
 * focus to that element together with the viewer.
 */
export function restoreFocus() {
  let last: HTMLElement | undefined;
  const remember = ({ target }: Event) => {
    last = target instanceof HTMLElement ? target : undefined;
  };
  const forget = () => {
    last = undefined;
  };
  document.addEventListener('focusin', remember);
  document.addEventListener('pointerdown', forget, true);
  window.addEventListener('focus', () => {
    if (document.activeElement === document.body) last?.focus({ preventScroll: true });
  });
}
