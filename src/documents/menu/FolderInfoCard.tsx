import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { Folder } from '../Folder';

interface FolderInfoCardProps {
  color?: string;
  name: string;
  /** As it is shown. */
  createdAt: string;
  listUserStar?: string[] | null;
  currentUser: { _id?: string };
}

export function FolderInfoCard({ color, name, createdAt, listUserStar, currentUser }: FolderInfoCardProps) {
  const isStarred = !!currentUser._id && !!listUserStar?.includes(currentUser._id);
  return (
    <View style={styles.card}>
      <Folder color={color} />
      <View style={styles.texts}>
        <View style={styles.name}>
          {isStarred && <Icon name="basic-starred" size={20} color={Colors.WARNING} style={styles.star} />}
          <Text type="body2_medium" numberOfLines={1} accessibilityRole="header" style={styles.shrinking}>
            {name}
          </Text>
        </View>
        <Text type="caption" color={Colors.NEUTRAL_50}>
          {`Creation date: ${createdAt}`}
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
  texts: { flex: 1, marginLeft: 12 },
  name: { flexDirection: 'row', alignItems: 'center', maxWidth: '90%' },
  star: { marginRight: 4 },
  shrinking: { flexShrink: 1 },
});
