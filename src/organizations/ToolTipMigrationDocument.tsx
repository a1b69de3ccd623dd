/*
 * Dims the screen and points out the "My Documents" tab with a bubble that explains where personal
 * documents are now. Other code shows and hides it through a shared ref, and the given type
 * chooses between two texts. The position comes from measurements in `GlobalContext`, so nothing
 * appears before these exist. The buttons act through `useMigrationNotice`.
 */
import { type ReactNode, useContext, useImperativeHandle, useState } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Portal } from '@/ui/dialogs/PortalHost';
import { GlobalContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { statusBarHeight } from '@/ui/theme/metrics';
import { type ToolTipMigrationType, ToolTipModalProviderRef } from './toolTipMigrationDocumentService';
import { useMigrationNotice } from './useMigrationNotice';

/**
 * Nested inside another `Text`, so it flows with the sentence and changes only the font style.
 */
const MyDocuments = () => <Text type="body2_semiBold">My Documents</Text>;

/**
 * The text takes the width left beside the bell, so that a long title wraps instead of running out
 * of the bubble.
 */
const Title = ({ text }: { text: string }) => (
  <View style={styles.title}>
    <Image source={ImageAssets.IC_BELL_NOTIFY} style={styles.bell} />
    <Text type="body1_semiBold" style={styles.fill} accessibilityRole="header">
      {text}
    </Text>
  </View>
);

/**
 * The text for type 1. Any other type shows `DocumentsEverywhere`.
 */
const DocumentsMoved = () => (
  <>
    <Title text="Your personal documents have moved" />
    <Text>
      Files stored in the old <MyDocuments /> can now be found here. All your settings have stayed the same.
    </Text>
  </>
);

/**
 * The dot's top margin moves it down towards the middle of the first line. The content fills the
 * remaining width, so wrapped lines stay indented.
 */
const BulletPoint = ({ children }: { children: ReactNode }) => (
  <View style={styles.bulletPoint}>
    <View style={styles.dot} />
    <View style={styles.fill}>{children}</View>
  </View>
);

/**
 * The last point appears only with a handler, so there is no link that leads nowhere. The explicit
 * spaces and line break are needed because JSX drops whitespace around line ends.
 */
const DocumentsEverywhere = ({ onFindFormer }: { onFindFormer?: () => void }) => (
  <>
    <Title text="Private documents in every workspace" />
    <BulletPoint>
      <Text>
        You now have a <MyDocuments /> folder in every workspace.
      </Text>
    </BulletPoint>
    <BulletPoint>
      <Text>Documents stored here can only be viewed by you.</Text>
    </BulletPoint>
    {onFindFormer && (
      <BulletPoint>
        <Text>
          Looking for your previous personal documents? {'\n'}
          <Text underline color={Colors.PRIMARY} accessibilityRole="link" onPress={onFindFormer}>
            Tap here
          </Text>{' '}
          to find them.
        </Text>
      </BulletPoint>
    )}
  </>
);

/** Shows a copy of the "My Documents" tab on top of the real one, and explains below it what has changed. */
export function ToolTipMigrationDocument() {
  // Undefined means hidden, so one value holds both the visibility and the choice of text.
  const [type, setType] = useState<ToolTipMigrationType>();
  const { box1 } = useContext(GlobalContext).toolTipMigrationData;
  const { migratedOrgUrl } = useAppSelector(getCurrentUser);
  const { acknowledge, showMigratedDocuments } = useMigrationNotice();
  const window = useWindowDimensions();

  // Calling `show` while the notice is visible only exchanges the text. `close` resets the type,
  // which removes the whole overlay.
  useImperativeHandle(ToolTipModalProviderRef, () => ({
    show: (options) => setType(options.type),
    close: () => setType(undefined),
  }));

  // Missing or zero measurements would put the copy in the wrong place. The type stays set
  // meanwhile, so the notice appears as soon as the context provides them. This return must stay
  // below the hooks, which have to run on every render.
  if (!type || !box1.heightSearchBar) return null;
  // With a `heightSearchBar` of 160, a box height of 50 and a status bar of 24, the copy starts at
  // 134.
  const top = box1.heightSearchBar - box1.height + statusBarHeight;
  // On a tablet, a box width of 200 in a window of 1000 gives a bubble that starts at 94 and is
  // 500 wide. On a phone with a width of 390, it starts at 16 and is 350 wide, which leaves 24 on
  // the right.
  const bubble = isTablet()
    ? { marginLeft: box1.width / 2 - 6, width: window.width / 2 }
    : { marginLeft: 16, width: window.width - 40 };
  // Without a migrated Zurava there is nothing to find, and the undefined handler removes that
  // point from the text.
  const findFormer = migratedOrgUrl ? () => showMigratedDocuments(migratedOrgUrl) : undefined;
  // The portal lifts the overlay out of the surrounding layout, so that it can cover the whole
  // screen. On iOS, `accessibilityViewIsModal` keeps VoiceOver from reading the views behind it.
  return (
    <Portal>
      <View style={styles.overlay} accessibilityViewIsModal>
        <View style={[styles.tab, { marginTop: top, width: box1.width + 16 }]}>
          <Text type="caption" center>
            My Documents
          </Text>
          <View style={styles.underline} />
        </View>
        <View style={[styles.bubble, bubble]}>
          <View style={styles.arrow} />
          {type === 1 ? <DocumentsMoved /> : <DocumentsEverywhere onFindFormer={findFormer} />}
          <ScaleTouchable onPress={acknowledge} style={styles.button} accessibilityRole="button">
            <Text type="body2_semiBold" color={Colors.PRIMARY}>
              Got it
            </Text>
          </ScaleTouchable>
        </View>
      </View>
    </Portal>
  );
}

/**
 * The suffix `b3` adds an opacity of about 70% and requires `NEUTRAL` to be a six-digit hex
 * colour. The arrow is a square turned by 45 degrees and raised by half its height, so only its
 * upper corner shows above the bubble.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  overlay: { ...StyleSheet.absoluteFill, backgroundColor: `${Colors.NEUTRAL}b3` },
  tab: {
    height: 55,
    marginLeft: 16,
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: Colors.WHITE,
    overflow: 'hidden',
  },
  underline: { position: 'absolute', bottom: 0, left: 8, right: 8, height: 2, backgroundColor: Colors.SECONDARY_90 },
  bubble: { marginTop: 12, padding: 16, borderRadius: 8, backgroundColor: Colors.WHITE },
  arrow: {
    position: 'absolute',
    top: -6,
    left: 16,
    width: 12,
    height: 12,
    backgroundColor: Colors.WHITE,
    transform: [{ rotate: '45deg' }],
  },
  title: { flexDirection: 'row', alignItems: 'center', marginBottom: 8 },
  bell: { width: 24, height: 24, marginRight: 8 },
  bulletPoint: { flexDirection: 'row', marginTop: 4 },
  dot: { width: 4, height: 4, borderRadius: 2, marginTop: 8, marginRight: 8, backgroundColor: Colors.NEUTRAL },
  button: { alignSelf: 'flex-end', marginTop: 12, paddingVertical: 4, paddingHorizontal: 8 },
});
