import { StyleSheet } from 'react-native';
import { isTablet } from '@/platform/platformFacts';
import { Colors } from '@/ui/theme/colors';

/** The white page that the full-screen notices share. */
export const noticeStyles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    backgroundColor: Colors.WHITE,
    paddingHorizontal: isTablet() ? '15%' : 24,
  },
  pageCentered: { justifyContent: 'center' },
  title: { marginTop: 24 },
  text: { marginTop: 8 },
});
