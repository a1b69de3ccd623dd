/*
 * Renders the buttons below the list of people: one to leave, and one for the link if the rules
 * allow it. `linkActionOf` returns a key that picks the matching entry from a small table, so the
 * decision stays in the rules and the handlers stay here. Personal documents also get the storage
 * switch. All data about the document comes from the share context.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { copyLink } from '@/documents/copyLink';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getLoadingDocument } from '@/state/document/documentSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { openShareByLink } from './openShareByLink';
import { StorageSwitch } from './StorageSwitch';
import { linkActionOf } from './sharingRules';
import { useShareContext } from './useShareScreen';

/**
 * Opens the link sharing without the viewer flag that the viewer's menu passes, then logs the
 * click.
 */
function shareByLink(document: DocumentDetail) {
  openShareByLink(document);
  TrackingEvent.logEventClick({
    elementName: ELEMENT_NAME_CLICK.SHARE_BY_LINK,
    elementPurpose: ELEMENT_PURPOSE_CLICK.CLICK_SHARE_BY_LINK_FROM_SHARE_SCREEN,
    tagName: TAG_NAME_CLICK.BUTTON,
    elementValue: 'Share by link',
  });
}

/** In lower windows, the buttons are side by side, so that the list above them stays usable. */
const MIN_HEIGHT_FOR_COLUMN = 480;

/** Buttons that close the share screen, and share or copy the link. */
export function ShareFooter() {
  const goBack = useGoBack();
  const { document, documentId, view, people } = useShareContext();
  const loading = useAppSelector(getLoadingDocument);
  const { height } = useWindowDimensions();
  // The footer of a personal document is hidden while loading and when nobody is listed. For
  // organisations it is shown regardless, so "Done" stays available.
  if (!view.isOrg && (loading || people.length === 0)) return null;
  const linkButtons = {
    share: { label: 'Share by link', onPress: () => shareByLink(document) },
    copy: { label: 'Copy link', onPress: () => copyLink(documentId) },
  };
  // Either a key of `linkButtons` or a falsy value, in which case there is no link button.
  const linkAction = linkActionOf(view);
  // Serves as both a condition and a style: it is `false` or the style that gives both buttons
  // equal width. A height of 479 puts them in a row, while 480 keeps the column.
  const beside = height < MIN_HEIGHT_FOR_COLUMN && styles.beside;
  return (
    <View style={styles.buttons}>
      {!view.isOrg && <StorageSwitch document={document} />}
      <View style={[styles.column, beside && styles.row]}>
        <Button label="Done" onPress={goBack} style={beside} />
        {linkAction && <Button type="secondary" icon="basic-link" {...linkButtons[linkAction]} style={beside} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { gap: 12, paddingHorizontal: 24, paddingVertical: 16 },
  column: { gap: 12 },
  row: { flexDirection: 'row' },
  beside: { flex: 1 },
});
