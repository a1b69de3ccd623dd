/*
 * Fills the screen with a picture and a message that an update is required, with one button that
 * opens the store page. It has no state and no way to close itself: whatever renders it decides
 * when it goes away. The back key is swallowed while it is mounted, so it can't be used to get
 * past the screen.
 */
import { Image, ImageBackground, StyleSheet } from 'react-native';
import { Button } from '@/ui/components/Button';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { openStorePage } from './openStorePage';

/** The only screen while the app's version is too old for the server. */
export function UpdateApp() {
  useSwallowBackKey();
  // The page must be transparent, or it would cover the background picture. The picture is
  // stretched, so it fills windows of any shape without gaps.
  return (
    <ImageBackground
      source={ImageAssets.BG_GRADIENT_FORCE_UPDATE}
      resizeMode="stretch"
      style={styles.background}
      imageStyle={styles.picture}
    >
      <ScrollPage style={styles.page} isTransparent>
        <Image source={ImageAssets.UPDATE_REQUIRED} style={styles.image} resizeMode="contain" />
        <Text type="h4" center style={styles.title}>
          Update Required
        </Text>
        <Text center gray style={styles.text}>
          App update is required to continue using Tavix
        </Text>
        <Button label="Update" style={styles.button} onPress={openStorePage} />
      </ScrollPage>
    </ImageBackground>
  );
}

const styles = StyleSheet.create({
  background: { flex: 1 },
  picture: { width: '100%', height: '100%' },
  page: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24 },
  image: { width: 220, height: 180 },
  title: { marginTop: 24 },
  text: { marginTop: 8 },
  button: { marginTop: 24, minWidth: 160, paddingHorizontal: 24 },
});
