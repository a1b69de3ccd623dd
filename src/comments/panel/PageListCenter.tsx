import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { FlatList, Keyboard, StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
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

/** Groups threads by page. On each page, they keep their order. */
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

/** Phones render many cards slowly. Render the first screen at once, then one card at a time. */
const pace = isTablet()
  ? {}
  : { initialNumToRender: 50, maxToRenderPerBatch: 1, updateCellsBatchingPeriod: 100, windowSize: 20 };

/** When the user replies, longer threads are scrolled to their end, where the editor is. */
const SHORT_TEXT = 200;
const FEW_REPLIES = 2;
/** Gives the list time to measure the thread with its editor. */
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

/** Lists all threads by page. */
export function PageListCenter({ panel, close }: PageListProps) {
  const { threads, mode, selected } = panel;
  const list = useRef<FlatList<Row>>(null);
  const isTabletWindow = useCheckIsWindowTablet();
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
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
    // Scroll to the thread that the panel was opened with.
    showOpenThread(false);
    const { remove } = Keyboard.addListener('keyboardDidShow', () => showOpenThread(true));
    return remove;
  }, []);
  const isWriting = isWritingMode(mode);
  // Scroll to the editor even if no on-screen keyboard opens, and again after a rotation.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new width means a rotation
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
      contentContainerStyle={{ paddingBottom: bottom }}
      // The thread isn't rendered yet. Scroll near it, then try again.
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
