import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { DocumentPermission } from '@/documents/documentPermissions';
import { useRenameDocument } from '@/documents/useRenameDocument';
import { convertMimeType } from '@/services/fileNames';
import { DocService } from '@/state/document/documentEnums';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { openedDocument, type ViewerDialog } from '../ViewerSession';
import type { ViewerMenuEntry } from './viewerMenu';

/** Gives the open document another name. */
const ModalRenameDocument: ViewerDialog = ({ onClosed }) => {
  const [isVisible, setIsVisible] = useState(true);
  const close = () => setIsVisible(false);
  const [{ _id: documentId = '', name: documentName = '', mimeType }] = useState(openedDocument);
  const { name, fault, change, save, canSave, forgetFault } = useRenameDocument(
    { documentId, documentName, documentMimeType: convertMimeType(mimeType) },
    close,
  );
  return (
    <Modal
      isVisible={isVisible}
      onBackdropPress={close}
      onBackButtonPress={close}
      onModalHide={onClosed}
      accessibilityLabel="Rename Document"
    >
      <ContainerModal>
        <Text type="h4" center accessibilityRole="header">
          Rename Document
        </Text>
        <TextInput
          placeholder="Document name"
          value={name}
          onChangeText={change}
          onFocus={forgetFault}
          onSubmitEditing={() => canSave && save()}
          errorText={fault}
          clearIcon
          autoFocus
        />
        <Button label="Save" disabled={!canSave} onPress={save} style={styles.save} />
        <Button type="secondary" label="Cancel" onPress={close} />
      </ContainerModal>
    </Modal>
  );
};

export const renameEntry: ViewerMenuEntry = ({ document, hasPermission, session }) => ({
  id: 'rename',
  title: 'Rename',
  icon: 'basic-edit',
  line: true,
  // A file in somebody's Google Drive must be renamed there too.
  disable: !hasPermission(DocumentPermission.RENAME) || document.service === DocService.GOOGLE,
  onPress: () => session.dialog.set(ModalRenameDocument),
});

const styles = StyleSheet.create({ save: { marginTop: 24, marginBottom: 16 } });
