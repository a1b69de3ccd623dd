/*
 * Renders a document as a row: thumbnail with badges, name, storage, owner and date in one touch
 * area, with the menu button beside it. Selection is only drawn here, from the props: it adds an
 * overlay, colours the row and takes the menu button away. In multiple mode, rows that aren't
 * selected keep the button, but disabled.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Touchable } from '@/platform/screen/Touchable';
import type { DocumentFilterTypes } from '@/state/document/documentEnums';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { AlertDot } from './AlertDot';
import { MenuButton, SelectedOverlay, StarBadge, StorageLogo } from './documentBadges';
import type { DocumentCardProps } from './documentCardProps';
import { ImageThumbnail } from './ImageThumbnail';
import { DOCUMENT_ENTRY_HEIGHT, ROW_GAP } from './rowLayout';

interface DocumentEntryProps extends DocumentCardProps {
  docId: string;
  isNew: boolean;
  currentDocType: DocumentFilterTypes;
}

/**
 * Side of the square thumbnail. The selection overlay takes its size from here as well, so that it
 * covers the image exactly.
 */
const THUMBNAIL = 46;

/**
 * `memo` compares props shallowly, so it skips a row only if the list passes the same handlers
 * again; a new `onPress` function renders it anew. The props left in `alertDot`, among them
 * `docId` and `currentDocType`, go to the dot unchanged.
 */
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
  ...alertDot
}: DocumentEntryProps) {
  // Screen readers are told about selection only in multiple mode. `!!date` turns an empty date
  // into `false`, since React Native doesn't accept a bare string outside a text.
  return (
    <View style={[styles.entry, isSelected && styles.selected]}>
      <View style={[styles.line, isSelected && styles.noDivider]}>
        <Touchable
          accessibilityRole="button"
          accessibilityState={isMultipleMode ? { selected: isSelected } : undefined}
          activeOpacity={0.6}
          onPress={onPress}
          onLongPress={onLongPress}
          style={styles.main}
        >
          <ImageThumbnail widthImage={THUMBNAIL} heightImage={THUMBNAIL} thumbnailUrl={thumbnail} />
          {isSelected && <SelectedOverlay color={Colors.WHITE} style={styles.cover} />}
          {isStarred && <StarBadge style={styles.star} />}
          <View style={styles.texts}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <View style={styles.facts}>
              <StorageLogo service={service} />
              <Text type="caption" color={Colors.NEUTRAL_50} numberOfLines={1} style={styles.shrinking}>
                {`• ${ownerName}`}
              </Text>
              {!!date && <Text type="caption" color={Colors.NEUTRAL_50} style={styles.whole}>{`• ${date}`}</Text>}
            </View>
          </View>
        </Touchable>
        {!isSelected && <MenuButton name={name} disabled={isMultipleMode} onPress={onPressMenu} />}
      </View>
      {isNew && <AlertDot {...alertDot} />}
    </View>
  );
});

/**
 * `noDivider` recolours the border instead of removing it, so the content doesn't move when a row
 * is selected. In the line of facts, a long owner name is cut short (`shrinking`), while the date
 * keeps its full width (`whole`).
 */
const styles = StyleSheet.create({
  entry: { height: DOCUMENT_ENTRY_HEIGHT, marginBottom: ROW_GAP },
  selected: { backgroundColor: Colors.SECONDARY_20, borderRadius: 8 },
  line: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    marginHorizontal: 24,
    borderBottomWidth: 1,
    borderBottomColor: Colors.NEUTRAL_20,
  },
  noDivider: { borderBottomColor: Colors.WHITE },
  main: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center' },
  cover: { left: 0, width: THUMBNAIL, height: THUMBNAIL },
  star: { left: 34, top: isTablet() ? -2 : 0 },
  texts: { flex: 1, marginLeft: 12, paddingLeft: 4 },
  name: { maxWidth: '90%', lineHeight: 20 },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingRight: 12 },
  shrinking: { flexShrink: 1 },
  whole: { flexShrink: 0 },
});
