import { type Ref, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { handleError } from '@/services/errors/handleError';
import { Avatar } from '@/ui/components/Avatar';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { InputRichText } from './editor/InputRichText';
import { MentionPopupComment } from './MentionPopupComment';
import { hasText, useCommentText } from './useCommentText';
import { useCreateComment } from './useCreateComment';
import { useSaveOnInterruption } from './useSaveOnInterruption';

export interface CreateCommentHandle {
  open(): void;
  close(): void;
}

/**
 * Dialog for the text of a new comment. A tap outside doesn't close it. Don't wrap it in `memo`: see `Modal` for the
 * reason.
 */
export function ModalCreateComment({ onEnd, ref }: { onEnd?: () => void; ref?: Ref<CreateCommentHandle> }) {
  const [isVisible, setIsVisible] = useState(false);
  const [isSending, setIsSending] = useState(false);
  const { user, written, sendComment, discardComment, saveDraft } = useCreateComment();
  const { isEmpty, begin, latest, read, field, input, mention } = useCommentText(written);
  const close = () => {
    setIsVisible(false);
    onEnd?.();
  };
  /** Aborted by "Cancel", so that a late response neither sends this comment nor closes the next dialog. */
  const writing = useRef(new AbortController());

  const open = useEffectEvent(() => {
    writing.current = new AbortController();
    begin(written);
    // The last request may still be pending, because a closed editor never responds.
    setIsSending(false);
    setIsVisible(true);
  });
  useImperativeHandle(ref, () => ({ open: () => open(), close: () => setIsVisible(false) }), []);

  useSaveOnInterruption({
    keep: () => {
      if (isVisible && hasText(latest())) saveDraft(latest());
    },
    flush: read,
    close,
  });

  const send = async () => {
    const { signal } = writing.current;
    setIsSending(true);
    // Leaving the document would remove what sending needs, so the dialog stays open until the comment is sent.
    await read()
      .then((text) => sendComment(text, signal))
      .then(() => signal.aborted || close())
      .catch((error) => handleError({ error }));
    if (!signal.aborted) setIsSending(false);
  };
  const cancel = () => {
    writing.current.abort();
    close();
    discardComment();
  };

  return (
    <>
      <Modal
        isVisible={isVisible}
        fullscreen
        accessibilityLabel="New comment"
        onModalHide={() => begin()}
        // Only "Cancel" discards a text, not the Escape key.
        onEscape={() => hasText(latest()) || cancel()}
      >
        <ContainerModal stylesWrapper={styles.card}>
          <View style={styles.author}>
            <Avatar
              source={user.avatarRemoteId}
              authorName={user.name}
              isGuest={!user._id}
              wrapperStyle={styles.avatar}
            />
            <Text type="body1" numberOfLines={1} style={styles.name}>
              {user.name || 'Guest'}
            </Text>
          </View>
          <View ref={field} collapsable={false}>
            <InputRichText {...input} isShowTextInput />
          </View>
          <View style={styles.buttons}>
            <Button type="secondary" label="Cancel" onPress={cancel} style={styles.button} />
            <Button label="Comment" disabled={isEmpty || isSending} onPress={send} style={styles.button} />
          </View>
        </ContainerModal>
      </Modal>
      {isVisible && mention && <MentionPopupComment {...mention} />}
    </>
  );
}

const space = isTablet() ? 24 : 16;

const styles = StyleSheet.create({
  card: { padding: space },
  author: { flexDirection: 'row', alignItems: 'center', marginBottom: 8 },
  avatar: { width: 32, height: 32 },
  name: { marginLeft: space / (isTablet() ? 1.5 : 2), maxWidth: '90%' },
  buttons: { flexDirection: 'row', gap: space, marginTop: space },
  button: { flex: 1, ...(!isTablet() && { height: 40 }) },
});
