/*
 * Renders a button with the label of the current role, and a menu anchored to that button.
 * Pressing the button opens the menu, and a choice is passed to `onChange` only if it differs from
 * the current role. The role itself belongs to the parent, so the button shows a new label once
 * the parent passes a new `permission`.
 */
import { useRef, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { ChoiceMenu } from './ChoiceMenu';
import { SHARE_PERMISSION_ENUM, type ShareOption } from './sharingVocabulary';

/**
 * One `Role` type ties the current value, the options and the callback together, so a caller can't
 * offer a role that its callback doesn't accept.
 */
interface PermissionContainerProps<Role extends string> {
  permission: Role;
  options: ShareOption<Role>[];
  /**
   * Not called when the user picks the role that is already set, so callers needn't filter out
   * such choices.
   */
  onChange: (permission: Role) => void;
  asPopover?: boolean;
}

/** Shows a role, and lets the user choose another one. */
export function PermissionContainer<Role extends string>({
  permission,
  options,
  onChange,
  asPopover,
}: PermissionContainerProps<Role>) {
  const button = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  // A role without an entry has no label. The button is then without text, and the accessibility
  // label ends after "Permission: ".
  const label = SHARE_PERMISSION_ENUM[permission];
  return (
    <>
      <ScaleTouchable
        ref={button}
        onPress={() => setIsOpen(true)}
        accessibilityLabel={`Permission: ${label ?? ''}`}
        style={styles.button}
      >
        <Text color={Colors.SECONDARY_100}>{label}</Text>
        <Icon name="basic-dropdown-down" size={16} color={Colors.SECONDARY_100} />
      </ScaleTouchable>
      <ChoiceMenu
        title="Permission"
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        anchor={button}
        align="start"
        asPopover={asPopover}
        choices={options}
        current={permission}
        onChoose={(value) => value !== permission && onChange(value)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    height: 32,
    paddingLeft: 12,
    paddingRight: 4,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.NEUTRAL_30,
  },
});
