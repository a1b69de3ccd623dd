/*
 * Tells the user that a document cannot be opened and offers two ways on: the document list or the
 * guide. The list is reached through `openFromOutside` with the home route, while the guide goes
 * through `openExternalLink`. The back key is swallowed while this page is mounted, so the buttons
 * are the way out that the page itself provides.
 */
import { Image, StyleSheet } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { GUIDE } from '@/platform/settings/externalPages';
import { RouteName } from '@/state/navigation/routeName';
import { Button } from '@/ui/components/Button';
import { ContainerComponent } from '@/ui/components/ContainerComponent';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { openFromOutside } from '@/ui/openFromOutside';
import { Colors } from '@/ui/theme/colors';
import { usePictureHeight } from '@/ui/usePictureHeight';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';

export function DocumentNotFound() {
  // Going back would open the missing document again.
  useSwallowBackKey();
  // The height comes from the hook, so it can't sit in the static styles and is merged in at
  // render. The width stays at 220, and `contain` fits the whole picture into whatever box
  // results, without cropping or distorting it.
  const height = usePictureHeight(200);
  return (
    <ScrollPage style={styles.page}>
      <ContainerComponent>
        <Image source={ImageAssets.FILE_NOT_FOUND} resizeMode="contain" style={[styles.picture, { height }]} />
        <Text type="body1" bold center accessibilityRole="header">
          Oops! This document isn't available at the moment
        </Text>
        <Text gray center style={styles.text}>
          The document you opened may have been removed, or the one who has uploaded doesn't exist in Tavix any more.
        </Text>
        <Button label="Go to the Document list" onPress={() => openFromOutside(RouteName.HOME)} />
        <Button
          type="transparent"
          label="Guide"
          textStyle={styles.guide}
          onPress={() => openExternalLink(GUIDE)}
          style={styles.second}
        />
      </ContainerComponent>
    </ScrollPage>
  );
}

const styles = StyleSheet.create({
  page: { justifyContent: 'center', padding: 24 },
  picture: { alignSelf: 'center', width: 220, marginBottom: 24 },
  text: { marginTop: 8, marginBottom: 32 },
  guide: { color: Colors.PRIMARY },
  second: { marginTop: 8 },
});
