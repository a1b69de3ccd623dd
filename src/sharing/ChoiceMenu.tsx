import { useEffect, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ToastService } from '@/services/dialogs/toastService';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Popover } from '@/ui/components/Popover';
import type { PopoverAlign } from '@/ui/components/positionPopover';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import type { Anchor } from '@/ui/components/useAnchorRectangle';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';
import { Colors } from '@/ui/theme/colors';

export interface Choice<Value extends string> {
  value: Value;
  label: string;
  icon?: IconNameValue;
  /** Shows a divider above the choice, unless it is the first one. */
  line?: boolean;
}

interface ChoiceMenuProps<Value extends string> {
  /** Label for screen readers. */
  title: string;
  isOpen: boolean;
  onClose: () => void;
  choices: Choice<Value>[];
  current?: Value;
  onChoose: (value: Value) => void;
  /** The pressed control. A popover opens beside it. */
  anchor: Anchor;
  align?: PopoverAlign;
  /** By default only on tablets. Set it on phones if a sheet is already open. */
  asPopover?: boolean;
}

const WIDTH = 246;
const ROW_HEIGHT = 56;

const SHEET_CHECK = { name: 'basic-check' } as const;
const POPOVER_CHECK = { name: 'basic-checkbox', size: 30 } as const;

function Choices<Value extends string>(
  props: ChoiceMenuProps<Value> & { check: typeof SHEET_CHECK | typeof POPOVER_CHECK },
) {
  const { choices, current, onChoose, onClose, check } = props;
  const items = choices.map(({ value, label, icon, line }, index) => (
    <ScaleTouchable
      key={value}
      accessibilityRole="menuitem"
      accessibilityLabel={label}
      accessibilityState={{ selected: value === current }}
      aria-current={value === current}
      onPress={() => {
        onClose();
        onChoose(value);
      }}
      style={[styles.row, line && index > 0 && styles.line]}
    >
      {icon && <Icon name={icon} color={Colors.NEUTRAL_60} />}
      <Text style={styles.label}>{label}</Text>
      {value === current && <Icon {...check} color={Colors.PRIMARY} />}
    </ScaleTouchable>
  ));
  return <View accessibilityRole="menu">{items}</View>;
}

function SheetMenu<Value extends string>(props: ChoiceMenuProps<Value>) {
  const sheet = useRef<BottomSheetHandle>(null);
  useEffect(() => (props.isOpen ? sheet.current?.open() : sheet.current?.close()), [props.isOpen]);
  return (
    <BottomSheet ref={sheet} accessibilityLabel={props.title} onClosed={props.onClose}>
      <View style={styles.sheet}>
        <Choices {...props} check={SHEET_CHECK} />
      </View>
    </BottomSheet>
  );
}

function PopoverMenu<Value extends string>(props: ChoiceMenuProps<Value>) {
  const window = useWindowDimensions();
  const { isOpen, onClose, anchor, align = 'end', title } = props;
  // The sheet or card with the anchor moves to another place in the new window.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the window changes
  useEffect(() => onClose(), [window.width, window.height]);
  return (
    <Popover
      isVisible={isOpen}
      onClose={onClose}
      anchor={anchor}
      align={align}
      style={styles.popover}
      accessibilityLabel={title}
    >
      <Choices {...props} check={POPOVER_CHECK} />
    </Popover>
  );
}

/** Shows choices in a sheet on phones and in a popover on tablets. */
export function ChoiceMenu<Value extends string>({ asPopover = isTablet(), ...props }: ChoiceMenuProps<Value>) {
  // The toast for the previous choice may still appear and would cover the menu.
  useEffect(() => (props.isOpen ? ToastService.moveToastsToTop() : undefined), [props.isOpen]);
  return asPopover ? <PopoverMenu {...props} /> : <SheetMenu {...props} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: ROW_HEIGHT, paddingHorizontal: 24, gap: 12 },
  line: { borderTopWidth: 1, borderTopColor: Colors.NEUTRAL_20 },
  label: { flex: 1 },
  sheet: { paddingBottom: 24 },
  popover: { width: WIDTH },
});
