/*
 * Draws the current user's picture as a circle of the requested size, reading both the user and
 * the upload state from the store, so callers pass nothing but `size`.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getLoadingUploadProfilePictureState } from '@/state/profile/profileSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Avatar } from '@/ui/components/Avatar';
import { Colors } from '@/ui/theme/colors';

/** The user's avatar, or a spinner while a new one is uploading. */
export function ProfilePicture({ size }: { size: number }) {
  const { name, email, avatarRemoteId } = useAppSelector(getCurrentUser);
  const isUploading = useAppSelector(getLoadingUploadProfilePictureState);
  // Half the size as radius gives a circle: 104 leads to a radius of 52. The spinner uses the same
  // shape, so the layout doesn't shift when an upload starts or ends.
  const circle = { width: size, height: size, borderRadius: size / 2 };
  if (!isUploading)
    return <Avatar wrapperStyle={circle} authorName={name || email} source={avatarRemoteId} type="h4" />;
  return (
    <View style={[circle, styles.uploading]}>
      <ActivityIndicator size="small" />
    </View>
  );
}

const styles = StyleSheet.create({
  uploading: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.NEUTRAL_20 },
});
