/*
 * Draws one row of the search results: thumbnail, star, highlighted name, owner and date, with a
 * menu button at the end. The document comes in as a prop, while the user's id is read from the
 * store to decide on the star. Pressing the row navigates to the loading route with the document's
 * id, and the menu button passes the whole document to the menu service.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { accessibleStar, MenuButton } from '@/documents/documentBadges';
import { formatDay } from '@/documents/formatDay';
import { ImageThumbnail } from '@/documents/ImageThumbnail';
import { useOwnerName } from '@/documents/useOwnerName';
import { Touchable } from '@/platform/screen/Touchable';
import { DocumentMenuService } from '@/services/dialogs/documentMenuService';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { splitByKey } from './splitByKey';

/**
 * `memo` compares these props by identity, so a changed document has to arrive as a new object.
 * One mutated in place would leave the row as it was.
 */
interface SearchDocumentItemProps {
  data: DocumentData;
  /**
   * The key stored with the results, not the text being typed, so the highlight fits the list on
   * screen.
   */
  searchKey: string;
}

/** A search result, with the search text highlighted in its name. */
export const SearchDocumentItem = memo(function SearchDocumentItem({ data, searchKey }: SearchDocumentItemProps) {
  const userId = useAppSelector(getCurrentUserId) ?? '';
  // A document without a star list gives undefined here, which becomes false and shows the plain
  // star.
  const isStarred = !!data.listUserStar?.includes(userId);
  const ownerName = useOwnerName(data);
  // The key is looked up in this shortened name, so a match in the part that was cut off is not
  // highlighted.
  const name = getNameWithoutTypeFile(data.name);
  const date = formatDay(data.lastAccess);
  // For "Annual Plan" and the key "an", the parts are "An" at 0, "nual Pl" at 2 and "an" at 9.
  // Matches never share a start, which makes it a valid React key; the other parts are plain
  // strings and need none. The menu button is a sibling of the touchable area, so the two have
  // separate press handlers.
  return (
    <View style={styles.item}>
      <Touchable
        accessibilityRole="button"
        activeOpacity={0.6}
        onPress={() => NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId: data._id })}
        style={styles.main}
      >
        <ImageThumbnail widthImage={46} heightImage={46} thumbnailUrl={data.thumbnail} />
        <View style={styles.texts}>
          <View style={styles.name}>
            <Icon
              name={isStarred ? 'basic-starred' : 'basic-star'}
              size={20}
              color={isStarred ? Colors.WARNING_50 : Colors.NEUTRAL_60}
              {...(isStarred && accessibleStar)}
            />
            <Text numberOfLines={1} style={styles.shrinking}>
              {splitByKey(name, searchKey).map(({ text, start, isMatch }) =>
                isMatch ? (
                  <Text key={start} color={Colors.SECONDARY_90} bold>
                    {text}
                  </Text>
                ) : (
                  text
                ),
              )}
            </Text>
          </View>
          <View style={styles.facts}>
            <Text type="caption" gray numberOfLines={1} style={styles.shrinking}>
              {ownerName}
            </Text>
            {!!date && <Text type="caption" gray style={styles.whole}>{` • ${date}`}</Text>}
          </View>
        </View>
      </Touchable>
      <MenuButton name={name} disabled={false} onPress={() => DocumentMenuService.open({ selectedDoc: data })} />
    </View>
  );
});

/**
 * `shrinking` lets a long name or owner be cut to one line, while `whole` keeps the date at full
 * width.
 */
const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24, paddingVertical: 8 },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, marginLeft: 12, paddingRight: 12 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  facts: { flexDirection: 'row' },
  shrinking: { flexShrink: 1 },
  whole: { flexShrink: 0 },
});
