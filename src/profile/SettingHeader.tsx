/*
 * Forms the strip at the top of the settings, with picture, name and arrow in a single touchable.
 * The name comes from the store, and `ProfilePicture` reads the rest of the user by itself, so the
 * strip needs no props.
 */
import { StyleSheet } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ProfilePicture } from './ProfilePicture';

/** Shows the current user and opens their profile. */
export function SettingHeader() {
  const { name } = useAppSelector(getCurrentUser);
  // The label needs a fallback because the name can be empty, and a screen reader would then have
  // nothing to announce for the strip. The visible name has no such fallback and is cut after two
  // lines.
  return (
    <ScaleTouchable
      scale={1}
      accessibilityLabel={name || 'Profile'}
      accessibilityHint="Opens your account"
      onPress={() => NavigationService.navigate(RouteName.EDIT_PROFILE)}
      style={styles.strip}
    >
      <ProfilePicture size={64} />
      <Text type="body1_semiBold" numberOfLines={2} style={styles.name}>
        {name}
      </Text>
      <Icon name="basic-chevron-right" />
    </ScaleTouchable>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, paddingVertical: 16 },
  // Without `minWidth`, browsers wouldn't wrap long words.
  name: { flex: 1, minWidth: 0, marginHorizontal: 16 },
});
