/*
 * Renders a dialog that other code opens through the `show` handle on `ModalRequestPermissionRef`.
 * `show` stores the document and role in `wanted` and empties the message. `send` then strips
 * markup from the message, tracks the request, dispatches it and waits for a boolean that decides
 * whether the dialog closes. The `wanted` object also serves as the identity of one opening: both
 * the loading state of the button and the closing after a response compare against it.
 */
import { useImperativeHandle, useState } from 'react';
import { Image, Keyboard, StyleSheet } from 'react-native';
import { ModalRequestPermissionRef } from '@/services/dialogs/modalRequestPermissionService';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { dispatchAndWait } from '@/services/storeAccess';
import { REGEX_VALIDATED_XSS } from '@/services/texts/scriptMarkup';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { requestAccessDocument } from '@/state/documentPermission/documentPermissionSlice';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import { ImageAssets } from '@/ui/images/imageAssets';

const MAX_MESSAGE_LENGTH = 3000;
/**
 * The `g` flag makes `replace` remove all matches, not just the first. Sharing one global
 * expression between calls works here because `replace` starts from the beginning of the text each
 * time.
 */
const scripts = new RegExp(REGEX_VALIDATED_XSS, 'g');

/**
 * Gives the role with its article, to follow "Ask owner to be". Comment has its own noun, while
 * the others use the enum value in lower case, with "an" for Edit.
 */
function nameRole(role: string) {
  if (role === DocumentLinkPermission.Comment) return 'a commentor';
  return `${role === DocumentLinkPermission.Edit ? 'an' : 'a'} ${role.toLowerCase()}`;
}

/** Requests a role from the document's owner, with an optional message. */
export function ModalRequestPermission() {
  const [wanted, setWanted] = useState({
    documentId: '',
    documentRole: DocumentLinkPermission.Comment as DocumentLinkPermission,
    isVisible: false,
  });
  const [message, setMessage] = useState('');
  // Holds the `wanted` object whose request is under way. The button compares it with the current
  // `wanted`, so a dialog that was reopened for something else doesn't show the loading state of
  // the earlier request.
  const [sent, setSent] = useState<object>();

  // The handle uses nothing but state setters, which React keeps stable, so the empty dependency
  // list can't leave it with old values.
  useImperativeHandle(
    ModalRequestPermissionRef,
    () => ({
      show(documentId, documentRole) {
        // This is a new object even for the same document and role, which is what tells two
        // openings apart.
        setWanted({ documentId, documentRole, isVisible: true });
        setMessage('');
      },
    }),
    [],
  );

  /** A late response must not close the dialog if it has been opened again. */
  const close = () => setWanted((current) => (current === wanted ? { ...wanted, isVisible: false } : current));
  const cancel = () => {
    tapGuard.block();
    close();
  };
  /** The message can be sent again if this fails. */
  const send = async () => {
    // These values, and the `close` called below, belong to the render in which Send was pressed.
    // If A is sent, cancelled, and the dialog is opened for B, the answer for A compares A's
    // object with B's, and B stays open.
    const { documentId, documentRole } = wanted;
    // The stripped text goes both to the tracked event and to the request, so the two agree.
    const request = { documentId, documentRole, message: message.replace(scripts, '') };
    Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.REQUEST_PERMISSION, eventInfo: JSON.stringify(request) });
    setSent(wanted);
    // `onFinished` travels inside the action, and the boolean reported through it becomes the
    // awaited result.
    const isSettled = await dispatchAndWait<boolean>((onFinished) => requestAccessDocument({ ...request, onFinished }));
    setSent(undefined);
    if (isSettled) close();
  };

  const title = `Ask owner to be ${nameRole(wanted.documentRole)}`;
  return (
    <Modal isVisible={wanted.isVisible} fullscreen accessibilityLabel={title} onBackdropPress={Keyboard.dismiss}>
      <ContainerModal>
        <Image source={ImageAssets.IC_REQUEST_PERMISSION} style={styles.picture} />
        <Text type="body1_semiBold" center accessibilityRole="header">
          {title}
        </Text>
        <TextInput
          value={message}
          onChangeText={setMessage}
          placeholder="Add message"
          isDisplayTitle={false}
          autoCapitalize="sentences"
          multiline
          maxLength={MAX_MESSAGE_LENGTH}
          style={styles.message}
          wrapperStyle={styles.messageFrame}
          textInputStyle={styles.messageText}
        />
        <Button label="Send" isLoading={sent === wanted} onPress={send} />
        <Button type="secondary" label="Cancel" onPress={cancel} style={styles.cancel} />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  picture: { width: 52, height: 52, alignSelf: 'center', marginBottom: 16 },
  message: { marginVertical: 24 },
  messageFrame: { height: 96 },
  messageText: { paddingVertical: 8, textAlignVertical: 'top' },
  cancel: { marginTop: 16 },
});
