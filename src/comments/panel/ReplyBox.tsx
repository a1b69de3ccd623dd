import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformFacts';
import { handleError } from '@/services/handleError';
import { Button } from '@/ui/components/Button';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { redoMarkupSymbol } from '../commentMarkup';
import { InputRichText } from '../editor/InputRichText';
import { MentionPopupComment } from '../MentionPopupComment';
import { useCommentText } from '../useCommentText';
import { ModalCommentMode } from './panelModes';
import { useReply } from './useReply';
import type { ThreadsPanel } from './useThreadsPanel';

interface ReplyBoxProps {
  panel: ThreadsPanel;
  thread: AnnotationDetail;
  style?: StyleProp<ViewStyle>;
}

/** Where a reply is written, or an entry rewritten. */
export function ReplyBox({ panel, thread, style }: ReplyBoxProps) {
  const { changeMode, editObject, unfinishedText, written } = panel;
  const [initial] = useState(
    () => unfinishedText ?? (editObject ? redoMarkupSymbol(PDFCore.getCommentContent(editObject.xfdf)) : ''),
  );
  const { comment, isEmpty, field, input, mention } = useCommentText(initial);
  const { submit } = useReply(panel, thread);
  const [isSending, setIsSending] = useState(false);
  // The device's own answer comes late on iOS, and would look like a turn.
  const { width, height } = useWindowDimensions();
  const isLandscape = width > height;
  const [startedInLandscape] = useState(isLandscape);
  const cancel = () => changeMode(ModalCommentMode.Normal);

  // A turned device has another panel, with no room left for the text.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the turning counts
  useEffect(() => {
    if (isLandscape !== startedInLandscape) cancel();
  }, [isLandscape]);

  useEffect(() => {
    const { annotationId } = thread;
    written.current = isEmpty ? undefined : { text: comment, annotationId, editedId: editObject?.annotationId };
    return () => {
      written.current = undefined;
    };
  }, [written, comment, isEmpty, thread, editObject]);

  const send = async () => {
    setIsSending(true);
    await submit(comment).catch((error) => handleError({ error }));
    setIsSending(false);
  };

  return (
    <View style={style}>
      <View ref={field} collapsable={false}>
        <InputRichText {...input} isShowTextInput />
      </View>
      <View style={styles.buttons}>
        <Button type="secondary" label="Cancel" onPress={cancel} style={styles.button} />
        <Button
          label={editObject ? 'Save' : 'Reply'}
          disabled={isEmpty || isSending}
          onPress={send}
          style={styles.button}
        />
      </View>
      {mention && <MentionPopupComment {...mention} />}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: isTablet() ? 24 : 16, paddingVertical: 16 },
  button: { flex: 1 },
});
