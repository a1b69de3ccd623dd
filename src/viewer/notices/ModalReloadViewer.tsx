/*
 * Shows a notice at the bottom of the viewer whose only action reopens the document. Whether it is
 * open, and with what text, is held in the viewer's `reloadNotice` observable and not in the
 * component. The ref handle, the Reload button and the end of the hide animation therefore all
 * work on one value.
 */
import { useImperativeHandle } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDocumentList } from '@/documents/useDocumentList';
import { useObservable } from '@/platform/basics/observableValue';
import { isTablet } from '@/platform/platformInfo';
import { modalReloadViewerRef } from '@/services/dialogs/modalReloadViewerService';
import { Modal } from '@/ui/components/Modal';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { useToastsAtTop } from '@/ui/dialogs/useToastsAtTop';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { reopenDocument } from '../collaboration/reopen';
import type { OpenViewer } from '../session/OpenViewer';
import type { CreateViewerFeature } from '../session/viewerFeature';

const defaultMessage = 'Access has been updated';

/** Shown when the document's content or the user's access has changed. The user can only reload. */
function ModalReloadViewer({ viewer }: { viewer: OpenViewer }) {
  const { onRefresh } = useDocumentList(false);
  const { reloadNotice } = viewer;
  const { isOpen, message } = useObservable(reloadNotice);
  // `isOpen` reads the observable when it is called, so the handle stays correct without being
  // rebuilt each time the notice opens or closes.
  useImperativeHandle(
    modalReloadViewerRef,
    () => ({ open: () => viewer.showReloadNotice(), isOpen: () => reloadNotice.get().isOpen }),
    [viewer, reloadNotice],
  );
  useToastsAtTop(isOpen);

  const reload = () => {
    // Keeps the message while closing, because the card is still visible as it slides out. An
    // empty message here would switch the text to the default during the animation. `onModalHide`
    // clears it once the card is gone.
    reloadNotice.set({ isOpen: false, message });
    void reopenDocument(viewer);
    onRefresh();
  };

  return (
    <Modal
      isVisible={isOpen}
      fullscreen
      animation={{ animationIn: 'slideInUp', animationOut: 'slideOutDown' }}
      style={styles.modal}
      onModalHide={() => reloadNotice.set({ isOpen: false, message: '' })}
      accessibilityLabel={message || defaultMessage}
    >
      <View style={styles.card}>
        <Icon name="basic-info" color={Colors.PRIMARY} />
        <Text style={styles.message}>{message || defaultMessage}</Text>
        <ScaleTouchable onPress={reload} accessibilityLabel="Reload">
          <Text type="body2_semiBold" color={Colors.PRIMARY}>
            Reload
          </Text>
        </ScaleTouchable>
      </View>
    </Modal>
  );
}

export const reloadNotice: CreateViewerFeature = ({ viewer }) => ({
  overlay: <ModalReloadViewer viewer={viewer} />,
});

const styles = StyleSheet.create({
  modal: { justifyContent: 'flex-end' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 16,
    marginBottom: 72,
    marginHorizontal: isTablet() ? 40 : 24,
    borderRadius: 8,
    backgroundColor: Colors.WHITE,
  },
  message: { flex: 1 },
});
