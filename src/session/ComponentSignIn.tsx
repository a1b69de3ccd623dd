/*
 * Draws the sign-in panel, either as a whole screen or inside a sheet. The modalAuth flag picks
 * one of two sets of measures, the tablet check varies both, and the window height then scales the
 * larger gaps. The button and the sign-up link share one handler, which hands the share-extension
 * flag to the sign-in service.
 */
import { Trans, useTranslation } from 'react-i18next';
import { Image, StyleSheet, type TextStyle, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { FONTS } from '@/ui/theme/fonts';
import { useTabletWidth } from '@/ui/useTabletWidth';
import { TavixAuthService } from './tavixAuthService';

interface Props {
  /** True in the sign-in sheet, which has less space. */
  modalAuth?: boolean;
  fromShareExtension?: boolean;
}

/**
 * The last part is a Text nested in the first, so it flows on in the same line and wraps with it,
 * but has its own colour.
 */
function Title({ style }: { style: TextStyle }) {
  const { t } = useTranslation();
  const start = isTablet()
    ? `${t('componentSignIn.titleTablet')} ${t('componentSignIn.gettingStuff')}`
    : t('componentSignIn.titlePhone');
  return (
    <Text style={[styles.title, style]}>
      {`${start} `}
      <Text style={[styles.title, style, styles.done]}>{t('componentSignIn.done')}</Text>
    </Text>
  );
}

/** Lower windows have less space between the texts, so that the button stays visible. */
const FULL_HEIGHT = 800;

/** Both buttons open the identity provider's page, where the user can sign in or sign up. */
export function ComponentSignIn({ modalAuth = false, fromShareExtension }: Props) {
  const { t } = useTranslation();
  const variant = modalAuth ? sheet : screen;
  // Applied on tablets only, but called on phones too, because React needs the same hooks in the
  // same order at each draw.
  const tabletWidth = useTabletWidth(modalAuth ? 514 : 550);
  // Capped at 1, so windows of 800 or more get the full gaps. A window 600 high gives 0.75: on the
  // phone screen the 132 above the title become 99, and the 64 above the button become 48.
  const spread = Math.min(1, useWindowDimensions().height / FULL_HEIGHT);
  // Not disabled while the page is open: the app learns late that it was closed, and the user may want to retry.
  const signIn = () => void TavixAuthService.openSignInWithTavix(fromShareExtension);

  return (
    <View style={[styles.panel, isTablet() && { width: tabletWidth }]}>
      <Image source={ImageAssets.LOGO_WITH_NAME} style={[styles.logo, variant.logo]} resizeMode="contain" />
      <View style={[styles.body, { marginTop: variant.bodyTop * spread }]}>
        <Title style={variant.title} />
        <Text type={isTablet() ? 'h5_normal' : 'body2'} gray style={styles.description}>
          {t('componentSignIn.description')}
        </Text>
        <Button
          label={t('componentSignIn.btnSignIn')}
          style={{ marginTop: variant.buttonTop * spread }}
          onPress={signIn}
        />
      </View>
      <Text gray center style={variant.signUp}>
        <Trans
          i18nKey="componentSignIn.btnSignUp"
          components={{ textPrimary: <Text type="body2_medium" color={Colors.PRIMARY} underline onPress={signIn} /> }}
        />
      </Text>
    </View>
  );
}

/**
 * The tablet check runs once here, when the module loads, as it does in the measures below. Only
 * what is computed inside the component can follow a change of window size.
 */
const styles = StyleSheet.create({
  panel: { flexGrow: 1, maxWidth: '100%', alignSelf: isTablet() ? 'center' : 'stretch', paddingHorizontal: 24 },
  logo: { width: 103, height: 35, alignSelf: isTablet() ? 'center' : 'flex-start' },
  body: { flexGrow: 1 },
  title: { fontFamily: isTablet() ? FONTS.FAMILY.AXIFOMA_BOLD : FONTS.FAMILY.AXIFOMA_SEMIBOLD },
  done: { color: Colors.SECONDARY },
  description: { marginTop: 16 },
});

const tabletTitle = { fontSize: FONTS.SIZE.h1, lineHeight: 56 };

/**
 * Needs the same keys as the sheet's measures, because the component reads whichever set was
 * chosen without checking. bodyTop and buttonTop are the gaps before scaling; the others are used
 * as they are.
 */
const screen = {
  logo: { marginTop: 24 },
  bodyTop: 132,
  title: isTablet() ? tabletTitle : { fontSize: FONTS.SIZE.h2, lineHeight: 40 },
  buttonTop: 64,
  signUp: { marginTop: 24, marginBottom: 56 },
};

const sheet = {
  logo: {},
  bodyTop: isTablet() ? 80 : 40,
  title: isTablet() ? tabletTitle : { fontSize: FONTS.SIZE[28], lineHeight: 34 },
  buttonTop: isTablet() ? 64 : 40,
  signUp: { marginTop: 24, marginBottom: 40 },
};
