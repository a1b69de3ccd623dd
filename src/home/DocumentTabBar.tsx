/*
 * Shows the tabs above the document list and stores the chosen one. The set of tabs follows from
 * the workspace: a personal user gets a short, centred bar, an organization a scrollable one with
 * its own tabs. Choosing a tab also resets the header animation and the document selection, and
 * the measured height of the bar is passed on for a tooltip.
 */
import { memo, useContext } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { DOCUMENT_FILTER_HEIGHT, MARGIN_TOP_DOCUMENT_FILTER_HEIGHT } from '@/documents/homeLayout';
import { getCurrentOrgUser, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { setModeSelectTeam } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { setSelected, setTab } from '@/state/home/homeSlice';
import type { OrganizationData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { TabBar, type TabEntry } from '@/ui/components/TabBar';
import { StaticContext } from '@/ui/globalContext';
import { Colors } from '@/ui/theme/colors';

type Tab = TabEntry<DocumentFilterTypes>;

const myDocuments: Tab = { label: 'My Documents', value: DocumentFilterTypes.MyDocument };
const shared: Tab = { label: 'Shared with me', value: DocumentFilterTypes.Shared };
const teams: Tab = { label: 'Teams', value: DocumentFilterTypes.Team };
const starred: Tab = { label: 'Starred', value: DocumentFilterTypes.Starred };

/**
 * An organization named Harbor with teams gives My Documents, Shared with me, Harbor, Teams,
 * Starred; without teams, the fourth is left out. The fallback label also covers an empty name,
 * because `||` is used.
 */
function tabsOf(organization: OrganizationData | undefined): Tab[] {
  if (!organization) return [myDocuments, shared, starred];
  const zurava: Tab = { label: organization.name || 'Zuravas', value: DocumentFilterTypes.Zurava };
  return [myDocuments, shared, zurava, ...(organization.teams?.length ? [teams] : []), starred];
}

/** Selects the document list on Home. */
export const DocumentTabBar = memo(function DocumentTabBar() {
  const dispatch = useAppDispatch();
  const { isPersonal } = useAppSelector(getCurrentOrgUser);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const { resetAnimationData, setToolTipMigrationData } = useContext(StaticContext);
  const shownTab = useAppSelector(getTab);
  const tabs = tabsOf(isPersonal ? undefined : organization);

  // The tab is set last, so that team mode and the empty selection are already in place when the
  // new list is read. Documents selected in the old list must not stay selected in the new one.
  const choose = (tab: DocumentFilterTypes) => {
    dispatch(setModeSelectTeam(tab === DocumentFilterTypes.Team));
    resetAnimationData();
    dispatch(setSelected([]));
    dispatch(setTab(tab));
  };

  // Updates from the latest data and copies the other fields, so that values measured elsewhere
  // are kept.
  const reportHeight = ({ nativeEvent }: LayoutChangeEvent) =>
    setToolTipMigrationData((data) => ({
      ...data,
      box1: { ...data.box1, height: nativeEvent.layout.height },
    }));

  // The key mounts a new bar when the organization's name changes, so nothing kept inside it, such
  // as a scroll position, carries over.
  return (
    <View onLayout={reportHeight} style={styles.tabs}>
      <TabBar
        key={organization?.name}
        data={tabs}
        selectedValue={shownTab}
        onChange={choose}
        center={isPersonal}
        canScroll={!isPersonal}
        containerStyle={isPersonal && styles.centred}
      />
    </View>
  );
});

/**
 * The document list adds the same two constants to its top padding, so a height written here
 * directly would put the two out of step.
 */
const styles = StyleSheet.create({
  tabs: {
    marginTop: MARGIN_TOP_DOCUMENT_FILTER_HEIGHT,
    height: DOCUMENT_FILTER_HEIGHT,
    justifyContent: 'flex-end',
    borderBottomWidth: 1,
    borderBottomColor: Colors.NEUTRAL_20,
  },
  centred: { paddingHorizontal: 24 },
});
