import { useContext, useEffect, useImperativeHandle, useState } from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { handleError } from '@/services/errors/handleError';
import { Button } from '@/ui/components/Button';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { replyDrafts } from '../commentDrafts';
import { redoMarkupSymbol } from '../commentMarkup';
import type { EditorEvents } from '../editor/editorMessages';
import { InputRichText } from '../editor/InputRichText';
import { MentionPopupComment } from '../MentionPopupComment';
import { hasText, useCommentText } from '../useCommentText';
import { ModalCommentMode } from './panelModes';
import { useReply } from './useReply';
import type { ThreadsPanel } from './useThreadsPanel';

interface ReplyBoxProps {
  panel: ThreadsPanel;
  thread: AnnotationDetail;
  style?: StyleProp<ViewStyle>;
}

/** Editor for a new reply or an existing entry. */
export function ReplyBox({ panel, thread, style }: ReplyBoxProps) {
  const { changeMode, editObject, written } = panel;
  const { annotationId } = thread;
  const editedId = editObject?.annotationId;
  const { _id: documentId = '' } = useContext(ViewerContext).document;
  const [stored] = useState(() => (editObject ? redoMarkupSymbol(PDFCore.getCommentContent(editObject.xfdf)) : ''));
  const [initial] = useState(() => replyDrafts.find(documentId, { annotationId, editedId })?.text ?? stored);
  const { isEmpty, latest, read, field, input, mention } = useCommentText(initial);
  const { submit, end } = useReply(panel, thread);
  const [isSending, setIsSending] = useState(false);
  // Don't use the device's orientation: iOS updates it late, which would look like a rotation.
  const { width, height } = useWindowDimensions();
  const isLandscape = width > height;
  const isTabletWindow = useCheckIsWindowTablet();
  const [startedInLandscape] = useState(isLandscape);

  // After a rotation, a phone has no room left for the editor.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs on rotation only
  useEffect(() => {
    if (!isTabletWindow && isLandscape !== startedInLandscape) changeMode(ModalCommentMode.Normal);
  }, [isLandscape]);

  /** Saves the text as a draft of its thread, or removes the draft if there is nothing to send. */
  const keep = (isInterrupted?: boolean) => {
    const reply = { annotationId, editedId, text: latest(), isInterrupted };
    const isUnsent = hasText(reply.text) && plainComment(reply.text) !== plainComment(stored);
    if (isUnsent) replyDrafts.add(documentId, reply);
    else replyDrafts.discard(documentId, reply);
  };
  useImperativeHandle(written, () => ({ flush: read, keep }));
  useEffect(() => written.current?.keep(), [written]);
  const hear = (change: EditorEvents['html-change']) => {
    input.onHtmlChange(change);
    // `written` is null after the reply was sent or cancelled, so that no new draft is saved.
    written.current?.keep();
  };

  const send = async () => {
    setIsSending(true);
    await read()
      .then(submit)
      .catch((error) => handleError({ error }));
    setIsSending(false);
  };

  return (
    <View style={style}>
      <View ref={field} collapsable={false} style={styles.field}>
        <InputRichText {...input} onHtmlChange={hear} isShowTextInput />
      </View>
      <View style={styles.buttons}>
        <Button type="secondary" label="Cancel" onPress={end} style={styles.button} />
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
  field: { flexShrink: 1 },
  buttons: { flexDirection: 'row', gap: isTablet() ? 24 : 16, paddingVertical: 16 },
  button: { flex: 1 },
});
