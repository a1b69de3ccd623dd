/*
 * Builds the alert content that asks the user to log in again with Google and names the account's
 * email. The exported function returns a finished element, so a hook without JSX can use it.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

const ContentModalEnableGoogleSignInSuccess = ({ email }: { email?: string }) => (
  <View style={styles.content}>
    <Image source={ImageAssets.TOAST_WARNING} style={styles.picture} />
    <Text type="body1" bold center accessibilityRole="header">
      Log in again
    </Text>
    <Text center gray style={styles.text}>
      Your sign-in method has been changed to Google.{'\n'}Please log in with Google account{' '}
      <Text type="body2_semiBold">{email}</Text> to continue your work.
    </Text>
  </View>
);

/**
 * Without an email the text stays the same, with nothing in the address's place.
 */
export const renderCustomContentModalEnableGoogleSignInSuccess = (email?: string) => (
  <ContentModalEnableGoogleSignInSuccess email={email} />
);

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  picture: { width: 56, height: 56, marginBottom: 16 },
  text: { marginTop: 8 },
});
