/*
 * Lays out an image, a title, a text and optional buttons on a scrollable page inside a fullscreen
 * modal. The caller owns the visibility and may adjust the animation; the page handles safe areas
 * and the difference between phones and tablets. Children are placed after the scrollable page, so
 * they don't scroll with it.
 */
import type { ComponentProps, ReactNode } from 'react';
import { Image, type ImageSourcePropType, type ImageStyle, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isTablet } from '@/platform/platformInfo';
import { Modal } from '@/ui/components/Modal';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';

type ModalProps = ComponentProps<typeof Modal>;

/**
 * Only these modal props are open to callers. The rest, such as `fullscreen`, is fixed by the
 * page.
 */
interface Props extends Pick<ModalProps, 'isVisible' | 'animationOut' | 'animationInTiming' | 'animationOutTiming'> {
  image: ImageSourcePropType;
  imageStyle: ImageStyle;
  title: string;
  text: ReactNode;
  /** Maximum width of the text. */
  textWidth?: number;
  /** Below the text on tablets, at the bottom of the page on phones. */
  buttons?: ReactNode;
  /** Shown on top of the page. */
  children?: ReactNode;
}

/** Notice that covers the whole app. */
export function NoticePage({ image, imageStyle, title, text, textWidth, buttons, children, ...modal }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  // The caller's props are spread last, so an `animationOut` of "slideOutLeft" replaces the
  // default fade. On phones the content grows to fill the free height, which pushes the buttons to
  // the bottom; on tablets it keeps its own height, and the page centres both together.
  return (
    <Modal accessibilityLabel={title} fullscreen animationIn="fadeIn" animationOut="fadeOut" {...modal}>
      <ScrollPage style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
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
      </ScrollPage>
      {children}
    </Modal>
  );
}

const styles = StyleSheet.create({
  page: { justifyContent: 'center', paddingHorizontal: isTablet() ? '15%' : 24 },
  content: { alignItems: 'center', justifyContent: 'center' },
  fill: { flexGrow: 1, paddingVertical: 24 },
  title: { marginTop: 24 },
  text: { marginTop: 8 },
  buttonsBelow: { marginTop: 40, alignItems: 'center' },
  buttonsAtBottom: { marginBottom: 40, alignItems: 'center' },
});
