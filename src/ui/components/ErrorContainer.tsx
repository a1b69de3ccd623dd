/*
 * Builds a scrollable page with a picture, a heading, an explanation and up to two buttons, in a
 * card without a shadow on tablets and directly on the page on phones. The defaults describe a
 * lack of permission, so a caller with another kind of error has to pass its own texts and
 * picture.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ImageAssets } from '../images/imageAssets';
import { usePictureHeight } from '../usePictureHeight';
import { Button } from './Button';
import { ContainerComponent } from './ContainerComponent';
import { ScrollPage } from './ScrollPage';
import { Text } from './Text';

interface ErrorContainerProps {
  imgSrc?: ImageSourcePropType;
  /**
   * An empty string also gives the default heading, because `||` chooses it.
   */
  title?: string;
  detail?: ReactNode;
  /**
   * Has no effect without `onPrimaryPress`, which alone decides whether the button exists.
   */
  btnPrimaryLabel?: string;
  onPrimaryPress?: () => void;
  btnSecondaryLabel?: string;
  onSecondaryPress?: () => void;
}

/** Full-page error. Each button is only shown if it has an action. */
export function ErrorContainer({
  imgSrc = ImageAssets.UNAUTHORIZATION_ZURAVA,
  title,
  detail,
  btnPrimaryLabel,
  onPrimaryPress,
  btnSecondaryLabel,
  onSecondaryPress,
}: ErrorContainerProps) {
  // Only the height is set. `aspectRatio: 1` derives an equal width from it, so the picture's box
  // stays square.
  const height = usePictureHeight(160);
  return (
    <ScrollPage style={styles.page}>
      <ContainerComponent disableShadow>
        <View style={styles.body}>
          <Image source={imgSrc} resizeMode="contain" style={[styles.image, { height }]} />
          <Text type="body1_semiBold" center accessibilityRole="header" style={styles.title}>
            {title || 'You don’t have permission to access'}
          </Text>
          <Text type="body2" center gray>
            {detail || 'You need permission to access this Zurava'}
          </Text>
        </View>
        <View style={styles.buttons}>
          {onPrimaryPress && <Button label={btnPrimaryLabel || 'Use another account'} onPress={onPrimaryPress} />}
          {onSecondaryPress && (
            <Button
              type="secondary"
              label={btnSecondaryLabel || 'Go to Document list'}
              onPress={onSecondaryPress}
              style={styles.secondary}
            />
          )}
        </View>
      </ContainerComponent>
    </ScrollPage>
  );
}

/**
 * `isTablet()` is evaluated once, when the module loads. On phones, `flexGrow` lets the body take
 * up spare height, which moves the buttons down. On tablets, the body keeps its natural height,
 * with a gap of 40 below it.
 */
const styles = StyleSheet.create({
  page: { justifyContent: 'center', padding: isTablet() ? 0 : 24 },
  body: isTablet()
    ? { alignItems: 'center', marginBottom: 40 }
    : { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 24 },
  image: { aspectRatio: 1, marginBottom: 24 },
  title: { marginBottom: 8 },
  buttons: { marginBottom: 16 },
  secondary: { marginTop: 16 },
});
