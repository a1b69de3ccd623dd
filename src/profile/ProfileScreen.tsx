/*
 * Shows the user's account details and leads to the pages that change them. The values come from
 * the store, so a new name or picture appears here without being passed back. Tapping the picture
 * opens the `ModalChangeAvatar` sheet, whose choice runs `openPicker` from `useChangeAvatar`; that
 * hook also reports an image that is too big, which shows as a banner. The name, the password and
 * the deletion of the account are handled on other pages.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, type ImageSourcePropType, ScrollView, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { ButtonProfile } from './ButtonProfile';
import { ModalChangeAvatar } from './ModalChangeAvatar';
import { handleChangePassword } from './openProfilePage';
import { ProfilePicture } from './ProfilePicture';
import { useChangeAvatar } from './useChangeAvatar';

/**
 * `Partial` makes a lookup possibly `undefined`, which forces the code below to handle services
 * without a logo.
 */
const logos: Partial<Record<string, ImageSourcePropType>> = {
  GOOGLE: ImageAssets.LOGO_GOOGLE,
  DROPBOX: ImageAssets.LOGO_DROPBOX,
};

/** Logo of the service that the user signs in with. */
function SignInLogo({ service }: { service: string }) {
  // Apple's logo is a glyph of the icon font rather than an image. Its size of 34 matches the
  // width and height of the `logo` style.
  if (service === 'APPLE') return <Icon name="basic-logo-apple" size={34} />;
  // A service without an entry, such as `EMAIL_PASSWORD` or the empty default, gives `undefined`,
  // so no logo is drawn.
  return logos[service] && <Image source={logos[service]} resizeMode="contain" style={styles.logo} />;
}

export function Profile() {
  const { t } = useTranslation();
  // The default keeps `loginService` a string, as `SignInLogo` requires, when the user has none.
  const { name, email, loginService = '', isUsingPassword } = useAppSelector(getCurrentUser);
  const { bigImage, openPicker } = useChangeAvatar();
  // The sheet is opened through this handle, so the screen keeps no visibility state. `current` is
  // null until the sheet has mounted, hence the optional call.
  const sheet = useRef<BottomSheetHandle>(null);
  // Both conditions must hold: a user who signed in with `GOOGLE` gets no password entry, even if
  // `isUsingPassword` is set.
  const hasPassword = isUsingPassword && loginService === 'EMAIL_PASSWORD';
  // The email is shown with `disable` and has no action. The value of the password entry is a
  // fixed row of asterisks, so it tells nothing about the real length. The sheet stands outside
  // the `ScrollView`, so it isn't part of the scrolled content.
  return (
    <View style={styles.page}>
      <TavixHeader title={t('editProfileScreen.header')} />
      <ScrollView contentContainerStyle={styles.body}>
        {bigImage && (
          <Text color={Colors.ERROR} accessibilityRole="alert" style={styles.banner}>
            {t('editProfileScreen.avatarUploadSizeError')}
          </Text>
        )}
        <ScaleTouchable accessibilityLabel="Change picture" onPress={() => sheet.current?.open()} style={styles.image}>
          <ProfilePicture size={104} />
          <View style={styles.badge}>
            <Icon name="basic-camera" size={20} color={Colors.WHITE} />
          </View>
        </ScaleTouchable>
        <Text type="caption" center gray>
          {t('editProfileScreen.noteUploadAvatar')}
        </Text>
        <ButtonProfile
          label={t('editProfileScreen.labelEmail')}
          value={email}
          disable
          renderIcon={() => <SignInLogo service={loginService} />}
        />
        <ButtonProfile
          label={t('editProfileScreen.labelName')}
          value={name}
          textButton={t('editProfileScreen.textButtonEditName')}
          onPress={() => NavigationService.navigate(RouteName.CHANGE_NAME)}
        />
        {hasPassword && (
          <ButtonProfile
            label={t('editProfileScreen.labelPassword')}
            value="*************"
            textButton={t('editProfileScreen.textButtonChangePassword')}
            onPress={handleChangePassword}
          />
        )}
        <View style={styles.divider} />
        <ScaleTouchable onPress={() => NavigationService.navigate(RouteName.DELETE_ACCOUNT)} style={styles.delete}>
          <Icon name="basic-trash" color={Colors.PRIMARY} />
          <Text type="body2_medium" color={Colors.PRIMARY}>
            {t('editProfileScreen.btnDeleteAccount')}
          </Text>
        </ScaleTouchable>
      </ScrollView>
      <ModalChangeAvatar ref={sheet} openPicker={() => void openPicker()} />
    </View>
  );
}

/**
 * The camera badge is placed absolutely in the lower right corner of `image`, over the picture,
 * and takes no room in the layout. Its radius of 16 is half of its 32, which makes it round.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { paddingHorizontal: 24, paddingBottom: 24 },
  banner: { marginBottom: 16, padding: 12, borderRadius: 8, backgroundColor: Colors.BG_TOAST_ERROR },
  image: { alignSelf: 'center', marginTop: 8, marginBottom: 12 },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.SECONDARY_90,
  },
  logo: { width: 34, height: 34 },
  divider: { height: 1, marginVertical: 24, backgroundColor: Colors.NEUTRAL_20 },
  delete: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
