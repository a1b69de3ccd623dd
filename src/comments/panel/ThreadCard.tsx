/*
 * Draws a thread as a pressable summary with its author, its reply count and the content of its
 * root. A resolved thread also gets a label naming the person who resolved it, which is derived
 * from the replies because the thread has no field for it here. Pressing the card only reports the
 * thread's id to the parent.
 */
import { memo, useContext } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { ContentMentionText } from './ContentMentionText';
import { Author } from './threadParts';

function ResolvedLabel({ thread }: { thread: AnnotationDetail }) {
  const { suggestions } = useContext(ViewerContext);
  // Resolving adds a reply, so the writer of the last one is taken as the resolver. A thread
  // without replies gives undefined.
  const lastWriter = Object.values(thread.replyLists).at(-1)?.email;
  // A root that is itself 'Marked' skips the lookup. It then shows the plain word 'Resolved', as
  // do writers who aren't among the suggestions or have no name.
  const resolver = thread.stateModel === 'Marked' ? undefined : suggestions.find(({ email }) => email === lastWriter);
  return (
    <View style={styles.resolved}>
      <Icon name="basic-status-success" size={16} />
      <Text type="body2_medium" color={Colors.NEUTRAL_60} style={styles.resolver}>
        {resolver?.name || 'Resolved'}
      </Text>
    </View>
  );
}

interface CardProps {
  thread: AnnotationDetail;
  /**
   * Receives the id so that one function can serve all cards. A new function for each render would
   * defeat the memo below.
   */
  onPress: (annotationId: string) => void;
}

/**
 * The memo compares props by reference, so a changed thread must arrive as a new object to be
 * drawn again.
 */
export const ThreadCard = memo(function ThreadCard({ thread, onPress }: CardProps) {
  const { annotationId, commentContent, isComplete, replyLists, stateModel } = thread;
  // Resolving and reopening a thread also add replies, but without text.
  const count = Object.values(replyLists).filter((reply) => reply.stateModel !== 'Marked').length;
  // The tablet margin equals that of the card in ReplyCommentListForTablet, so open and closed
  // threads line up.
  const margin = useCheckIsWindowTablet() ? 24 : 16;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onPress(annotationId)}
      style={[styles.card, { marginHorizontal: margin }, isComplete && styles.complete]}
    >
      {isComplete && <ResolvedLabel thread={thread} />}
      <View style={styles.line}>
        <Author entry={thread} />
        <Text type="caption_normal" color={Colors.NEUTRAL_60}>
          {`${count} ${count > 1 ? 'replies' : 'reply'}`}
        </Text>
      </View>
      <View style={styles.content}>
        <ContentMentionText content={commentContent} stateModel={stateModel} />
      </View>
    </Pressable>
  );
});

const styles = StyleSheet.create({
  card: { padding: 16, marginBottom: 12, borderWidth: 1, borderRadius: 8, borderColor: Colors.NEUTRAL_30 },
  complete: { borderColor: Colors.NEUTRAL_10, backgroundColor: Colors.NEUTRAL_10 },
  line: { flexDirection: 'row', alignItems: 'center' },
  content: { marginVertical: 8 },
  resolved: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 4,
    paddingHorizontal: 8,
    marginBottom: 8,
    borderRadius: 8,
    backgroundColor: Colors.NEUTRAL_20,
  },
  resolver: { marginLeft: 4 },
});
