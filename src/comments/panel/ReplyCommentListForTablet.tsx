/*
 * Shows the open thread as a bordered card whose lower part is either a reply button or the reply
 * editor, depending on the panel's mode. Pressing the button changes the mode, and the next render
 * puts the editor in its place.
 */
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/components/Button';
import { Colors } from '@/ui/theme/colors';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { isWritingMode } from './panelModes';
import { ReplyBox } from './ReplyBox';
import { ReplyCommentListCenter } from './ReplyCommentListCenter';
import { useReply } from './useReply';
import type { ThreadsPanel } from './useThreadsPanel';

interface OpenThreadProps {
  thread: AnnotationDetail;
  panel: ThreadsPanel;
  close: () => void;
}

/** The open thread in the tablet's list of threads. */
export function ReplyCommentListForTablet({ thread, panel, close }: OpenThreadProps) {
  // On a resolved thread, start also reopens it right away, before any text is sent, which is why
  // the button's label announces it.
  const { start } = useReply(panel, thread);
  // One ReplyBox serves both new replies and edits. Its key contains the id of the edited entry,
  // so going from one to the other mounts a fresh box instead of carrying over the typed text.
  return (
    <View style={styles.card}>
      <ReplyCommentListCenter thread={thread} panel={panel} scrolls={false} close={close} />
      <View style={styles.answer}>
        {isWritingMode(panel.mode) ? (
          <ReplyBox key={panel.editorKey} panel={panel} thread={thread} />
        ) : (
          <Button
            type="border"
            label={thread.isComplete ? 'Add a reply and reopen' : 'Add a reply'}
            onPress={() => void start()}
            style={styles.button}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    marginHorizontal: 24,
    marginBottom: 12,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.SECONDARY_50,
    overflow: 'hidden',
  },
  answer: { padding: 16, borderTopWidth: 1, borderTopColor: Colors.NEUTRAL_20 },
  button: { borderWidth: 1, borderColor: Colors.NEUTRAL_30 },
});
