import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, type ImageStyle, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformFacts';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

interface Props {
  image: ImageSourcePropType;
  imageStyle: ImageStyle;
  title: string;
  text: ReactNode;
  /** The widest that the text may run. */
  textWidth?: number;
  /** Below the text on tablets, at the bottom of the page on phones. */
  buttons?: ReactNode;
  sideMargin?: number | `${number}%`;
}

/** The white page that covers the app with a notice. */
export function NoticePage({
  image,
  imageStyle,
  title,
  text,
  textWidth,
  buttons,
  sideMargin = isTablet() ? '15%' : 24,
}: Props) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingHorizontal: sideMargin, paddingTop: top, paddingBottom: bottom }]}>
      <View style={[styles.content, !isTablet() && styles.fill]}>
        <Image source={image} style={imageStyle} resizeMode="contain" />
        <Text type="body1_semiBold" center style={styles.title}>
          {title}
        </Text>
        <Text center gray style={[styles.text, { maxWidth: textWidth }]}>
          {text}
        </Text>
      </View>
      {buttons && <View style={isTablet() ? styles.buttonsBelow : styles.buttonsAtBottom}>{buttons}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', backgroundColor: Colors.WHITE },
  content: { alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1 },
  title: { marginTop: 24 },
  text: { marginTop: 8 },
  buttonsBelow: { marginTop: 40, alignItems: 'center' },
  buttonsAtBottom: { marginBottom: 40, alignItems: 'center' },
});
