/*
 * Draws the top of the home page: a bar that depends on the mode, and the document tabs below it.
 * The bar shows the workspace title with the search, notification and profile buttons, or a single
 * back button while documents are being selected. Until the workspace is set, skeletons take the
 * place of both bar and tabs. The header also reports its measured height to the shared tooltip
 * data, so that the tooltip can take it into account.
 */
import { memo, useContext } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { HEADER_HEIGHT } from '@/documents/homeLayout';
import { useRestoreHeader } from '@/documents/useEndSelection';
import { ModalOrganizationService } from '@/services/dialogs/modalOrganizationService';
import {
  getCurrentUser,
  getFinishedSetZurava,
  getNotificationStatusState,
  getOrgSelect,
} from '@/state/authentication/authenticationSelectors';
import { getIsMultipleMode } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Avatar } from '@/ui/components/Avatar';
import { RedDot } from '@/ui/components/RedDot';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { StaticContext } from '@/ui/globalContext';
import { Icon } from '@/ui/icons/Icon';
import { DocumentTabBar } from './DocumentTabBar';
import { SkeletonHomeHeader, SkeletonTabStrip } from './HomeSkeletons';

/**
 * Enlarges the touch area by 10 points on each side without changing the layout.
 */
const HIT_SLOP = { top: 10, bottom: 10, left: 10, right: 10 };

function Bell() {
  const status = useAppSelector(getNotificationStatusState);
  // Both the status and its single tabs may be absent. One tab with new notifications is enough
  // for the red dot and the longer accessibility label.
  const hasNewNotifications = !!status && Object.values(status).some((tab) => tab?.hasNewNoti);
  return (
    <ScaleTouchable
      accessibilityLabel={hasNewNotifications ? 'Notifications, new ones' : 'Notifications'}
      hitSlop={HIT_SLOP}
      onPress={() => NavigationService.navigate(RouteName.NOTIFICATION)}
    >
      <Icon name="basic-notification" />
      {hasNewNotifications && <RedDot size={10} />}
    </ScaleTouchable>
  );
}

function HeaderBar() {
  const user = useAppSelector(getCurrentUser);
  const organization = useAppSelector(getOrgSelect)?.organization;
  // Without a selected organization the user's own name is the title. While the title is empty the
  // chevron is left out too, so it doesn't stand alone in the bar.
  const title = organization ? organization.name : user.name;
  return (
    <View style={styles.bar}>
      <ScaleTouchable
        accessibilityHint="Opens the list of workspaces"
        onPress={ModalOrganizationService.open}
        style={styles.workspace}
      >
        <Text type="h5" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        {!!title && <Icon name="chevron-down" />}
      </ScaleTouchable>
      <View style={styles.buttons}>
        <ScaleTouchable
          accessibilityLabel="Search"
          hitSlop={HIT_SLOP}
          onPress={() => NavigationService.navigate(RouteName.SEARCH)}
        >
          <Icon name="basic-search" />
        </ScaleTouchable>
        <Bell />
        <ScaleTouchable accessibilityLabel="Profile" onPress={() => NavigationService.navigate(RouteName.SETTINGS_TAB)}>
          <Avatar source={user.avatarRemoteId} authorName={user.name || user.email} wrapperStyle={styles.avatar} />
        </ScaleTouchable>
      </View>
    </View>
  );
}

/**
 * Replaces the normal bar during multiple selection, so workspace, search and profile can't be
 * opened from here until the selection ends.
 */
function MultiSelectBar() {
  const dispatch = useAppDispatch();
  const settleHeader = useRestoreHeader();
  // Settles the header first, while the documents are still selected, and then empties the
  // selection.
  const endSelecting = () => {
    settleHeader();
    dispatch(setSelected([]));
  };
  return (
    <View style={styles.bar}>
      <ScaleTouchable accessibilityLabel="Stop selecting" hitSlop={HIT_SLOP} onPress={endSelecting}>
        <Icon name="basic-chevron-left" />
      </ScaleTouchable>
    </View>
  );
}

/** Overlaps the list and slides away while it scrolls, except for the tabs. */
export const HomeHeader = memo(function HomeHeader() {
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  // Read from the static context, because reportHeight changes the tooltip data. With
  // GlobalContext the header would re-render after its own report.
  const { setToolTipMigrationData } = useContext(StaticContext);
  // Runs on each layout of the header, so the height follows the switch between skeleton, tabs and
  // selection bar. The updater function merges into the latest data and replaces just
  // heightSearchBar, so other fields written in the meantime are kept.
  const reportHeight = ({ nativeEvent }: LayoutChangeEvent) =>
    setToolTipMigrationData((data) => ({
      ...data,
      box1: { ...data.box1, heightSearchBar: nativeEvent.layout.height },
    }));
  // Multiple mode is tested first, so the selection bar wins even if the workspace is not set yet.
  const renderBar = () => {
    if (isMultipleMode) return <MultiSelectBar />;
    return hasWorkspace ? <HeaderBar /> : <SkeletonHomeHeader />;
  };
  return (
    <TavixHeader onLayout={reportHeight} useAnimation shadow renderCustomHeader={renderBar}>
      {hasWorkspace ? <DocumentTabBar /> : <SkeletonTabStrip />}
    </TavixHeader>
  );
});

/**
 * The bar's padding of 24, the gap of 12 and the avatar size of 44 are repeated as coordinates in
 * SkeletonHomeHeader. Change them together, or the content jumps when it replaces the skeleton.
 */
const styles = StyleSheet.create({
  bar: {
    height: HEADER_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 24,
  },
  workspace: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', marginRight: 40 },
  title: { flexShrink: 1, maxWidth: 194 },
  buttons: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  avatar: { width: 44, height: 44, borderRadius: 22 },
});
