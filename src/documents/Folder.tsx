/*
 * Draws a white folder icon centred on a rounded, coloured square in one of three sizes.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

/**
 * Side of the square. The icon stays at 22, so `type32` leaves 5 around it and `type44` leaves 11.
 */
const sizes = { type32: 32, type36: 36, type44: 44 };

interface FolderProps {
  /**
   * An empty string falls back to the primary colour, just like a missing value.
   */
  color?: string;
  type?: keyof typeof sizes;
  wrapperStyle?: StyleProp<ViewStyle>;
}

/** Folder icon on the folder's own colour. */
export const Folder = ({ color, type = 'type44', wrapperStyle }: FolderProps) => {
  const size = sizes[type];
  return (
    <View style={[styles.icon, { width: size, height: size, backgroundColor: color || Colors.PRIMARY }, wrapperStyle]}>
      <Icon name="folder" size={22} color={Colors.WHITE} />
    </View>
  );
};

const styles = StyleSheet.create({
  icon: { borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
