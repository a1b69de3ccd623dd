/*
 * Builds the settings page: the user, the language, the stylus, links to help pages, feedback,
 * signing out and the app's version. The entries navigate to other screens, open external pages or
 * call `handleSignOut`; the page itself keeps no state. `hasSections` is worked out once, when the
 * module loads, and decides whether the stylus entry and the headings around it appear.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { CONTACT_SUPPORT, HELP_CENTER, TERMS_OF_USE } from '@/platform/settings/externalPages';
import { useControlUserInfo } from '@/session/useControlUserInfo';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { SectionHeader } from './SectionHeader';
import { SectionItem } from './SectionItem';
import { SettingHeader } from './SettingHeader';
import { SettingLanguage } from './SettingLanguage';

// iPhones support no stylus, and their few entries need no headings.
const hasSections = !isIOS || isTablet();

/**
 * Ends with the heading of the next section, whose entries follow in `Setting`. That way one
 * condition removes both headings and the stylus entry together. Anything placed between this
 * component and the help entry would land under the support heading.
 */
function DocumentSection() {
  const { t } = useTranslation();
  return (
    <>
      <SectionHeader title={t('settingScreen.documentSection')} />
      <SectionItem
        iconLeft="pencil-mode"
        text={t(isIOS ? 'settingScreen.applePencil' : 'settingScreen.stylus')}
        iconRight="basic-chevron-right"
        onPress={() => NavigationService.navigate(RouteName.PENCIL_MODE)}
      />
      <SectionHeader title={t('settingScreen.supportSection')} />
    </>
  );
}

/**
 * The order of the children is the order on the screen. `SettingLanguage` brings its own heading
 * and decides by itself whether to appear, so it needs no condition here.
 */
export function Setting() {
  const { t } = useTranslation();
  // The version shown at the bottom and the action for signing out come from the same hook, so
  // this screen holds no session logic.
  const { version, handleSignOut } = useControlUserInfo();
  // On an iPhone `hasSections` is false, so the help entry directly follows the user and language
  // parts. An Android phone gets the headings, because `!isIOS` alone is enough. The feedback
  // entry draws lines on both sides, which sets it apart from the links above and from signing out
  // below.
  return (
    <View style={styles.page}>
      <TavixHeader title={t('settingScreen.header')} />
      <ScrollView showsVerticalScrollIndicator={false}>
        <SettingHeader />
        <SettingLanguage />
        {hasSections && <DocumentSection />}
        <SectionItem
          iconLeft="help"
          text={t('settingScreen.helpCenter')}
          onPress={() => openExternalLink(HELP_CENTER)}
        />
        <SectionItem
          iconLeft="contact-support"
          text={t('settingScreen.contactSupport')}
          onPress={() => openExternalLink(CONTACT_SUPPORT)}
        />
        <SectionItem
          iconLeft="info-outline"
          text={t('settingScreen.termsOfUse')}
          onPress={() => openExternalLink(TERMS_OF_USE)}
        />
        <SectionItem
          iconLeft="basic-starred"
          iconLeftColor={Colors.WARNING_50}
          text={t('settingScreen.shareFeedback')}
          isBordered
          iconRight="basic-chevron-right"
          onPress={() => NavigationService.navigate(RouteName.FEEDBACK)}
        />
        <SectionItem iconLeft="sign-out" text={t('settingScreen.signOut')} onPress={handleSignOut} />
        <Text type="caption" center color={Colors.NEUTRAL_50} style={styles.version}>
          {`${t('settingScreen.version')} ${version}`}
        </Text>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  version: { marginVertical: 24 },
});
