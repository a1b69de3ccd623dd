/*
 * Lays out a title, a text, a picture and one button for the screens that end a path through
 * onboarding. The caller supplies the wording, the picture and the action, while the button's
 * label is the same for all of them.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Button } from '@/ui/components/Button';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { usePictureHeight } from '@/ui/usePictureHeight';

interface Props {
  title: string;
  children: ReactNode;
  image: ImageSourcePropType;
  onStart: () => void;
}

/** Result of the onboarding, with a button to continue. */
export function OutcomeView({ title, children, image, onStart }: Props) {
  const { t } = useTranslation();
  // Only the height comes from the hook. The width stays at 240, and "contain" fits the picture
  // into that box without cropping.
  const height = usePictureHeight(200);
  return (
    <ScrollPage style={styles.page}>
      <View style={styles.outcome}>
        <Text type="h4" center accessibilityRole="header">
          {title}
        </Text>
        <View style={styles.text}>{children}</View>
        <Image source={image} resizeMode="contain" style={[styles.image, { height }]} />
      </View>
      <Button label={t('setUpZurava.btnGetStarted')} onPress={onStart} style={styles.button} />
    </ScrollPage>
  );
}

/**
 * isTablet is read once, when the module loads. On a phone the content may grow into the free
 * height above the button; on a tablet it keeps its own height, with a gap of 40 before a button
 * of limited width.
 */
const styles = StyleSheet.create({
  page: { justifyContent: 'center' },
  outcome: isTablet()
    ? { alignItems: 'center', marginBottom: 40 }
    : { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 24 },
  text: { maxWidth: '100%', marginTop: 8, marginBottom: 24 },
  image: { width: 240 },
  button: isTablet() ? { width: 360, maxWidth: '100%', alignSelf: 'center' } : {},
});
