import { type Ref, type RefObject, useImperativeHandle } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { isIOS, isTablet } from '@/platform/platformFacts';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { Popover } from '@/ui/components/Popover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Shadows } from '@/ui/theme/shadows';
import { useUploadAction } from './useUploadAction';

interface UploadActionProps {
  ref: Ref<{ open(): void }>;
  /** The floating button, beside which tablets show the menu. */
  refTouch: RefObject<View | null>;
  showPopover: boolean;
  setShowPopover: (isShown: boolean) => void;
}

const ARROW = { width: 40, height: 20 };

/** Where a new document may come from. */
export function UploadAction({ ref, refTouch, showPopover, setShowPopover }: UploadActionProps) {
  const { t } = useTranslation();
  const { open, menuSheetRef, uploadFromDevice } = useUploadAction(setShowPopover);
  useImperativeHandle(ref, () => ({ open }));

  const items = (
    <View style={isTablet() ? styles.popoverList : styles.sheetList}>
      <ScaleTouchable scale={0.98} onPress={uploadFromDevice} style={styles.item} accessibilityRole="menuitem">
        <Icon name="basic-upload" />
        <Text type="body2_medium" style={styles.label}>
          {t('uploadAction.uploadFile')}
        </Text>
      </ScaleTouchable>
    </View>
  );
  return isTablet() ? (
    <Popover
      isVisible={showPopover}
      onClose={() => setShowPopover(false)}
      anchor={refTouch}
      placement="above"
      gap={ARROW.height + 8}
      arrow={ARROW}
      style={[styles.popover, isIOS && Shadows.iosPopoverShadow]}
    >
      {items}
    </Popover>
  ) : (
    <BottomSheet ref={menuSheetRef}>{items}</BottomSheet>
  );
}

const styles = StyleSheet.create({
  popover: { borderRadius: 8 },
  popoverList: { paddingVertical: 8 },
  sheetList: { paddingTop: 8, paddingBottom: 24 },
  item: { flexDirection: 'row', alignItems: 'center', minWidth: 280, paddingHorizontal: 24, paddingVertical: 16 },
  label: { marginLeft: 12 },
});
