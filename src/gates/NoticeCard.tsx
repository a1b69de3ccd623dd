/*
 * Draws an image, a title and a text on a centred card inside a fullscreen modal that fades in and
 * out. It keeps no state: the caller's `isVisible` alone opens and closes it.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, type ImageStyle, StyleSheet } from 'react-native';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { FONTS } from '@/ui/theme/fonts';

interface Props {
  isVisible: boolean;
  image: ImageSourcePropType;
  imageStyle: ImageStyle;
  /**
   * Also read out as the accessibility label of the modal.
   */
  title: string;
  /**
   * A node rather than a string, so that callers can nest styled or pressable text, such as a
   * link.
   */
  text: ReactNode;
}

/** Notice without buttons, so only the caller can close it. */
export const NoticeCard = ({ isVisible, image, imageStyle, title, text }: Props) => (
  <Modal
    isVisible={isVisible}
    fullscreen
    animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}
    accessibilityLabel={title}
  >
    <ContainerModal stylesWrapper={styles.card}>
      <Image source={image} style={imageStyle} resizeMode="contain" />
      <Text bold center style={styles.title}>
        {title}
      </Text>
      <Text center gray style={styles.text}>
        {text}
      </Text>
    </ContainerModal>
  </Modal>
);

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  title: { fontSize: FONTS.SIZE.h3, lineHeight: 36, marginTop: 16 },
  text: { marginTop: 8 },
});
