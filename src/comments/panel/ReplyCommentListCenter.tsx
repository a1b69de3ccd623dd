/*
 * Renders one thread as its root entry followed by its replies, either in a scroll view of its own
 * or as bare content for a surrounding list. A single set of thread actions is created here and
 * handed to the entries, whose menus and buttons call it. The actions change the panel's mode and
 * edited entry, and those come back through the panel prop to decide which entry is highlighted
 * and whether menus appear. Without a thread, a placeholder is shown instead.
 */
import { memo, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { EntryBoundary } from '@/ui/components/ErrorBoundary';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { ContentMentionText } from './ContentMentionText';
import { PopOverComponent } from './PopOverComponent';
import { ModalCommentMode } from './panelModes';
import { Author, NoThreads } from './threadParts';
import { useThreadActions } from './useThreadActions';
import type { ThreadsPanel } from './useThreadsPanel';

interface EntryProps {
  entry: AnnotationDetail;
  isEdited: boolean;
  hasMenu: boolean;
  /**
   * Set only for the root, and only while the thread can be resolved. Leaving it out hides the
   * button.
   */
  onResolve?: () => void;
  actions: ReturnType<typeof useThreadActions>;
  close: () => void;
}

/**
 * Entries marked 'Marked' get no menu, because they record that a thread was resolved or reopened
 * and hold no text. A user without an id counts as the owner of every entry in the menu, but the
 * actions make their own permission checks when pressed.
 */
function Entry({ entry, isEdited, hasMenu, onResolve, actions, close }: EntryProps) {
  const user = useAppSelector(getCurrentUser);
  const { annotationType, commentContent, email, stateModel } = entry;
  return (
    <View style={[styles.entry, isEdited && styles.edited]}>
      <View style={styles.line}>
        <Author entry={entry} />
        {onResolve && (
          <ScaleTouchable accessibilityLabel="Resolve" onPress={onResolve}>
            <Icon name="check-circle" color={Colors.SECONDARY_80} />
          </ScaleTouchable>
        )}
        {hasMenu && stateModel !== 'Marked' && (
          <PopOverComponent
            type={annotationType}
            isOwnerComment={!user._id || email === user.email}
            handlePressEdit={() => actions.edit(entry)}
            handlePressDelete={() => void actions.remove(entry)}
            onCloseModal={close}
          />
        )}
      </View>
      <ContentMentionText content={commentContent} stateModel={stateModel} />
    </View>
  );
}

const ResolvedBar = ({ onReopen }: { onReopen: () => void }) => (
  <View style={styles.resolved}>
    <Icon name="basic-status-success" />
    <Text type="body2_medium" style={styles.resolvedText}>
      Resolved comment
    </Text>
    <Text color={Colors.PRIMARY} onPress={onReopen}>
      Reopen
    </Text>
  </View>
);

interface ThreadProps {
  thread?: AnnotationDetail;
  panel: ThreadsPanel;
  /** False if the thread is part of a list that scrolls. */
  scrolls: boolean;
  close: () => void;
}

/** Shows a thread with its replies and actions. */
export const ReplyCommentListCenter = memo(function ReplyCommentListCenter({
  thread,
  panel,
  scrolls,
  close,
}: ThreadProps) {
  const actions = useThreadActions(panel);
  const { _id: userId, email: userEmail } = useAppSelector(getCurrentUser);
  const isSignedIn = !!userId;
  const view = useRef<ScrollView>(null);
  // The hooks below have to run even without a thread, so a missing thread or an empty reply list
  // gives undefined here.
  const lastReply = Object.values(thread?.replyLists ?? {}).at(-1);
  // Stays undefined when somebody else wrote the last reply, so replies arriving from others don't
  // move the view.
  const ownReplyId = lastReply?.email === userEmail ? lastReply?.annotationId : undefined;
  // Starts with the value of the first render, so opening a thread that already ends with the
  // user's own reply doesn't scroll. If it holds 'a' and the user's new reply 'b' becomes the last
  // one, the effect scrolls once and then stores 'b'.
  const shownReplyId = useRef(ownReplyId);
  // Scroll to the reply that the user has just sent, however long the thread.
  useEffect(() => {
    // The ref is attached only when this component scrolls by itself. Inside a list it stays null
    // and nothing happens.
    if (ownReplyId && ownReplyId !== shownReplyId.current) view.current?.scrollToEnd();
    shownReplyId.current = ownReplyId;
  }, [ownReplyId]);
  // This return has to stay below the hooks, which React requires in the same order on every
  // render.
  if (!thread) return <NoThreads isComments={panel.isComments} />;

  // Serves both resolving and reopening, since the direction follows from thread.isComplete.
  const toggle = () => void actions.toggleResolve(thread);
  const canResolve = panel.isComments && !thread.isComplete && isSignedIn;
  // In a list the menus stay available. In the scrolling layout they disappear in every mode but
  // Normal, so no other entry can be edited or deleted while the user is writing.
  const shared = { hasMenu: !scrolls || panel.mode === ModalCommentMode.Normal, actions, close };
  // Without an edited entry the comparison is with undefined, so nothing is highlighted.
  const isEdited = ({ annotationId }: AnnotationDetail) => annotationId === panel.editObject?.annotationId;
  // Each entry has a boundary of its own, so that one that fails to render doesn't take the rest
  // of the thread with it.
  const entries = (
    <>
      {thread.isComplete && <ResolvedBar onReopen={toggle} />}
      <EntryBoundary>
        <Entry {...shared} entry={thread} isEdited={isEdited(thread)} onResolve={canResolve ? toggle : undefined} />
      </EntryBoundary>
      {Object.values(thread.replyLists).map((reply, index) => (
        <View key={reply.annotationId}>
          <View style={[styles.separator, index > 0 && styles.indented]} />
          <EntryBoundary>
            <Entry {...shared} entry={reply} isEdited={isEdited(reply)} />
          </EntryBoundary>
        </View>
      ))}
    </>
  );
  return scrolls ? (
    <ScrollView ref={view} showsVerticalScrollIndicator={false}>
      {entries}
    </ScrollView>
  ) : (
    entries
  );
});

const styles = StyleSheet.create({
  entry: { padding: 16 },
  edited: { backgroundColor: Colors.NEUTRAL_10 },
  line: { flexDirection: 'row', alignItems: 'center', marginBottom: 8 },
  resolved: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 12,
    backgroundColor: Colors.NEUTRAL_10,
  },
  resolvedText: { flex: 1, marginLeft: 8 },
  separator: { height: 1, backgroundColor: Colors.NEUTRAL_20 },
  indented: { marginHorizontal: 16 },
});
