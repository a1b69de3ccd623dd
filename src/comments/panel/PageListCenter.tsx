import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { FlatList, Keyboard, StyleSheet, useWindowDimensions } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { EntryBoundary } from '@/ui/components/ErrorBoundary';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { useStableCallback } from '@/ui/useStableCallback';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { isWritingMode, ModalCommentMode } from './panelModes';
import { ReplyCommentListForTablet } from './ReplyCommentListForTablet';
import { ThreadCard } from './ThreadCard';
import { NoThreads } from './threadParts';
import type { ThreadsPanel } from './useThreadsPanel';

/** A page's heading, or one of its threads. */
type Row = { page: number } | { thread: AnnotationDetail };

const keyOf = (row: Row) => ('page' in row ? `page ${row.page}` : row.thread.annotationId);

/** By page; on one page in the order in which they came. */
function listRows(threads: AnnotationDetail[]): Row[] {
  const pages = new Map<number, Row[]>();
  for (const thread of threads) {
    const page = (thread.pageNumber ?? 0) + 1;
    const rows = pages.get(page) ?? [{ page }];
    rows.push({ thread });
    pages.set(page, rows);
  }
  return [...pages].sort(([one], [other]) => one - other).flatMap(([, rows]) => rows);
}

/** Phones are slow with many cards: a good first screenful, then one after the other. */
const pace = isTablet()
  ? {}
  : { initialNumToRender: 50, maxToRenderPerBatch: 1, updateCellsBatchingPeriod: 100, windowSize: 20 };

/** Long threads are written in at their end. */
const SHORT_TEXT = 200;
const FEW_REPLIES = 2;
/** By then the list knows how long the thread is with its editor. */
const LAYOUT_MS = 200;

function isShort({ commentContent = '', replyLists }: AnnotationDetail) {
  const replies = Object.values(replyLists);
  const length = replies.reduce((sum, reply) => sum + (reply.commentContent?.length ?? 0), commentContent.length);
  return length <= SHORT_TEXT && replies.length <= FEW_REPLIES;
}

interface PageListProps {
  panel: ThreadsPanel;
  close: () => void;
}

/** All threads, under the pages on which they are. */
export function PageListCenter({ panel, close }: PageListProps) {
  const { threads, mode, selected } = panel;
  const list = useRef<FlatList<Row>>(null);
  const isTabletWindow = useCheckIsWindowTablet();
  const window = useWindowDimensions();
  const rows = useMemo(() => listRows(threads), [threads]);
  const openId = isTabletWindow && mode !== ModalCommentMode.PageList ? selected?.annotationId : undefined;

  const open = useStableCallback(panel.open);

  const showOpenThread = useEffectEvent((isWriting: boolean) => {
    const index = rows.findIndex((row) => keyOf(row) === openId);
    if (index < 0 || !selected) return;
    const isAtEnd = isWriting && (window.width >= window.height || !isShort(selected));
    list.current?.scrollToIndex({ index, viewPosition: isAtEnd ? 1 : 0, animated: isWriting });
  });
  useEffect(() => {
    // Opened with a thread, which may lie far down.
    showOpenThread(false);
    const { remove } = Keyboard.addListener('keyboardDidShow', () => showOpenThread(true));
    return remove;
  }, []);
  const isWriting = isWritingMode(mode);
  // Not every device shows a keyboard of its own, and a turned one has another room.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the width stands for the turning
  useEffect(() => {
    if (!isWriting) return undefined;
    const timer = setTimeout(() => showOpenThread(true), LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [isWriting, window.width]);

  return (
    <FlatList
      ref={list}
      data={rows}
      keyExtractor={keyOf}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
      {...pace}
      // Not drawn yet: draws what lies around it, and tries again.
      onScrollToIndexFailed={({ index, averageItemLength }) => {
        list.current?.scrollToOffset({ offset: index * averageItemLength, animated: false });
        setTimeout(() => showOpenThread(false), 100);
      }}
      ListEmptyComponent={<NoThreads isComments={panel.isComments} />}
      renderItem={({ item }) => {
        if ('page' in item) {
          return (
            <Text type="body1" center accessibilityRole="header" style={styles.page}>
              {`Page ${item.page}`}
            </Text>
          );
        }
        const { thread } = item;
        return (
          <EntryBoundary>
            {thread.annotationId === openId ? (
              <ReplyCommentListForTablet thread={thread} panel={panel} close={close} />
            ) : (
              <ThreadCard thread={thread} onPress={open} />
            )}
          </EntryBoundary>
        );
      }}
    />
  );
}

const styles = StyleSheet.create({ page: { paddingVertical: 12, backgroundColor: Colors.WHITE } });
