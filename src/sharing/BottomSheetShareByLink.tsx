/*
 * Shows the link settings of a document in a bottom sheet that other code opens through a shared
 * ref. Calling show stores the document id and opens the sheet. The id selects the document, which
 * is then handed to the link settings.
 */
import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { bottomSheetShareByLinkRef } from '@/services/dialogs/bottomSheetShareByLinkService';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { LinkSettings } from './LinkSettings';
import { useSharedDocument } from './useSharedDocument';

export function BottomSheetShareByLink() {
  const sheet = useRef<BottomSheetHandle>(null);
  const { height } = useWindowDimensions();
  // Closing the sheet doesn't reset the id, so the content stays until show is called with another
  // one.
  const [documentId, setDocumentId] = useState('');
  const document = useSharedDocument(documentId);
  // The handle is created once. That is enough, because it uses only a state setter and a ref,
  // which keep their identity between renders.
  useImperativeHandle(
    bottomSheetShareByLinkRef,
    () => ({
      show(id) {
        setDocumentId(id);
        sheet.current?.open();
      },
      close: () => sheet.current?.close(),
    }),
    [],
  );
  // The content takes at least about half of the window: in a window 950 high, the minimum is 500.
  // The settings use popovers because their menus open while this sheet is already open.
  return (
    <BottomSheet ref={sheet} accessibilityLabel="Share by link">
      <View style={{ minHeight: height / 1.9 }}>
        <Text type="body1_semiBold" center accessibilityRole="header" style={styles.title}>
          Share by link
        </Text>
        <LinkSettings
          document={document}
          asPopover
          purposeOfCopy={ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_SHARE_BY_LINK_MODAL}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  title: { paddingBottom: 16, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
});
