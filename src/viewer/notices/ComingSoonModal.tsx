/*
 * Tells the user that PDF editing is not in the app yet, and takes the viewer back to the Annotate
 * toolbar. The feature listens for toolbar changes and asks ComingSoonService to show the notice.
 * The modal registers its show and hide functions in ComingSoonServiceRef, so its overlay has to
 * be mounted before the toolbar is selected.
 */
import { useImperativeHandle, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Button } from '@/ui/components/Button';
import { Modal } from '@/ui/components/Modal';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import type { OpenViewer } from '../session/OpenViewer';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { CustomPDFCoreToolBar } from '../toolbars/viewerToolbars';
import { ComingSoonService, ComingSoonServiceRef } from './comingSoonService';

/** Shown when the user selects the Edit PDF toolbar, which only works in the web app. */
function ComingSoonModal({ viewer }: { viewer: OpenViewer }) {
  const [isVisible, setIsVisible] = useState(false);
  // Hiding also switches the toolbar, as the user would otherwise be left on the one that doesn't
  // work here. If that switch is reported to onCurrentToolbarChanged, the toolbar is Annotate and
  // the notice doesn't open again. Without a current viewer, only the modal is hidden.
  const hide = () => {
    setIsVisible(false);
    void viewer.current?.setCurrentToolbar(CustomPDFCoreToolBar.CustomPDFCore_Annotate);
  };
  // Without a dependency list, the handle is renewed after every render. React clears it on
  // unmounting.
  useImperativeHandle(ComingSoonServiceRef, () => ({ show: () => setIsVisible(true), hide }));

  // No handler for the backdrop or the system's back button is passed, so in this component the Ok
  // button is what calls hide.
  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      animationIn="slideInDown"
      animationInTiming={500}
      animationOut="fadeOut"
      accessibilityLabel="Coming soon"
    >
      <ScrollPage style={styles.page}>
        <View style={styles.notice}>
          <Image source={ImageAssets.COMING_SOON} style={styles.picture} resizeMode="contain" />
          <Text type="body1_semiBold" center accessibilityRole="header" style={styles.title}>
            Coming soon
          </Text>
          <Text center color={Colors.NEUTRAL_60} style={styles.text}>
            The Edit PDF feature is coming soon to the mobile app. While you wait, you can try it on the web app version
            of Tavix.
          </Text>
        </View>
        <Button label="Ok" onPress={hide} style={styles.button} />
      </ScrollPage>
    </Modal>
  );
}

export const editPdfNotice: CreateViewerFeature = ({ viewer }) => ({
  eventHandlers: {
    onCurrentToolbarChanged({ toolbar }) {
      if (toolbar === CustomPDFCoreToolBar.CustomPDFCore_EditPDF) ComingSoonService.show();
    },
  },
  overlay: <ComingSoonModal viewer={viewer} />,
});

/**
 * On tablets the button is this wide but never wider than its container: in one of 400 it shrinks
 * to 400. The text has the same limit on phones too.
 */
const WIDTH_ON_TABLETS = 520;

/**
 * The device type is read once, when the module loads, so resizing the window later doesn't switch
 * between the two layouts.
 */
const styles = StyleSheet.create({
  page: {
    paddingHorizontal: 24,
    justifyContent: 'center',
    alignItems: isTablet() ? 'center' : 'stretch',
  },
  notice: isTablet()
    ? { alignItems: 'center' }
    : { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingVertical: 24 },
  picture: { height: 160, width: 240 },
  title: { marginTop: 24, marginBottom: 8 },
  text: { maxWidth: WIDTH_ON_TABLETS },
  button: isTablet() ? { width: WIDTH_ON_TABLETS, maxWidth: '100%', marginTop: 40 } : { marginBottom: 40 },
});
