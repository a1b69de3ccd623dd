/*
 * Lays out a full-screen notice from content and optional buttons, keeping both clear of the
 * device's safe areas. On phones the content fills the spare height and pushes the buttons down;
 * on tablets both sit centred as one group.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformFacts';
import { Colors } from '@/ui/theme/colors';

interface Props {
  children: ReactNode;
  /** Below the text on tablets, at the bottom of the page on phones. */
  buttons?: ReactNode;
  /**
   * Padding on each side. A percentage is taken of the parent's width: 15% of 1000 is 150, which
   * leaves 700 for the content.
   */
  sideMargin?: number | `${number}%`;
}

/** The white page that covers the app with a notice. */
export function NoticePage({ children, buttons, sideMargin = isTablet() ? '15%' : 24 }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingHorizontal: sideMargin, paddingTop: top, paddingBottom: bottom }]}>
      <View style={[styles.content, !isTablet() && styles.fill]}>{children}</View>
      {buttons && <View style={isTablet() ? styles.buttonsBelow : styles.buttonsAtBottom}>{buttons}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', backgroundColor: Colors.WHITE },
  content: { alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1 },
  buttonsBelow: { marginTop: 40, alignItems: 'center' },
  buttonsAtBottom: { marginBottom: 40, alignItems: 'center' },
});
