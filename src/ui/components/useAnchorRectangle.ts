import { type RefObject, useEffect, useState } from 'react';
import { type LayoutRectangle, useWindowDimensions, type View } from 'react-native';

/** A rendered view, or a rectangle in the window. */
export type Anchor = RefObject<View | null> | LayoutRectangle;

/** Returns the anchor's position in the window, or undefined until it is measured. */
export function useAnchorRectangle(anchor: Anchor) {
  const [measured, setMeasured] = useState<LayoutRectangle>();
  const window = useWindowDimensions();
  // biome-ignore lint/correctness/useExhaustiveDependencies: rotating the device moves the anchor
  useEffect(() => {
    if (!('current' in anchor)) return;
    anchor.current?.measureInWindow((x, y, width, height) => setMeasured({ x, y, width, height }));
  }, [anchor, window]);
  return 'current' in anchor ? measured : anchor;
}
