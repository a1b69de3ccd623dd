import { useEffect, useRef } from 'preact/hooks';

/** What opens takes the focus, so that the next key or word goes there, and gives it back in the end. */
export function useFocusInside<Opened extends HTMLElement>() {
  const opened = useRef<Opened>(null);
  useEffect(() => {
    const before = document.activeElement;
    opened.current?.focus({ preventScroll: true });
    return () => {
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, []);
  return opened;
}
