/*
 * Draws the title row of the picker in one of two layouts, chosen by whether onBack is given. With
 * it, a back button stands before the title and a line closes the row; without it, the title is
 * centred.
 */
import { StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

interface HeaderPickerProps {
  title: string;
  /** Only set while a folder is open. */
  onBack?: () => void;
}

export const HeaderPicker = ({ title, onBack }: HeaderPickerProps) => (
  <View style={[styles.header, onBack ? styles.folder : styles.top]}>
    {onBack && (
      <ScaleTouchable onPress={onBack} accessibilityLabel="Back">
        <Icon name="basic-chevron-left" />
      </ScaleTouchable>
    )}
    <Text type="body1_semiBold" numberOfLines={1} accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
  </View>
);

/**
 * The title may shrink, so a long folder name is cut to one line beside the back button.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', minHeight: 40, paddingHorizontal: 24 },
  top: { justifyContent: 'center' },
  folder: { gap: 8, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  title: { flexShrink: 1 },
});
