/*
 * Provides the parts that the thread views share: the line telling who wrote an entry and when,
 * and the placeholder for an empty list. For the author line, the entry's email is looked up among
 * people, the best available name is chosen, and both feed a leading picture that depends on the
 * annotation type. Everything is derived while rendering, from the entry, the current user and the
 * viewer context.
 */
import { useContext } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { isOnDevice } from '@/state/document/documentEnums';
import { useAppSelector } from '@/state/storeHooks';
import { Avatar } from '@/ui/components/Avatar';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { IconGlyphMap, type IconNameValue } from '@/ui/icons/iconGlyphMap';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { DateFormats, dayjs } from '@/ui/theme/dateFormats';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { usePeople } from '../usePeople';

const EmptyListComponent = ({ source, emptyTitle }: { source: ImageSourcePropType; emptyTitle: string }) => (
  <View style={styles.empty}>
    <Image source={source} style={styles.emptyPicture} resizeMode="contain" />
    <Text color={Colors.NEUTRAL_60} style={styles.emptyTitle}>
      {emptyTitle}
    </Text>
  </View>
);

export const NoThreads = ({ isComments }: { isComments: boolean }) => (
  <EmptyListComponent
    source={ImageAssets.EMPTY_DATA}
    emptyTitle={`There are no ${isComments ? 'comments' : 'annotations'} here yet.`}
  />
);

/**
 * The source and the name matter only for the avatar of a comment, the color only for the icon of
 * another annotation.
 */
interface AvatarProps {
  source?: string | null;
  annotType?: string;
  authorName?: string;
  color?: string;
}

/**
 * These are drawn at size 16 instead of 24, inside a tile of unchanged size.
 */
const smallGlyphs = ['stamp', 'squiggly', 'underline', 'strikeout'];

/** Both type names mean the same shape. */
const glyphOf = (type: string) => (type === AnnotationNodeName.Circle ? AnnotationNodeName.Zurava : type);

/** Shows the author's avatar for comments, and an icon for other annotations. */
function AvatarRootComment({ source, annotType = '', authorName, color }: AvatarProps) {
  // Describes the person looking at the panel, not the author: without a signed-in user, every
  // avatar is drawn as a guest's. The hook has to run before the branch below.
  const { _id: userId } = useAppSelector(getCurrentUser);
  if (annotType === AnnotationNodeName.Comment) {
    return <Avatar source={source} authorName={authorName} isGuest={!userId} wrapperStyle={styles.avatar} />;
  }
  // A type that has no glyph gets an empty icon name. The tile is still drawn, and it is as large
  // as an avatar, so the names stay aligned.
  const glyph = glyphOf(annotType);
  return (
    <View style={styles.tile}>
      <Icon
        name={glyph in IconGlyphMap ? (glyph as IconNameValue) : ''}
        size={smallGlyphs.includes(glyph) ? 16 : 24}
        color={color || Colors.NEUTRAL_80}
      />
    </View>
  );
}

/** Shows the author and the date of an entry. */
export function Author({ entry }: { entry: AnnotationDetail }) {
  const user = useAppSelector(getCurrentUser);
  const { annotationType, color, date, email = '' } = entry;
  // Matched by email rather than by position, so an unknown author simply gives undefined.
  const person = usePeople([email]).find((each) => each.email === email);
  const { document } = useContext(ViewerContext);
  // In a file on the device, this user made the annotations by "Guest" before signing in. Elsewhere, anybody may have.
  const isOwn = email === 'Guest' && isOnDevice(document);
  // The first non-empty name wins: the known person's, then the current user's for their own guest
  // annotations, then the raw email. For 'Guest' in a file on the device, a signed-in user called
  // Ann sees 'Ann', and a signed-out one sees 'Guest'.
  const name = person?.name || (isOwn && user.email && user.name) || email;
  return (
    <>
      <AvatarRootComment source={person?.avatarRemoteId} annotType={annotationType} authorName={name} color={color} />
      <View style={styles.author}>
        <Text type="body2_medium" numberOfLines={1}>
          {name}
        </Text>
        <Text type="caption_normal" color={Colors.NEUTRAL_60}>
          {date ? dayjs(date).format(DateFormats.DDMMYYYYHHMM) : ''}
        </Text>
      </View>
    </>
  );
}

/**
 * The author block takes the remaining width, which pushes whatever follows it, such as buttons or
 * the reply count, to the right edge and lets long names be cut off.
 */
const styles = StyleSheet.create({
  empty: { alignItems: 'center', paddingTop: 64 },
  emptyPicture: { width: 160, height: 120 },
  emptyTitle: { marginTop: 16 },
  avatar: { width: 32, height: 32 },
  tile: {
    width: 32,
    height: 32,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.NEUTRAL_10,
  },
  author: { flex: 1, marginLeft: 12 },
});
