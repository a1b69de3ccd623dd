import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Colors } from '../theme/colors';

interface ScrollPageProps {
  /** For pages with a background of their own. */
  isTransparent?: boolean;
  children: ReactNode;
  /** Lays out the content. */
  style?: StyleProp<ViewStyle>;
}

/**
 * Page that fills its parent, and scrolls if the content needs more room. To stretch a child, use `flexGrow`: with
 * `flex`, its content wouldn't count, and would end up under the next child.
 */
export const ScrollPage = ({ isTransparent, children, style }: ScrollPageProps) => (
  <ScrollView
    bounces={false}
    keyboardShouldPersistTaps="handled"
    style={!isTransparent && styles.white}
    contentContainerStyle={[styles.content, style]}
  >
    {children}
  </ScrollView>
);

const styles = StyleSheet.create({
  white: { backgroundColor: Colors.WHITE },
  content: { flexGrow: 1 },
});
