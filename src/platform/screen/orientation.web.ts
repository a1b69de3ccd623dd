/*
 * Derives the orientation from the window's size; the two locking calls resolve without any
 * effect.
 */
import type { Orientation } from './orientation.types';

/**
 * A square window counts as upright: 800 by 800 gives false.
 */
const isLandscape = () => window.innerWidth > window.innerHeight;

/** A browser window's orientation can't be locked, only observed. */
export const orientation: Orientation = {
  lockUpright: async () => {},
  allowAllButUpsideDown: async () => {},
  isLandscape: async () => isLandscape(),
  onChange: (listener) => {
    // Runs on each resize event, even when the answer stays the same.
    const report = () => listener(isLandscape());
    window.addEventListener('resize', report);
    return () => window.removeEventListener('resize', report);
  },
};
