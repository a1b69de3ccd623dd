/*
 * Offers the stylus settings in a bottom sheet reached from the viewer's more menu. The menu entry
 * puts the sheet into the session's dialog, and the sheet's single row leads on to the pencil mode
 * screen. Closing and navigating are tied together by the choice sheet hook, which also gets the
 * callback that tells the dialog's owner about the end.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { Text } from '@/ui/components/Text';
import { useChoiceSheet } from '@/ui/components/useChoiceSheet';
import { Colors } from '@/ui/theme/colors';
import type { OpenDialog } from '../session/OpenDialog';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

function ModalDocumentSetting({ onClosed }: { onClosed: () => void }) {
  const { t } = useTranslation();
  // Keeps the row clear of the system's own area at the bottom edge of the screen.
  const { bottom } = useSafeAreaInsets();
  const { sheet, closeAnd } = useChoiceSheet(onClosed);

  return (
    <BottomSheet {...sheet} closeOnOverlayTap={false} accessibilityLabel="Document settings">
      <View style={{ paddingBottom: bottom }}>
        <Text type="body1_medium" center accessibilityRole="header" style={styles.title}>
          Document settings
        </Text>
        <SelectorItem
          index={0}
          item={{
            id: 'applePencil',
            title: t(isIOS ? 'settingScreen.applePencil' : 'settingScreen.stylus'),
            icon: 'pencil-mode',
            // The navigation is passed on as a callback, since nothing else in this row would
            // close the sheet.
            onPress: () => closeAnd(() => NavigationService.navigate(RouteName.PENCIL_MODE)),
          }}
        />
      </View>
    </BottomSheet>
  );
}

/** iPhones don't support a stylus. */
export const stylusSettingsEntry =
  (dialog: OpenDialog): ViewerMenuEntry =>
  () =>
    isIOS && !isTablet()
      ? undefined
      : {
          id: 'document-setting',
          title: 'Document settings',
          icon: 'basic-setting',
          // The more menu has already called its own onClosed when this runs, so its closing comes
          // before this sheet is set.
          onPress: () => dialog.set((onClosed) => <ModalDocumentSetting onClosed={onClosed} />),
        };

const styles = StyleSheet.create({
  title: { paddingBottom: 16, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
});
