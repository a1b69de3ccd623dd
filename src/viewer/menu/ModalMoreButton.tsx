/*
 * Opens the viewer's more menu and runs the entry that the user picks. The feature builds the
 * entries once, and each press of the more button puts the menu into the session's dialog. Popover
 * and bottom sheet share the same rows, which are worked out from the current document, user and
 * permissions. A choice travels back through onChosen, which closes the menu and then runs the
 * action; sending the app to the background closes it without any action.
 */
import { useContext, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DocInfo } from '@/documents/DocInfo';
import { formatDay } from '@/documents/formatDay';
import { useDocumentPermissions } from '@/documents/useDocumentPermissions';
import { isIOS } from '@/platform/platformInfo';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getTabDocType } from '@/state/home/homeSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { Popover } from '@/ui/components/Popover';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { useChoiceSheet } from '@/ui/components/useChoiceSheet';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { useShowBannerWarningMaintenance } from '@/ui/useShowBannerWarningMaintenance';
import type { Frame } from '@/viewer-bridge/document-view/messages';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { OpenViewer } from '../session/OpenViewer';
import { useViewerDocument } from '../session/useViewerDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';
import { createMenu } from './viewerMenu';

/**
 * Outside iOS this is undefined, which leaves the arrow to Popover.
 */
const ARROW = isIOS ? { width: 24, height: 12 } : undefined;

interface MenuProps {
  viewer: OpenViewer;
  entries: ViewerMenuEntry[];
  /**
   * Called without an action when the menu is dismissed with nothing chosen.
   */
  onChosen: (act?: () => void) => void;
}

/**
 * Calls each entry again on every render, so titles and disabled states follow the document and
 * the user. An entry may return undefined, as those for stored documents do when there is no _id.
 */
function MenuEntries({ viewer, entries, onChosen }: MenuProps) {
  const document = useViewerDocument(viewer) as DocumentData;
  const { _id: userId = '' } = useAppSelector(getCurrentUser);
  const docType = useAppSelector(getTabDocType);
  const { hasPermission } = useDocumentPermissions({ document });
  return entries.map((entry, index) => {
    const item = entry({ document, userId, docType, hasPermission });
    // Hidden and disabled differ: an unavailable item loses its row, while one with disable set
    // keeps it, as that field is passed on below.
    if (!item || item.unavailable) return null;
    // The index is the place in the full list, not among the visible rows: if the first entry is
    // hidden, the second still gets 1. The item's own onPress is replaced, so that the menu can
    // close before the action runs.
    return <SelectorItem key={item.id} item={{ ...item, onPress: () => onChosen(item.onPress) }} index={index} />;
  });
}

function MenuSheet({ viewer, entries, onChosen }: MenuProps) {
  // Rows get closeAnd instead of onChosen, so that a choice goes through the sheet's own closing.
  const { sheet, closeAnd } = useChoiceSheet(onChosen);
  const user = useAppSelector(getCurrentUser);
  const { lastAccess, listUserStar, name, thumbnail } = useViewerDocument(viewer);
  const hasBanner = useShowBannerWarningMaintenance();
  const { bottom } = useSafeAreaInsets();
  return (
    <BottomSheet {...sheet} maxShare={hasBanner ? 0.65 : 0.8} accessibilityLabel="Actions">
      <View style={{ paddingBottom: bottom }}>
        <DocInfo
          thumbnail={thumbnail}
          name={getNameWithoutTypeFile(name)}
          lastAccess={formatDay(lastAccess)}
          listUserStar={listUserStar}
          currentUser={user}
        />
        <MenuEntries viewer={viewer} entries={entries} onChosen={closeAnd} />
      </View>
    </BottomSheet>
  );
}

function MenuPopover({ viewer, entries, onChosen }: MenuProps) {
  // Stays undefined until the viewer has reported where its button is, and nothing is rendered
  // until then.
  const [anchor, setAnchor] = useState<Frame>();
  const window = useWindowDimensions();
  const { getMoreButtonFrame } = useContext(ViewerContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: rotating the device moves the button
  useEffect(() => {
    // The frame arrives asynchronously, so after a rotation the popover keeps its old anchor until
    // the new one is known.
    void getMoreButtonFrame().then(setAnchor);
  }, [getMoreButtonFrame, window]);
  // The list may take up 80% of the window's height and scrolls beyond that: 800 in a window 1000
  // high.
  return (
    anchor && (
      <Popover isVisible onClose={() => onChosen()} anchor={anchor} arrow={ARROW} accessibilityLabel="Actions">
        <ScrollView style={[styles.popover, { maxHeight: window.height * 0.8 }]}>
          <MenuEntries viewer={viewer} entries={entries} onChosen={onChosen} />
        </ScrollView>
      </Popover>
    )
  );
}

/** Popover beside its button on wide screens, otherwise a bottom sheet. */
function ModalMoreButton({ onClosed, ...menu }: Omit<MenuProps, 'onChosen'> & { onClosed: () => void }) {
  // If the answer changes while the menu is open, React mounts the other component afresh, and
  // state such as the popover's anchor starts over.
  const Menu = useCheckIsWindowTablet() ? MenuPopover : MenuSheet;
  const appState = useAppStateChange();

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the app state changes
  useEffect(() => {
    // Goes straight to onClosed instead of onChosen, so no entry's action can run.
    if (appState === AppStateStatus.background) onClosed();
  }, [appState]);

  // Close the menu before the action opens another dialog.
  return (
    <Menu
      {...menu}
      onChosen={(act) => {
        // The menu and dialogs such as the one for renaming use the same session dialog. In the
        // other order, this call would come after the new dialog had been set.
        onClosed();
        act?.();
      }}
    />
  );
}

export const moreMenu: CreateViewerFeature = (session) => {
  // Built here and not in open, because entries may hold state: the one for copying remembers the
  // last target, which would be reset at each opening.
  const entries = createMenu(session);
  const { dialog, viewer } = session;
  const open = () =>
    dialog.set((onClosed) => <ModalMoreButton viewer={viewer} entries={entries} onClosed={onClosed} />);
  return { eventHandlers: { onMoreButtonPressed: open } };
};

const styles = StyleSheet.create({ popover: { width: 280 } });
