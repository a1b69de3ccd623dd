/*
 * Draws one selectable workspace: an image, a name with an optional role below it, and a check
 * mark if it is selected.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

/**
 * Without `onPress` the row is disabled but looks the same.
 */
interface WorkspaceRowProps {
  image: ReactNode;
  name?: string;
  role?: string;
  isSelected: boolean;
  onPress?: () => void;
}

/**
 * The role is converted to a boolean because an empty string would otherwise be rendered directly
 * inside a `View`, where React Native doesn't allow text.
 */
export const WorkspaceRow = ({ image, name, role, isSelected, onPress }: WorkspaceRowProps) => (
  <ScaleTouchable
    style={[styles.row, isSelected && styles.selected]}
    onPress={onPress}
    disabled={!onPress}
    hitSlop={8}
    accessibilityRole="button"
    accessibilityState={{ selected: isSelected }}
    accessibilityLabel={role ? `${name}, ${role}` : name}
  >
    {image}
    <View style={styles.texts}>
      <Text type="body2_medium" numberOfLines={1}>
        {name}
      </Text>
      {!!role && (
        <Text type="caption_normal" gray numberOfLines={1}>
          {role}
        </Text>
      )}
    </View>
    {isSelected && <Icon name="basic-check" size={20} color={Colors.PRIMARY} />}
  </ScaleTouchable>
);

/**
 * `texts` takes the free width, which pushes the check mark to the edge and cuts long names to one
 * line.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    marginHorizontal: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 8,
  },
  selected: { backgroundColor: Colors.SECONDARY_10 },
  texts: { flex: 1, marginHorizontal: 12 },
});
