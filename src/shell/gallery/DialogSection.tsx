/*
 * Draws a button for each kind of dialog and a framed error page. Alert, confirm and toast buttons
 * only call a service and keep no state here. The dialog, bottom sheet and popover are rendered by
 * the section itself: the dialog and popover follow boolean state, while the sheet is opened
 * through its ref. None of the samples acts on a document.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { Modal } from '@/ui/components/Modal';
import { Popover } from '@/ui/components/Popover';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { Sample } from './Sample';

/**
 * Shared by the bottom sheet and the popover, so both show the same menu. `as const` keeps the
 * icon names as literal types instead of widening them to `string`. The titles serve as React keys
 * and must differ.
 */
const entries = [
  { title: 'Rename', icon: 'basic-edit' },
  { title: 'Star', icon: 'basic-star' },
  { title: 'Delete', icon: 'basic-trash' },
] as const;

/**
 * The content ends in a space because the underlined text is passed separately. No callbacks are
 * given, so this shows only the look of the alert.
 */
const openAlert = () =>
  AlertService.show({
    image: ImageAssets.TOAST_ERROR,
    title: 'Error',
    content: 'The document could not be opened. ',
    textUnderline: 'Get help',
  });

/**
 * Shows the fullest form, with two buttons and a check box that has its own text. Without
 * callbacks, confirming has no effect on data.
 */
const openConfirm = () =>
  ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Delete this document?',
    content: 'People you shared it with lose it too.',
    labelButtonYes: 'Delete',
    labelButtonNo: 'Cancel',
    checkBox: true,
    contentCheckbox: 'Tell the others',
  });

/**
 * The overlays stay in the tree while closed and get their visibility from state or the ref. They
 * stand after the visible content, outside the column of buttons, so they don't take part in its
 * spacing.
 */
export function DialogSection() {
  // The sheet has no visibility flag here. Its handle is null until it has mounted, hence the
  // optional call in `onPress`.
  const sheet = useRef<BottomSheetHandle>(null);
  // Points at the `View` around the button, which the popover uses as its anchor.
  // `collapsable={false}` matters on Android: React Native may otherwise remove a view that only
  // does layout, leaving no native view to measure.
  const menuButton = useRef<View>(null);
  // The dialog is controlled, so each way of closing it has to set this to false. Both `onDismiss`
  // and the backdrop do so; setting it twice is harmless.
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  // `onClose` has to reset this, or pressing the button again would set true over true and change
  // nothing.
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  return (
    <>
      <View style={styles.buttons}>
        <Button type="secondary" label="Alert" onPress={openAlert} />
        <Button type="secondary" label="Confirm" onPress={openConfirm} />
        <Button type="secondary" label="Dialog" onPress={() => setIsDialogOpen(true)} />
        <Button type="secondary" label="Bottom sheet" onPress={() => sheet.current?.open()} />
        <View ref={menuButton} collapsable={false}>
          <Button type="secondary" label="Popover" onPress={() => setIsMenuOpen(true)} />
        </View>
        <Button
          type="secondary"
          label="Success"
          onPress={() => ToastService.success({ msg: 'Document moved', useUndo: true })}
        />
        <Button type="secondary" label="Info" onPress={() => ToastService.info({ msg: 'You are back online' })} />
        <Button
          type="secondary"
          label="Warning"
          onPress={() => ToastService.warning({ msg: 'Storage is almost full' })}
        />
        <Button type="secondary" label="Failure" onPress={() => ToastService.error({ msg: 'Something went wrong' })} />
      </View>

      <Sample name="error page">
        <View style={styles.page}>
          <ErrorContainer onPrimaryPress={() => {}} onSecondaryPress={() => {}} />
        </View>
      </Sample>

      <Modal
        isVisible={isDialogOpen}
        layout
        title="File info"
        onDismiss={() => setIsDialogOpen(false)}
        onBackdropPress={() => setIsDialogOpen(false)}
      >
        <Text gray>Quarterly report.pdf, 2.4 MB</Text>
      </Modal>
      <BottomSheet ref={sheet} accessibilityLabel="Document actions">
        {entries.map((item, index) => (
          <SelectorItem key={item.title} item={item} index={index} />
        ))}
      </BottomSheet>
      <Popover
        isVisible={isMenuOpen}
        onClose={() => setIsMenuOpen(false)}
        anchor={menuButton}
        arrow={{ width: 24, height: 12 }}
        style={styles.menu}
      >
        {entries.map((item, index) => (
          <SelectorItem key={item.title} item={item} index={index} />
        ))}
      </Popover>
    </>
  );
}

/**
 * The error page gets a fixed height because a scrolling parent gives its children no height to
 * fill. The frame's `overflow` keeps the page inside the rounded border.
 */
const styles = StyleSheet.create({
  buttons: { gap: 12, marginBottom: 24 },
  page: { height: 520, borderWidth: 1, borderColor: Colors.NEUTRAL_20, borderRadius: 8, overflow: 'hidden' },
  menu: { width: 246 },
});
