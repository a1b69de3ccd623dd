/*
 * Lets the user rename the open document in a dialog reached from the more menu. The entry passes
 * in the document as it was when the menu was rendered, and useRenameDocument supplies the typed
 * name, its fault and the saving. Closing takes two steps: the modal is hidden first, and onClosed
 * is called only when it has finished hiding.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { DocumentPermission } from '@/documents/documentPermissions';
import { useRenameDocument } from '@/documents/useRenameDocument';
import { convertMimeType } from '@/services/texts/fileNames';
import type { DocumentDetail } from '@/state/document/documentState';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import type { OpenDialog } from '../session/OpenDialog';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

function ModalRenameDocument({ document, onClosed }: { document: DocumentDetail; onClosed: () => void }) {
  // Starts as true because the component is mounted only when the dialog is wanted. Calling
  // onClosed directly instead of setting this to false would skip the wait for onModalHide.
  const [isVisible, setIsVisible] = useState(true);
  const close = () => setIsVisible(false);
  // State without a setter keeps the document of the first render. If its name changes from A to B
  // while the dialog is open, the hook still gets A as the name to start from.
  const [{ _id: documentId = '', name: documentName = '', mimeType, service, remoteId }] = useState(document);
  const { name, fault, change, save, forgetFault } = useRenameDocument(
    {
      documentId,
      documentName,
      documentMimeType: convertMimeType(mimeType),
      documentService: service ?? undefined,
      documentRemoteId: remoteId,
    },
    close,
  );
  // A name of three spaces counts as blank too. The keyboard's submit key needs the check as well,
  // since disabling the button doesn't stop it.
  const isBlank = !name.trim();
  return (
    <Modal
      isVisible={isVisible}
      onBackdropPress={close}
      onBackButtonPress={close}
      onModalHide={onClosed}
      accessibilityLabel="Rename Document"
    >
      <ContainerModal>
        <Text type="h4" center accessibilityRole="header" style={styles.title}>
          Rename Document
        </Text>
        <TextInput
          placeholder="Document name"
          value={name}
          onChangeText={change}
          onFocus={forgetFault}
          onSubmitEditing={() => !isBlank && save()}
          errorText={fault}
          clearIcon
          autoFocus
        />
        <Button label="Save" disabled={isBlank} onPress={save} style={styles.save} />
        <Button type="secondary" label="Cancel" onPress={close} />
      </ContainerModal>
    </Modal>
  );
}

export const renameEntry =
  (dialog: OpenDialog): ViewerMenuEntry =>
  ({ document, hasPermission }) => ({
    id: 'rename',
    title: 'Rename',
    icon: 'basic-edit',
    line: true,
    disable: !hasPermission(DocumentPermission.RENAME),
    // Rendered by the session's dialog and not by the menu, so it doesn't depend on the menu
    // staying mounted.
    onPress: () => dialog.set((onClosed) => <ModalRenameDocument document={document} onClosed={onClosed} />),
  });

const styles = StyleSheet.create({
  title: { marginBottom: 16 },
  save: { marginTop: 24, marginBottom: 16 },
});
