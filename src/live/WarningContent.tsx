/*
 * Lays out a warning image, a centred title and a text below each other, as the shared body of the
 * alerts that need formatted text.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

interface Props {
  title: string;
  /**
   * Rendered inside a `Text`, so callers pass inline content and nest further `Text` elements for
   * emphasis.
   */
  text: ReactNode;
}

/** Alert content for texts that contain formatting. */
export const WarningContent = ({ title, text }: Props) => (
  <View style={styles.content}>
    <Image source={ImageAssets.TOAST_WARNING} style={styles.image} />
    <Text type="body1" bold center accessibilityRole="header">
      {title}
    </Text>
    <Text center gray style={styles.text}>
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  image: { width: 56, height: 56, marginBottom: 16 },
  text: { marginTop: 8 },
});
