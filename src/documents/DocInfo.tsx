import { StyleSheet, View } from 'react-native';
import { ImageWithDefault } from '@/ui/components/ImageWithDefault';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { getThumbnail } from './documentAddresses';

interface DocInfoProps {
  thumbnail?: string | null;
  name: string;
  /** As it is shown. */
  lastAccess: string;
  listUserStar?: string[] | null;
  currentUser: { _id?: string };
}

/** Heads the sheets that act on one document. */
export function DocInfo({ thumbnail, name, lastAccess, listUserStar, currentUser }: DocInfoProps) {
  const isStarred = !!currentUser._id && !!listUserStar?.includes(currentUser._id);
  return (
    <View style={styles.card}>
      <ImageWithDefault
        source={{ uri: thumbnail ? getThumbnail(thumbnail) : undefined }}
        defaultSource={ImageAssets.THUMBNAIL_PDF}
        style={styles.thumbnail}
      />
      <View style={styles.texts}>
        <View style={styles.name}>
          {isStarred && <Icon name="basic-starred" size={20} color={Colors.WARNING} style={styles.star} />}
          <Text type="body2_medium" numberOfLines={1} accessibilityRole="header" style={styles.shrinking}>
            {name}
          </Text>
        </View>
        <Text type="caption" color={Colors.NEUTRAL_50} numberOfLines={1}>
          {`Last opened: ${lastAccess}`}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    marginHorizontal: 24,
    paddingBottom: 16,
    borderBottomWidth: 1,
    borderBottomColor: Colors.NEUTRAL_20,
  },
  thumbnail: { width: 48, height: 48, borderRadius: 8 },
  texts: { flex: 1, marginLeft: 12 },
  name: { flexDirection: 'row', alignItems: 'center' },
  star: { marginRight: 4 },
  shrinking: { flexShrink: 1 },
});
