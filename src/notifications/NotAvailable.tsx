/*
 * Shows an alert telling the user that a feature can't be used in the mobile app yet.
 * showNotAvailable hands AlertService two render functions, one for the picture with a link to the
 * web app and one for the support link. Both links open through openExternalLink.
 */
import { Image, StyleSheet, View } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { isTablet } from '@/platform/platformInfo';
import { CONTACT_SUPPORT, DOMAIN_TAVIX } from '@/platform/settings/externalPages';
import { AlertService } from '@/services/dialogs/alertService';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

const Explanation = () => (
  <View>
    <Image source={ImageAssets.FEATURE_NOT_AVAILABLE} resizeMode="contain" style={styles.image} />
    <Text type="body1" bold center accessibilityRole="header">
      Sorry, this feature isn’t available right now
    </Text>
    <Text center gray style={styles.text}>
      We’re working hard to bring this feature to you on the mobile app. You can still get access to it on the web app:{' '}
      <Text color={Colors.INFORMATION} underline onPress={() => void openExternalLink(DOMAIN_TAVIX)}>
        {DOMAIN_TAVIX}
      </Text>
    </Text>
  </View>
);

const Help = () => (
  <Text center gray style={styles.help}>
    Still need help?{' '}
    <Text underline onPress={() => void openExternalLink(CONTACT_SUPPORT)}>
      Contact support
    </Text>
  </Text>
);

export const showNotAvailable = () =>
  AlertService.show({
    contentCustom: () => <Explanation />,
    contentBottom: () => <Help />,
    labelButtonNo: 'Got it',
  });

/**
 * isTablet() is read once, when the module loads, so the picture height is fixed from then on: 260
 * on a tablet, 195 elsewhere. The components above can use styles because they read it only when
 * rendered.
 */
const styles = StyleSheet.create({
  image: { alignSelf: 'center', width: '100%', height: isTablet() ? 260 : 195, marginBottom: 16 },
  text: { marginTop: 8 },
  help: { marginTop: 16 },
});
