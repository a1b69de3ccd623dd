import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getLoadingUploadProfilePictureState } from '@/state/profile/profileSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Avatar } from '@/ui/components/Avatar';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

/** Who is signed in. */
export function SettingHeader() {
  const { name, email, avatarRemoteId } = useAppSelector(getCurrentUser);
  const isUploading = useAppSelector(getLoadingUploadProfilePictureState);
  return (
    <View style={styles.strip}>
      {isUploading ? (
        <View style={[styles.picture, styles.uploading]}>
          <ActivityIndicator size="small" />
        </View>
      ) : (
        <Avatar wrapperStyle={styles.picture} authorName={name || email} source={avatarRemoteId ?? ''} type="h4" />
      )}
      <Text type="body1_semiBold" numberOfLines={2} style={styles.name}>
        {name}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, paddingVertical: 16 },
  picture: { width: 64, height: 64, borderRadius: 32 },
  uploading: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.NEUTRAL_20 },
  name: { flex: 1, marginLeft: 16 },
});
