import { useEffect, useRef } from 'preact/hooks';

/** Returns everything outside the opened element and its backdrop. */
function findBackground(opened: HTMLElement, backdrop: Element | null): HTMLElement[] {
  const parent = opened.parentElement;
  if (!parent || opened === document.body) return [];
  const beside = [...parent.children].filter(
    (element): element is HTMLElement =>
      element instanceof HTMLElement && element !== opened && element !== backdrop && !element.inert,
  );
  return [...beside, ...findBackground(parent, null)];
}

/**
 * Makes everything under the backdrop inert, so that the keyboard can't reach it either. Does nothing on wide screens
 * that show no backdrop.
 */
function makeBackgroundInert(opened: HTMLElement) {
  const backdrop = opened.previousElementSibling;
  const background = findBackground(opened, backdrop);
  const setInert = (isInert: boolean) => {
    for (const element of background) element.inert = isInert;
  };
  const update = () => setInert(!!backdrop && getComputedStyle(backdrop).display !== 'none');
  update();
  window.addEventListener('resize', update);
  return () => {
    window.removeEventListener('resize', update);
    setInert(false);
  };
}

/** Moves the focus into an element when it opens, and returns it when the element closes. */
export function useFocusInside<Opened extends HTMLElement>() {
  const opened = useRef<Opened>(null);
  useEffect(() => {
    const { current } = opened;
    if (!current) return undefined;
    const before = document.activeElement;
    current.focus({ preventScroll: true });
    const endInert = makeBackgroundInert(current);
    return () => {
      endInert();
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, []);
  return opened;
}
