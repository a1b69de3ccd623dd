/*
 * Shows a bottom sheet with the personal account on top and the user's Zuravas below it, and marks
 * the selected one. Other code opens and closes it through a shared ref. The rows come from the
 * store, which is refreshed once the session is verified and again at each opening. Pressing a row
 * closes the sheet first and then passes the choice to `useWorkspaceSwitch`.
 */
import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useEffect, useImperativeHandle, useRef } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ModalOrganizationRef } from '@/services/dialogs/modalOrganizationService';
import {
  getCurrentUser,
  getFetchTokenSuccessState,
  getOrgSelect,
} from '@/state/authentication/authenticationSelectors';
import { getLoadingOrg, getOrganizations } from '@/state/organization/organizationSelectors';
import { getOrganization } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { generateUrl } from '@/ui/components/generateUrl';
import { ImageWithDefault } from '@/ui/components/ImageWithDefault';
import { RefreshLoading } from '@/ui/components/Loading';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { formatRole } from './formatRole';
import { UserProfileItem } from './UserProfileItem';
import { useWorkspaceSwitch } from './useWorkspaceSwitch';
import { WorkspaceRow } from './WorkspaceRow';

/**
 * Share of the window height that the sheet takes up: 680 of 800, for example. It follows
 * rotation, because the height comes from `useWindowDimensions`.
 */
const WINDOW_HEIGHT_RATIO = 0.85;

/**
 * Without a remote avatar, the bundled picture is used directly and gets a background colour. The
 * same picture is also the default for remote ones.
 */
const ZuravaLogo = ({ avatarRemoteId }: OrganizationData) =>
  avatarRemoteId ? (
    <ImageWithDefault
      source={{ uri: generateUrl(avatarRemoteId) }}
      defaultSource={ImageAssets.DEFAULT_ORGANIZATION}
      style={styles.image}
    />
  ) : (
    <Image source={ImageAssets.DEFAULT_ORGANIZATION} style={[styles.image, styles.defaultPicture]} />
  );

const Caption = ({ text }: { text: string }) => (
  <Text type="caption_semiBold" gray style={styles.caption}>
    {text}
  </Text>
);

/** Fetches the user's Zuravas after the session check. Returns a function that fetches them again. */
function useFreshZuravas() {
  const dispatch = useAppDispatch();
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  // Fetches as soon as the session becomes verified, even if that happens after mounting. The
  // returned function doesn't check this again.
  useEffect(() => {
    if (isVerified) {
      dispatch(getOrganization({}));
    }
  }, [isVerified, dispatch]);
  return () => dispatch(getOrganization({}));
}

/** Lets the user switch between the personal workspace and Zuravas. */
export function ModalOrganization() {
  const sheet = useRef<BottomSheetHandle>(null);
  const { height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const user = useAppSelector(getCurrentUser);
  const selected = useAppSelector(getOrgSelect);
  const organizations = useAppSelector(getOrganizations);
  const isLoading = useAppSelector(getLoadingOrg);
  const { selectZurava, selectPersonal } = useWorkspaceSwitch();
  const readZuravas = useFreshZuravas();
  const appState = useAppStateChange();

  // Opening doesn't wait for the request: the sheet shows the stored Zuravas at once, and the rows
  // change when newer data arrives. Without a dependency list, the handle is renewed on every
  // render and so uses current functions.
  useImperativeHandle(ModalOrganizationRef, () => ({
    open: () => {
      sheet.current?.open();
      readZuravas();
    },
    close: () => sheet.current?.close(),
  }));

  // Every state except active closes the sheet, so it isn't still open when the user returns to
  // the app.
  useEffect(() => {
    if (appState !== AppStateStatus.active) sheet.current?.close();
  }, [appState]);

  // Wait until the sheet has closed, so that reloading the lists doesn't disturb its movement.
  const closeAnd = (choose: () => void) => () => sheet.current?.close(choose);

  // A membership can lack its organization. It then has no row, and the list uses its index as the
  // key.
  const renderZurava = ({ item: { organization } }: { item: OrgSelect }) =>
    organization ? (
      <WorkspaceRow
        image={<ZuravaLogo {...organization} />}
        name={organization.name}
        role={formatRole(organization.userRole)}
        isSelected={organization._id === selected?.organization?._id}
        onPress={closeAnd(() => selectZurava(organization))}
      />
    ) : null;

  // Distinguishes the first load from a refresh. The spinner appears only while there is nothing
  // to show, so reopening the sheet doesn't make the rows jump.
  const hasZuravas = organizations.length > 0;
  // Passed to the list as an element, not as a component. A component defined during rendering
  // would be a new type each time, and React would mount the whole header again.
  const header = (
    <>
      <Text type="body1_semiBold" center accessibilityRole="header">
        Accounts
      </Text>
      <Caption text="PERSONAL ACCOUNT" />
      <UserProfileItem
        avatarRemoteId={user.avatarRemoteId}
        authorName={user.name}
        orgSelect={selected}
        onPress={closeAnd(selectPersonal)}
      />
      <View style={styles.divider} />
      {hasZuravas && <Caption text="YOUR ZURAVAS" />}
      {isLoading && !hasZuravas && <RefreshLoading />}
    </>
  );

  // The list does the scrolling, so it is switched off for the sheet itself, and the header
  // scrolls along with the rows. The bottom padding keeps the last row clear of the system area:
  // an inset of 34 gives 50.
  return (
    <BottomSheet ref={sheet} modalHeight={height * WINDOW_HEIGHT_RATIO} scrolls={false} accessibilityLabel="Accounts">
      <BottomSheetFlatList
        data={organizations}
        keyExtractor={({ organization }: OrgSelect, index: number) => organization?._id ?? String(index)}
        renderItem={renderZurava}
        ListHeaderComponent={header}
        ItemSeparatorComponent={Gap}
        showsVerticalScrollIndicator={false}
        bounces={hasZuravas}
        contentContainerStyle={{ paddingBottom: insets.bottom + 16 }}
      />
    </BottomSheet>
  );
}

/**
 * Used above its definition, which works because `ModalOrganization` reads it only when rendering,
 * after the module has been evaluated.
 */
const Gap = () => <View style={styles.gap} />;

/**
 * A radius of half the side length makes the 40 by 40 logos round.
 */
const styles = StyleSheet.create({
  caption: { marginTop: 16, marginBottom: 4, marginHorizontal: 20 },
  image: { width: 40, height: 40, borderRadius: 20 },
  defaultPicture: { backgroundColor: Colors.NEUTRAL_10 },
  divider: { height: 1, marginTop: 12, marginHorizontal: 20, backgroundColor: Colors.NEUTRAL_20 },
  gap: { height: 4 },
});
