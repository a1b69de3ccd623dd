/*
 * Builds the alert content for a deleted folder in two steps. The first call fixes the name, and
 * the function it returns creates the element when the alert calls it, so the alert keeps the name
 * it was opened with.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

/** What the alert shows in place of its own content. */
export const renderFolderDeleted = (name?: string) => () => (
  <View style={styles.content}>
    <Image source={ImageAssets.TOAST_WARNING} style={styles.picture} />
    <Text type="body1" bold center accessibilityRole="header">
      Oops, your access permission has been expired
    </Text>
    <Text center gray style={styles.text}>
      <Text type="body2_semiBold">{name}</Text> folder was deleted.
    </Text>
  </View>
);

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  picture: { width: 56, height: 56, marginBottom: 16 },
  text: { marginTop: 8 },
});
