/*
 * Stacks a picture, an optional title, a text and optional children in a centred column. The
 * caller supplies the picture and all wording, as `FailedList` does when it adds a retry button.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { Text } from './Text';

interface ListNoticeProps {
  image: ImageSourcePropType;
  title?: string;
  text: string;
  /** For example, a retry button. */
  children?: ReactNode;
}

/** Shown instead of a list's items, to explain why there are none. */
export const ListNotice = ({ image, title, text, children }: ListNoticeProps) => (
  <View style={styles.block}>
    <Image source={image} resizeMode="contain" style={styles.image} />
    {title && (
      <Text type="body2_medium" center style={styles.title}>
        {title}
      </Text>
    )}
    <Text type="caption" gray center>
      {text}
    </Text>
    {children}
  </View>
);

/**
 * The image's box has a fixed size, so the text below doesn't jump when the picture appears, and
 * `contain` fits other proportions into it without cropping.
 */
const styles = StyleSheet.create({
  block: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 48 },
  image: { width: 180, height: 165, marginBottom: 16 },
  title: { marginBottom: 6 },
});
