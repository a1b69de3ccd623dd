import { type RefObject, useEffect, useState } from 'react';
import { type LayoutRectangle, useWindowDimensions, type View } from 'react-native';

/** A drawn view, or a place in the window. */
export type Anchor = RefObject<View | null> | LayoutRectangle;

/** Where in the window the anchor lies; nothing until it was measured. */
export function useAnchorRectangle(anchor: Anchor) {
  const [measured, setMeasured] = useState<LayoutRectangle>();
  const window = useWindowDimensions();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned window moves the anchor
  useEffect(() => {
    if (!('current' in anchor)) return;
    anchor.current?.measureInWindow((x, y, width, height) => setMeasured({ x, y, width, height }));
  }, [anchor, window]);
  return 'current' in anchor ? measured : anchor;
}
