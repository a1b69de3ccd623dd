import { type ComponentType, useMemo, useRef, useState } from 'react';
import { type ScrollableList, TavixHeaderContext, type TavixHeaderContextValue } from './tavixHeaderContext';

const SNAP_DELAY = 100;

/** Returns the offset to snap to if a drag leaves the title half hidden, otherwise undefined. */
export function snapOffset(offset: number, titleHeight: number) {
  if (!offset || offset >= titleHeight) return undefined;
  return offset < titleHeight / 3 ? 0 : titleHeight;
}

/** Connects a screen's header and list, so that the title snaps to fully visible or fully hidden. */
export function withTavixHeaderContext<Props extends object>(Screen: ComponentType<Props>) {
  return function ScreenWithHeader(props: Props) {
    const [currentHeaderTitleHeight, setCurrentHeaderTitleHeight] = useState(0);
    const refList = useRef<ScrollableList>(null);
    const titleHeight = useRef(0);
    titleHeight.current = currentHeaderTitleHeight;
    const snap = useRef<ReturnType<typeof setTimeout>>(undefined);

    const context = useMemo<TavixHeaderContextValue>(
      () => ({
        currentHeaderTitleHeight,
        setCurrentHeaderTitleHeight,
        refList,
        onScrollBegin: () => clearTimeout(snap.current),
        onScrollEnd: ({ nativeEvent }) => {
          const end = nativeEvent.contentOffset?.y;
          snap.current = setTimeout(() => {
            const offset = snapOffset(end, titleHeight.current);
            if (offset !== undefined) refList.current?.scrollToOffset({ offset, animated: true });
          }, SNAP_DELAY);
        },
      }),
      [currentHeaderTitleHeight],
    );

    return (
      <TavixHeaderContext value={context}>
        <Screen {...props} />
      </TavixHeaderContext>
    );
  };
}
