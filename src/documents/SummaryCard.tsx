/*
 * Shows an image beside the name of a document or folder, with a star if the current user has
 * starred it and an optional line of detail. The caller supplies the image as a finished element,
 * so the card works for both kinds without knowing which it has.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { accessibleStar } from './documentBadges';

/**
 * What is needed to tell whether an item is starred: the ids of the users who starred it, and the
 * current user.
 */
export interface Starrable {
  listUserStar?: string[];
  currentUser: { _id?: string };
}

interface SummaryCardProps extends Starrable {
  image: ReactNode;
  name?: string;
  /** Not shown if empty. */
  detail: string;
}

/** Header of the sheets for a single document or folder. */
export function SummaryCard({ image, name, detail, listUserStar, currentUser }: SummaryCardProps) {
  // Without a user id the star stays hidden. For user "u1" the list ["u1", "u2"] gives true, while
  // ["u2"] or no list gives false.
  const isStarred = !!currentUser._id && !!listUserStar?.includes(currentUser._id);
  return (
    <View style={styles.card}>
      {image}
      <View style={styles.texts}>
        <View style={styles.name}>
          {isStarred && <Icon name="basic-starred" size={20} color={Colors.WARNING} {...accessibleStar} />}
          <Text type="body2_medium" numberOfLines={1} accessibilityRole="header" style={styles.shrinking}>
            {name}
          </Text>
        </View>
        {!!detail && (
          <Text type="caption" color={Colors.NEUTRAL_50} numberOfLines={1}>
            {detail}
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * The texts take the width left beside the image, and the name can shrink, so a long one is cut
 * off and the star stays visible.
 */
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
  name: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  shrinking: { flexShrink: 1 },
});
