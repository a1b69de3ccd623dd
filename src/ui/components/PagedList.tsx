import { type ElementType, type Ref, useRef, useState } from 'react';
import { FlatList, type FlatListProps } from 'react-native';
import { NextPage } from './NextPage';

interface PagedListProps<Item> extends FlatListProps<Item> {
  ref?: Ref<FlatList<Item>>;
  /** Called once per number of items, and again if the user leaves the end and returns. */
  onEndReached: () => void;
  hasNextPage?: boolean;
  isLoadingMore?: boolean;
  /** In sheets, the list of the sheet library. */
  List?: ElementType;
}

/** Distance from the end at which the next page loads, as a fraction of the list's visible height. */
const END_REACHED_THRESHOLD = 0.5;

/**
 * Loads page by page. It detects the end itself: `FlatList` misses it if the user scrolls faster than rows render, and
 * then never loads more.
 */
export function PagedList<Item>({
  onEndReached,
  onScroll,
  onContentSizeChange,
  onLayout,
  data,
  hasNextPage = false,
  isLoadingMore,
  List = FlatList,
  ...rest
}: PagedListProps<Item>) {
  const Base = List as typeof FlatList;
  const scroll = useRef({ offset: 0, visible: 0, content: 0 });
  const requestedAtCount = useRef<number>(undefined);
  const [askedFor, setAskedFor] = useState<number>();
  const count = data?.length ?? 0;

  const watch = (change: Partial<typeof scroll.current>) => {
    const { offset, visible, content } = Object.assign(scroll.current, change);
    if (!visible || !content) return;
    const isNear = content - visible - offset <= visible * END_REACHED_THRESHOLD;
    if (!isNear) requestedAtCount.current = undefined;
    else if (count > 0 && requestedAtCount.current !== count) {
      requestedAtCount.current = count;
      setAskedFor(count);
      onEndReached();
    }
  };

  return (
    <Base
      {...rest}
      data={data}
      ListFooterComponent={
        count > 0 ? (
          <NextPage isLoading={isLoadingMore} isMissing={hasNextPage && askedFor === count} onRetry={onEndReached} />
        ) : null
      }
      onLayout={(event) => {
        watch({ visible: event.nativeEvent.layout.height });
        onLayout?.(event);
      }}
      onContentSizeChange={(width, height) => {
        watch({ content: height });
        onContentSizeChange?.(width, height);
      }}
      onScroll={(event) => {
        watch({ offset: event.nativeEvent.contentOffset.y });
        onScroll?.(event);
      }}
    />
  );
}
