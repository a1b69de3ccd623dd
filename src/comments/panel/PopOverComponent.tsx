/*
 * Shows a "More" button that opens a small menu for an entry, with Edit for its author and Delete
 * in either case. The component holds only whether the menu is open; the work itself is done by
 * the callbacks it is given. Edit runs at once, while Delete first goes through a confirmation
 * dialog.
 */
import { memo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { Popover } from '@/ui/components/Popover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';
import { ImageAssets } from '@/ui/images/imageAssets';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';

const Option = ({ icon, label, onPress }: { icon: IconNameValue; label: string; onPress: () => void }) => (
  <ScaleTouchable accessibilityRole="menuitem" accessibilityLabel={label} onPress={onPress} style={styles.option}>
    <Icon name={icon} />
    <Text style={styles.label}>{label}</Text>
  </ScaleTouchable>
);

interface PopOverProps {
  type?: string;
  isOwnerComment: boolean;
  /**
   * Pass stable functions here: `memo` compares props by identity, so a new function in each
   * render would make it useless.
   */
  handlePressEdit: () => void;
  handlePressDelete: () => void;
  onCloseModal: () => void;
}

/**
 * Typed as plain strings so that `includes` accepts whatever `type` holds. An author who deletes a
 * Freetext entry is asked about a "comment"; for a type outside this list, the dialog says
 * "annotation".
 */
const writtenTypes: string[] = [AnnotationNodeName.Comment, AnnotationNodeName.Freetext];

/** Menu of an entry. The choices depend on whether the user is its author. */
export const PopOverComponent = memo(function PopOverComponent({
  type = '',
  isOwnerComment,
  handlePressEdit,
  handlePressDelete,
  onCloseModal,
}: PopOverProps) {
  const trigger = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Returns a press handler that closes the menu before it acts, so the menu isn't left open
  // behind the confirmation dialog.
  const choose = (act: () => void) => () => {
    setIsOpen(false);
    act();
  };

  const askBeforeDeleting = () => {
    const word = writtenTypes.includes(type) ? 'comment' : 'annotation';
    // Runs before the user has answered, so its effect remains even if they choose Cancel. Only
    // `handlePressDelete` waits for the confirmation.
    onCloseModal();
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      ...(isOwnerComment
        ? { title: `Delete ${word}`, content: `Do you want to delete this ${word}?`, labelButtonYes: 'Yes' }
        : {
            title: 'Delete annotation',
            content: 'You are about to delete an annotation made by another user. Do you want to proceed?',
            labelButtonYes: 'Confirm',
          }),
      labelButtonNo: 'Cancel',
      onPressYes: handlePressDelete,
    });
  };

  // The popover is anchored to this view. `collapsable={false}` stops Android from removing the
  // view from the native hierarchy, where it could no longer be measured.
  return (
    <View ref={trigger} collapsable={false} style={styles.trigger}>
      <ScaleTouchable accessibilityLabel="More" onPress={() => setIsOpen(true)}>
        <Icon name="basic-more-vertical" />
      </ScaleTouchable>
      <Popover isVisible={isOpen} onClose={() => setIsOpen(false)} anchor={trigger} accessibilityLabel="Actions">
        <View accessibilityRole="menu" style={styles.options}>
          {isOwnerComment && <Option icon="basic-edit-3" label="Edit" onPress={choose(handlePressEdit)} />}
          <Option icon="basic-trash" label="Delete" onPress={choose(askBeforeDeleting)} />
        </View>
      </Popover>
    </View>
  );
});

const styles = StyleSheet.create({
  trigger: { marginLeft: 16 },
  options: { paddingHorizontal: 24 },
  option: { flexDirection: 'row', alignItems: 'center', paddingVertical: 16 },
  label: { marginLeft: 16 },
});
