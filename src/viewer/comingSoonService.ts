/*
 * Forwards show and hide calls to whichever component holds the shared ref; otherwise they do
 * nothing.
 */
import { createRef } from 'react';

interface ComingSoonHandle {
  show(): void;
  hide(): void;
}

export const ComingSoonServiceRef = createRef<ComingSoonHandle>();

export const ComingSoonService = {
  show: () => ComingSoonServiceRef.current?.show(),
  hide: () => ComingSoonServiceRef.current?.hide(),
};
