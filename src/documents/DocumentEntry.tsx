import { memo } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { isTablet } from '@/platform/platformFacts';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { AlertDot } from './AlertDot';
import type { DocumentLookProps } from './DocumentItem';
import { MenuButton, SelectedCover, StarBadge, StorageLogo } from './DocumentMarks';
import { ImageThumbnail } from './ImageThumbnail';

interface DocumentEntryProps extends DocumentLookProps {
  docId: string;
  isNew: boolean;
  currentDocType: DocumentFilterTypes;
}

const THUMBNAIL = 44;
/** Fixed, so that lists know where an entry lies without measuring it. */
export const DOCUMENT_ENTRY_HEIGHT = 63;

export const DocumentEntry = memo(function DocumentEntry({
  name,
  ownerName,
  date,
  service,
  thumbnail,
  isStarred,
  isSelected,
  isMultipleMode,
  onPress,
  onLongPress,
  onPressMenu,
  isNew,
  ...newMark
}: DocumentEntryProps) {
  return (
    <View style={[styles.entry, isSelected && styles.selected]}>
      <View style={styles.line}>
        <TouchableOpacity
          accessibilityRole="button"
          accessibilityState={{ selected: isSelected }}
          activeOpacity={0.6}
          onPress={onPress}
          onLongPress={onLongPress}
          style={styles.main}
        >
          <View style={styles.thumbnail}>
            <ImageThumbnail widthImage={THUMBNAIL} heightImage={THUMBNAIL} thumbnailUrl={thumbnail} />
            {isSelected && <SelectedCover color={Colors.WHITE} />}
          </View>
          {isStarred && <StarBadge style={styles.star} />}
          <View style={styles.texts}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <View style={styles.facts}>
              <StorageLogo service={service} />
              <Text type="caption" color={Colors.NEUTRAL_50} numberOfLines={1} style={styles.shrinking}>
                {`• ${ownerName} • ${date}`}
              </Text>
            </View>
          </View>
        </TouchableOpacity>
        {!isSelected && <MenuButton name={name} disabled={isMultipleMode} onPress={onPressMenu} />}
      </View>
      <View style={[styles.divider, isSelected && styles.noDivider]} />
      {isNew && <AlertDot {...newMark} />}
    </View>
  );
});

const styles = StyleSheet.create({
  entry: { height: DOCUMENT_ENTRY_HEIGHT },
  selected: { backgroundColor: Colors.SECONDARY_20, borderRadius: 8 },
  line: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 24 },
  main: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center' },
  thumbnail: { borderRadius: 8, borderWidth: 1, borderColor: Colors.NEUTRAL_20, backgroundColor: Colors.NEUTRAL_10 },
  star: { left: 34, top: isTablet() ? -2 : 0 },
  texts: { flex: 1, marginLeft: 12, paddingLeft: 4 },
  name: { maxWidth: '90%', lineHeight: 20 },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingRight: 12 },
  shrinking: { flexShrink: 1 },
  divider: { height: 1, marginHorizontal: 24, backgroundColor: Colors.NEUTRAL_20 },
  noDivider: { backgroundColor: Colors.WHITE },
});
