/*
 * Wraps the pencil settings in a page with a header, choosing both the title and the content by
 * platform.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS } from '@/platform/platformInfo';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { PencilModeAndroid } from './PencilModeAndroid';
import { PencilModeIOS } from './PencilModeIOS';

export function PencilMode() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  // The bottom inset pads the page and not the scrolled content, so the list ends above the home
  // indicator or the navigation bar.
  return (
    <View style={[styles.page, { paddingBottom: bottom }]}>
      <TavixHeader title={t(isIOS ? 'pencilModeScreen.headerIos' : 'pencilModeScreen.headerAndroid')} />
      <ScrollView>{isIOS ? <PencilModeIOS /> : <PencilModeAndroid />}</ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
