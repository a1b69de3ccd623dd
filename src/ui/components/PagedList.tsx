import { type Ref, useRef, useState } from 'react';
import { FlatList, type FlatListProps } from 'react-native';
import { NextPage } from './NextPage';

interface PagedListProps<Item> extends FlatListProps<Item> {
  ref?: Ref<FlatList<Item>>;
  /** Asked for once for each number of items, and again when one leaves the end and comes back. */
  onEndReached: () => void;
  hasNextPage?: boolean;
  isLoadingMore?: boolean;
}

/** The end is near from this many window heights on. */
const END_REACHED_THRESHOLD = 0.5;

/**
 * A list that loads page by page. It watches its end itself: the platform's list says nothing when one gets there
 * faster than it draws its rows, and then never loads on.
 */
export function PagedList<Item>({
  onEndReached,
  onScroll,
  onContentSizeChange,
  onLayout,
  data,
  hasNextPage = false,
  isLoadingMore,
  ...rest
}: PagedListProps<Item>) {
  const place = useRef({ offset: 0, visible: 0, content: 0 });
  const requestedAtCount = useRef<number>(undefined);
  const [askedFor, setAskedFor] = useState<number>();
  const count = data?.length ?? 0;

  const watch = (change: Partial<typeof place.current>) => {
    const { offset, visible, content } = Object.assign(place.current, change);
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
    <FlatList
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
