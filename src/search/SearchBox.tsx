/*
 * Draws the search bar: a back button, the text field with a search icon or folder chip, and a
 * clear button while there is text. The text belongs to the parent, which gets each edit through
 * `onChange` and the reset through `onClear`; only the focus highlight is kept here. Both ways of
 * going back run through `leave`, which resets the text before it navigates.
 */
import { useRef, useState } from 'react';
import { Keyboard, StyleSheet, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '@/platform/platformInfo';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { textStyles } from '@/ui/theme/textStyles';
import { useBackKey } from '@/ui/useBackKey';

interface SearchBoxProps {
  value: string;
  onChange: (text: string) => void;
  onClear: () => void;
  /** Set if the user searches a folder instead of the whole tab. */
  folderName?: string;
}

const MAX_FOLDER_NAME_LENGTH = 9;

/**
 * Names of up to nine characters stay whole. "Contracts" has nine and is unchanged, while
 * "Agreements" has ten and becomes "Agreement...", which is longer than the limit because the dots
 * are added on top.
 */
const shorten = (name: string) =>
  name.length > MAX_FOLDER_NAME_LENGTH ? `${name.slice(0, MAX_FOLDER_NAME_LENGTH)}...` : name;

const FolderChip = ({ name }: { name: string }) => (
  <View style={styles.chip}>
    <Icon name="basic-search" size={16} />
    <Text type="caption" color={Colors.NEUTRAL_80}>
      {shorten(name)}
    </Text>
  </View>
);

/** Search bar that replaces a screen's header. */
export function SearchBox({ value, onChange, onClear, folderName }: SearchBoxProps) {
  const field = useRef<TextInput>(null);
  const goBack = useGoBack();
  const [isFocused, setIsFocused] = useState(false);
  const { top } = useSafeAreaInsets();
  // Compares with undefined instead of testing for a truthy value, because the folder screen
  // passes an empty string for a folder without a name. That must still count as a folder search.
  const isInFolder = folderName !== undefined;
  const placeholder = isInFolder ? 'Search' : 'Search by folder or document name';

  // Blurring the field triggers its `onBlur`, which also removes the focus border.
  const clear = () => {
    Keyboard.dismiss();
    field.current?.blur();
    onClear();
  };
  // Resets the text first, so a screen that stays mounted does not show the old text on return.
  const leave = () => {
    clear();
    goBack();
  };
  useBackKey(leave);

  // On iOS the safe area inset is added to the padding, so an inset of 47 gives 59. Other
  // platforms get a fixed 12.
  return (
    <View style={[styles.bar, { paddingTop: isIOS ? top + 12 : 12 }]}>
      <ScaleTouchable accessibilityLabel="Back" onPress={leave}>
        <Icon name="basic-chevron-left" />
      </ScaleTouchable>
      <View style={[styles.box, isFocused && styles.focused]}>
        {isInFolder ? <FolderChip name={folderName} /> : <Icon name="basic-search" />}
        <TextInput
          ref={field}
          value={value}
          onChangeText={onChange}
          placeholder={placeholder}
          placeholderTextColor={Colors.NEUTRAL_40}
          accessibilityLabel={placeholder}
          autoFocus
          autoCorrect={false}
          autoCapitalize="none"
          allowFontScaling={false}
          onFocus={() => setIsFocused(true)}
          onBlur={() => setIsFocused(false)}
          style={[textStyles.body2, styles.field]}
        />
        {!!value && (
          <ScaleTouchable accessibilityLabel="Clear" onPress={clear}>
            <Icon name="basic-close" />
          </ScaleTouchable>
        )}
      </View>
    </View>
  );
}

/**
 * The cast on `outlineStyle` is there because the style's type does not list 'none'. `minWidth: 0`
 * lets the field shrink beside the chip.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 24, paddingBottom: 12 },
  box: {
    flex: 1,
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_30,
  },
  focused: { borderColor: Colors.SECONDARY_50 },
  field: { flex: 1, minWidth: 0, height: '100%', padding: 0, outlineStyle: 'none' as 'solid' },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 32,
    paddingHorizontal: 8,
    borderRadius: 4,
    backgroundColor: Colors.NEUTRAL_10,
  },
});
