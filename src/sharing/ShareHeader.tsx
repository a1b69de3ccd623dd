/*
 * Renders the top of the share screen: the title bar with a settings menu, a storage notice, the
 * field that leads to inviting people, and the tabs. `headerRules` and `tabsOf` decide from the
 * shared view which of these the user gets. The chosen tab is kept in the share context, so
 * changing it here changes what the list shows. Settings and inviting open other screens and pass
 * on the document's id and the `isOrg` flag.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocService } from '@/state/document/documentEnums';
import { getLoadingDocument } from '@/state/document/documentSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { RedDot } from '@/ui/components/RedDot';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TabBar } from '@/ui/components/TabBar';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { MODAL_SHARE_WIDTH } from '@/ui/theme/metrics';
import { useTabletWidth } from '@/ui/useTabletWidth';
import { ChoiceMenu } from './ChoiceMenu';
import { headerRules, tabsOf } from './sharingRules';
import { shareTabLabels } from './sharingVocabulary';
import type { SharedDocumentParams } from './useSharedDocument';
import { useShareContext } from './useShareScreen';

/** True during the first load only. Later loads keep the tabs visible. */
function useIsFirstLoad() {
  // This flag comes from the store and turns on again for later loads, so it can't tell the first
  // one apart by itself.
  const loading = useAppSelector(getLoadingDocument);
  const [hasLoaded, setHasLoaded] = useState(false);
  // Remembers the flag from the previous effect. It is a ref because changing it needn't render
  // anything.
  const wasLoading = useRef(false);
  useEffect(() => {
    // A load has ended only if the flag went from true to false. Merely finding it false isn't
    // enough, since it may be false before loading starts, and the first load would then count as
    // done.
    if (wasLoading.current && !loading) setHasLoaded(true);
    // Must follow the comparison above, which needs the previous value.
    wasLoading.current = loading;
  }, [loading]);
  // For a flag that goes false, true, false, true, this gives false, true, false, false: the last
  // load no longer hides the tabs.
  return loading && !hasLoaded;
}

/** Warns that sharing uploads a document from its cloud drive. */
export function StorageNotice({ document: { name, service } }: { document: DocumentDetail }) {
  // Nothing is shown for local documents, or while the name isn't known, as the sentence begins
  // with it.
  if (!name || service === DocService.LOCAL) return null;
  return (
    <Text color={Colors.SECONDARY} style={styles.notice}>
      {`${getNameWithoutTypeFile(name)} will be stored at Tavix Storage if you share it.`}
    </Text>
  );
}

/**
 * Each entry carries its own tracking data next to its route, and `openSetting` finds it by that
 * route. The whole list is filtered later, so an entry added here also needs a condition in
 * `isOffered` to appear.
 */
const settings = [
  {
    value: RouteName.BULK_UPDATE_PERMISSION,
    label: 'Bulk update permissions',
    click: {
      elementName: ELEMENT_NAME_CLICK.BULK_UPDATE_PERMISSIONS,
      elementPurpose: ELEMENT_PURPOSE_CLICK.SELECT_BULK_UPDATE_PERMISSION_FROM_SHARE_EXTENSION_SHEET,
      elementValue: 'Bulk Update Permissions',
    },
  },
  {
    value: RouteName.SHARE_SETTING,
    label: 'Sharing settings',
    line: !isTablet(),
    click: {
      elementName: ELEMENT_NAME_CLICK.SHARE_SETTINGS,
      elementPurpose: ELEMENT_PURPOSE_CLICK.OPEN_SHARING_SETTINGS_FROM_SHARE_SCREEN,
      elementValue: 'Sharing Settings',
    },
  },
];

function openSetting(route: RouteName, document: SharedDocumentParams) {
  const setting = settings.find(({ value }) => value === route);
  // Only the sharing settings get a title through the route parameters. For other routes this is
  // `undefined`, and spreading that adds nothing.
  const title = route === RouteName.SHARE_SETTING ? { titleHeader: 'Sharing Settings' } : undefined;
  NavigationService.navigate(route, { ...document, ...title });
  // `find` may return nothing as far as the types go, so logging is skipped in that case; the
  // navigation has already happened.
  if (setting) TrackingEvent.logEventClick({ ...setting.click, tagName: TAG_NAME_CLICK.BUTTON });
}

