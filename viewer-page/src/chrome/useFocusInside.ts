import { useEffect, useRef } from 'preact/hooks';

/** Everything outside the opened element and its backdrop. */
function findBackground(opened: HTMLElement, backdrop: Element | null): HTMLElement[] {
  const parent = opened.parentElement;
  if (!parent || opened === document.body) return [];
  const beside = [...parent.children].filter(
    (element): element is HTMLElement =>
      element instanceof HTMLElement && element !== opened && element !== backdrop && !element.inert,
  );
  return [...beside, ...findBackground(parent, null)];
}

/** What lies under the backdrop is out of reach for the keyboard too. Wide windows may have none. */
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

/** What opens over a backdrop takes the focus, so that the next key or word goes there, and gives it back in the end. */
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
