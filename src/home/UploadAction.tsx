/*
 * Renders the upload menu in a popover on tablets and in a bottom sheet on phones, with the same
 * three entries. The parent opens it through the ref, and useUploadAction decides which of the two
 * containers reacts. A pressed entry passes its source name back to that hook, which closes the
 * menu and starts the source. The popover's visibility belongs to the parent, while the sheet is
 * driven through its own handle.
 */
import { type ReactNode, type Ref, type RefObject, useImperativeHandle } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet, View } from 'react-native';
import { ModalPickerFiles } from '@/cloud/ModalPickerFiles';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { Popover } from '@/ui/components/Popover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Shadows } from '@/ui/theme/shadows';
import { useUploadAction } from './useUploadAction';

interface UploadActionProps {
  /**
   * Gives the parent just open(), so it needn't know which container is used.
   */
  ref: Ref<{ open(): void }>;
  /** The floating button. Tablets show the menu next to it. */
  refTouch: RefObject<View | null>;
  /**
   * Has an effect on tablets only. On phones the sheet ignores it.
   */
  showPopover: boolean;
  setShowPopover: (isShown: boolean) => void;
}

/**
 * The height is also part of the popover's gap: 20 + 8 = 28 between button and popover.
 */
const ARROW = { width: 40, height: 20 };

/**
 * One entry of the menu. The children are the icon or logo in front of the label.
 */
function MenuItem({ label, children, onPress }: { label: string; children: ReactNode; onPress: () => void }) {
  return (
    <ScaleTouchable scale={0.98} onPress={onPress} style={styles.item} accessibilityRole="menuitem">
      {children}
      <Text type="body2_medium" style={styles.label}>
        {label}
      </Text>
    </ScaleTouchable>
  );
}

/** Menu with the sources for new documents. */
export function UploadAction({ ref, refTouch, showPopover, setShowPopover }: UploadActionProps) {
  const { t } = useTranslation();
  const { open, menuSheetRef, openModalPickFile } = useUploadAction(setShowPopover);
  // Has no dependency list, so the handle is renewed after each render and open() uses the current
  // setShowPopover.
  useImperativeHandle(ref, () => ({ open }));

  // Built once for both containers; only the padding of the list differs. The source names must be
  // keys of the table in useUploadAction, which its parameter type enforces.
  const items = (
    <View accessibilityRole="menu" style={isTablet() ? styles.popoverList : styles.sheetList}>
      <MenuItem label={t('uploadAction.uploadFile')} onPress={() => openModalPickFile('Local')}>
        <Icon name="basic-upload" />
      </MenuItem>
      <MenuItem label={t('uploadAction.importGoogleDriveFile')} onPress={() => openModalPickFile('Google')}>
        <Image source={ImageAssets.LOGO_GOOGLE_DRIVE} resizeMode="contain" style={styles.logo} />
      </MenuItem>
      <MenuItem label={t('uploadAction.importDropboxFile')} onPress={() => openModalPickFile('Dropbox')}>
        <Image source={ImageAssets.LOGO_DROPBOX} resizeMode="contain" style={styles.logo} />
      </MenuItem>
    </View>
  );
  // Just one container is mounted, so menuSheetRef stays null on tablets. Code that opens or
  // closes the menu must therefore check the device first, as the hook does.
  const menu = isTablet() ? (
    <Popover
      isVisible={showPopover}
      onClose={() => setShowPopover(false)}
      anchor={refTouch}
      placement="above"
      gap={ARROW.height + 8}
      arrow={ARROW}
      style={[styles.popover, isIOS && Shadows.iosPopoverShadow]}
      accessibilityLabel="Upload"
    >
      {items}
    </Popover>
  ) : (
    <BottomSheet ref={menuSheetRef} accessibilityLabel="Upload">
      {items}
    </BottomSheet>
  );
  // The file picker is mounted beside the menu rather than inside it, so it doesn't disappear when
  // the menu closes.
  return (
    <>
      {menu}
      <ModalPickerFiles />
    </>
  );
}

/**
 * The logos have a fixed size, because the images would otherwise take their own dimensions. The
 * minimum width of an entry also sets how narrow the popover can get.
 */
const styles = StyleSheet.create({
  popover: { borderRadius: 8 },
  popoverList: { paddingVertical: 8 },
  sheetList: { paddingTop: 8, paddingBottom: 24 },
  item: { flexDirection: 'row', alignItems: 'center', minWidth: 280, paddingHorizontal: 24, paddingVertical: 16 },
  logo: { width: 24, height: 24 },
  label: { marginLeft: 12 },
});