/**
 * The parent renders this only if at least one of the two flags is true, so the menu isn't empty.
 */
function SettingsButton({ canUpdateAll, canChangeLink }: { canUpdateAll: boolean; canChangeLink: boolean }) {
  const { documentId, view } = useShareContext();
  // The menu is anchored to this icon.
  const icon = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Maps routes to permissions. A route that is missing here gives `undefined`, and the filter
  // drops it.
  const isOffered: Partial<Record<RouteName, boolean>> = {
    [RouteName.BULK_UPDATE_PERMISSION]: canUpdateAll,
    [RouteName.SHARE_SETTING]: canChangeLink,
  };
  const press = () => {
    setIsOpen(true);
    TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.SHARE_EXTENSION,
      elementPurpose: ELEMENT_PURPOSE_CLICK.CLICK_OPEN_SHARING_SETTINGS_BOTTOM_SHEET_FROM_SHARE_SCREEN,
      tagName: TAG_NAME_CLICK.ICON,
      elementValue: 'Share Extension',
    });
  };
  return (
    <>
      <ScaleTouchable ref={icon} onPress={press} accessibilityLabel="More">
        <Icon name="icon-more-circle" />
      </ScaleTouchable>
      <ChoiceMenu
        title="Sharing settings"
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        choices={settings.filter(({ value }) => isOffered[value])}
        onChoose={(route) => openSetting(route, { documentId, isOrg: view.isOrg })}
        anchor={icon}
      />
    </>
  );
}

function Tabs() {
  const { view, tab, setTab, hasDot, counts } = useShareContext();
  const tabletWidth = useTabletWidth(MODAL_SHARE_WIDTH);
  // The rules determine which tabs there are and their order; this step only adds the labels.
  const data = tabsOf(view).map((value) => ({ value, label: shareTabLabels[value] }));
  // With no tabs for this view, the bar is left out entirely instead of leaving an empty strip.
  if (data.length === 0) return null;
  return (
    <TabBar
      data={data}
      selectedValue={tab}
      onChange={setTab}
      centerWithAutoScale
      autoAdjustWidthForSmallScreen
      showBorderBottomInActive
      widthProps={isTablet() ? tabletWidth : undefined}
      containerStyle={styles.tabs}
      customContentText={({ label, value, textStyle }) => (
        <View style={styles.tab}>
          <Text type="caption" numberOfLines={1} style={textStyle}>
            {label}
            {!view.isOrg && <Text type="caption" color={Colors.NEUTRAL_40}>{` (${counts[value]})`}</Text>}
          </Text>
          {hasDot[value] && <RedDot />}
        </View>
      )}
    />
  );
}

export function ShareHeader() {
  const { document, documentId, view } = useShareContext();
  // All three answers come from the same view, so the invite field and the settings menu can't
  // contradict each other.
  const { canInvite, canUpdateAll, canChangeLink } = headerRules(view);
  const isFirstLoad = useIsFirstLoad();
  // Uses `push`, which adds a new screen on top, so going back returns to this one.
  const invite = () => NavigationService.push(RouteName.ADD_SHARE_USER, { documentId, isOrg: view.isOrg });
  return (
    <>
      <TavixHeader
        title="Share"
        iconLeft={view.isOrg ? 'basic-chevron-left' : 'basic-close'}
        enableSafeArea={!isTablet()}
        right={
          (canUpdateAll || canChangeLink) && (
            <SettingsButton canUpdateAll={canUpdateAll} canChangeLink={canChangeLink} />
          )
        }
      />
      <StorageNotice document={document} />
      {canInvite && (
        <ScaleTouchable onPress={invite} scale={0.99} accessibilityLabel="Enter email address" style={styles.invite}>
          <Icon name="add-user" color={Colors.NEUTRAL_60} />
          <Text color={Colors.NEUTRAL_50}>Enter email address</Text>
        </ScaleTouchable>
      )}
      {!isFirstLoad && <Tabs />}
    </>
  );
}

const styles = StyleSheet.create({
  notice: { paddingHorizontal: 24, paddingBottom: 12 },
  invite: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 56,
    marginHorizontal: 24,
    marginBottom: 16,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.NEUTRAL_40,
  },
  tabs: { marginHorizontal: 24 },
  tab: { paddingHorizontal: 8 },
});
