/*
 * Shows the documents of the current tab as a paged list, with teams, folder strip and title as
 * its scrolling head. One hook builds the strip and its loading state, another forwards scroll
 * events to the page header that overlaps the list, and a third resets that header when the list
 * changes. The scroll offset and the animated position are shared with the header through
 * `StaticContext`. Until the workspace, the folders and the first page are ready, a skeleton takes
 * the list's place.
 */
import {
  memo,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import {
  Animated,
  Easing,
  type FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { shallowEqual } from 'react-redux';
import { DocumentListHeader } from '@/documents/DocumentListHeader';
import { DOCUMENT_FILTER_HEIGHT, HEADER_HEIGHT, MARGIN_TOP_DOCUMENT_FILTER_HEIGHT } from '@/documents/homeLayout';
import { useDocumentList } from '@/documents/useDocumentList';
import { useDocumentRows } from '@/documents/useDocumentRows';
import { isBrowser, isIOS } from '@/platform/platformInfo';
import { RefreshControl } from '@/platform/screen/RefreshControl';
import { getFinishedSetZurava, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes, FetchType } from '@/state/document/documentEnums';
import { getFolderState } from '@/state/folder/folderSelectors';
import {
  getIsMultipleMode,
  getLayout,
  getTab,
  getTabDocType,
  getTabDocuments,
  getTabFolders,
  getTabFolderType,
  hasTabFolders,
} from '@/state/home/homeSelectors';
import type { DocumentData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { FailedList } from '@/ui/components/FailedList';
import { PagedList } from '@/ui/components/PagedList';
import { TavixHeaderContext } from '@/ui/components/tavixHeaderContext';
import { StaticContext } from '@/ui/globalContext';
import { Colors } from '@/ui/theme/colors';
import { animationDuration, nativeDriver } from '@/ui/theme/motion';
import { DocumentFolder } from './DocumentFolder';
import { DocumentListSkeleton } from './DocumentListSkeleton';
import { DocumentTeam, useListedTeam } from './DocumentTeam';
import { EmptyDocumentList } from './EmptyDocumentList';

/** Returns the height of the header, which overlaps the list. */
function useHeaderOffset() {
  // The safe area inset is added on iOS only. The list uses the sum as top padding, so it must
  // match what the header really occupies.
  const { top } = useSafeAreaInsets();
  return HEADER_HEIGHT + DOCUMENT_FILTER_HEIGHT + MARGIN_TOP_DOCUMENT_FILTER_HEIGHT + (isIOS ? top : 0);
}

/** Passes the scroll position to the header, which doesn't move while the user selects documents. */
function useHeaderScroll(isRefreshing: boolean) {
  const { currentOffset, scrollY, handleScroll } = useContext(StaticContext);
  const isMultipleMode = useAppSelector(getIsMultipleMode);
  // A ref, because crossing the threshold must not re-render the list.
  const isHeaderAway = useRef(false);

  useEffect(() => {
    // The value is captured here so that the cleanup removes the listener from the same object it
    // was added to.
    const header = scrollY.current;
    const listener = header.addListener(({ value }) => {
      isHeaderAway.current = value >= HEADER_HEIGHT;
    });
    return () => header.removeListener(listener);
  }, [scrollY]);

  const { onScrollBegin, onScrollEnd } = useContext(TavixHeaderContext);
  // A drag that ends during selection or a refresh must not move the header.
  const endDrag = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (!isMultipleMode && !isRefreshing) onScrollEnd(event);
  };
  return {
    scroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => {
      const offset = event.nativeEvent.contentOffset.y;
      // Recorded before any check, so that the offset stays correct even while the header ignores
      // the scrolling.
      currentOffset.current = offset;
      // Don't update the header once it is hidden, because that would slow down the rows.
      const isSettled = isHeaderAway.current && offset >= HEADER_HEIGHT;
      // Events are skipped only if the animated value and the offset have both reached
      // HEADER_HEIGHT. If the offset jumps past it in one step, the event still goes through, and
      // so does the first event back above that point, even while `isHeaderAway` is still true.
      if (!isMultipleMode && !isSettled) handleScroll(event);
      if (isBrowser) {
        // Browsers don't report the end of a drag, so every scroll event could be the last.
        onScrollBegin();
        // Goes through `endDrag` rather than `onScrollEnd`, so that the checks for selection and
        // refresh apply here too.
        endDrag(event);
      }
    },
    beginDrag: onScrollBegin,
    endDrag,
  };
}

/** Moves the header back into view when the user switches lists, because a new list starts at the top. */
function useHeaderStart(list: string | undefined) {
  const { currentOffset, resetAnimationData } = useContext(StaticContext);
  // A layout effect runs before the screen is painted, so the new list is never seen with the
  // header in its old position.
  useLayoutEffect(() => {
    // No list is drawn yet. The reset follows when the key arrives, also if it is the same key as
    // before the wait.
    if (!list) return;
    currentOffset.current = 0;
    resetAnimationData();
  }, [list, currentOffset, resetAnimationData]);
}

/**
 * Builds the folder strip for the list's head and keeps its open or closed state, which therefore
 * survives a change of tab.
 */
function useFolderStrip() {
  const tab = useAppSelector(getTab);
  const hasFolders = useAppSelector(getTabFolders).length > 0;
  const folderType = useAppSelector(getTabFolderType);
  const isLoadedHere = useAppSelector(hasTabFolders);
  const { loadingFolder, loadingRefreshFolder, ...lists } = useAppSelector(getFolderState);
  const [isShown, setIsShown] = useState(true);
  // The initializer creates one animated value for the life of the component; 0 matches the strip
  // being open at first.
  const [turn] = useState(() => new Animated.Value(0));

  const show = useCallback(
    (isNowShown: boolean) => {
      setIsShown(isNowShown);
      // The tiles appear or vanish at once, while the chevron turns: 0 is open (0deg) and 1 is
      // closed (180deg).
      Animated.timing(turn, {
        toValue: isNowShown ? 0 : 1,
        duration: animationDuration(100),
        easing: Easing.linear,
        useNativeDriver: nativeDriver,
      }).start();
    },
    [turn],
  );

  // Shared never shows the strip, and Starred only if it has folders. Other tabs show it even when
  // empty, with its notice or create button.
  const isHidden = tab === DocumentFilterTypes.Shared || (tab === DocumentFilterTypes.Starred && !hasFolders);
  // The result is null when hidden, not an element that draws nothing, because the list tests
  // `strip` to decide on the divider, the spacing and the empty notice.
  const strip = useMemo(() => {
    const rotateZ = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '180deg'] });
    return isHidden ? null : <DocumentFolder isShowFolders={isShown} setIsShowFolder={show} rotateZ={rotateZ} />;
  }, [isHidden, isShown, show, turn]);

  // Anything but false counts as loading, so a flag that hasn't been set yet also keeps the
  // skeleton up. Once this folder type has loaded, later requests no longer do.
  const isLoading = isLoadedHere && loadingFolder !== false && !lists[folderType].hasFirstLoaded;
  return { strip, isLoading, isRefreshing: loadingRefreshFolder };
}

/** Selects only the loading state, so that other document changes don't re-render the list. */
function readProgress(state: RootState) {
  // The returned object is new on every call, so it must be compared with `shallowEqual`; by
  // reference, each store update would look like a change.
  const { loadingList, loadingRefreshList, loadingListFetchMore } = state.document;
  const { hasFirstLoaded, hasNextPage } = state.document[getTabDocType(state)];
  return { loadingList, loadingRefreshList, loadingListFetchMore, hasFirstLoaded, hasNextPage };
}

/** The documents of the current tab. */
export const DocumentList = memo(function DocumentList() {
  const tab = useAppSelector(getTab);
  const layout = useAppSelector(getLayout);
  const documents = useAppSelector(getTabDocuments);
  const { refList } = useContext(TavixHeaderContext);
  const window = useWindowDimensions();
  const hasWorkspace = useAppSelector(getFinishedSetZurava);
  const organizationId = useAppSelector(getOrgSelect)?.organization?._id;
  const { onRefresh, handleFetchMore } = useDocumentList(true);
  // Height of the head as measured after layout; 0 until then.
  const [headHeight, setHeadHeight] = useState(0);

  const { loadingList, loadingRefreshList, loadingListFetchMore, hasFirstLoaded, hasNextPage } = useAppSelector(
    readProgress,
    shallowEqual,
  );
  const folders = useFolderStrip();
  // The spinner stays until both documents and folders have been refreshed.
  const isRefreshing = loadingRefreshList || folders.isRefreshing;
  const { scroll, beginDrag, endDrag } = useHeaderScroll(isRefreshing);
  const top = useHeaderOffset();
  // The first row lies below the list's top padding and the measured head, so both are added to
  // get its position.
  const rows = useDocumentRows({ top: top + headHeight, isRefreshing: loadingRefreshList });
  const hasTeams = tab === DocumentFilterTypes.Team && !!organizationId;
  // Must run before the skeleton is returned: the Teams tab loads no documents until a team is
  // selected, so selecting one only with the finished list could leave the skeleton up.
  useListedTeam(hasTeams);

  // Kept between renders, so that new documents or loading flags don't rebuild the teams and
  // folders.
  const head = useMemo(
    () => (
      <View onLayout={({ nativeEvent }) => setHeadHeight(nativeEvent.layout.height)} style={styles.head}>
        {hasTeams && <DocumentTeam />}
        {folders.strip}
        {folders.strip && <View style={styles.divider} />}
        <View style={[styles.title, folders.strip && styles.titleBelowFolders]}>
          <DocumentListHeader hideFolder={!folders.strip} />
        </View>
      </View>
    ),
    [hasTeams, folders.strip],
  );

  // All lists share the loading flags, so also check whether this one has already loaded.
  const isWaiting = (loadingList !== false && !hasFirstLoaded) || folders.isLoading || !hasWorkspace;
  // A change of any part mounts a new list, which starts at the top and measures afresh. Turning a
  // window of 400 by 800 to 800 by 400 is enough.
  const listKey = [tab, organizationId, layout, window.width, window.height].join();
  useHeaderStart(isWaiting ? undefined : listKey);

  if (isWaiting) {
    return <DocumentListSkeleton top={top} hasTeams={hasTeams} hasFolders={!!folders.strip} />;
  }

  // `rows` is spread first, so the props after it win if names clash. Here an empty list that
  // hasn't loaded means that loading ended without a result, hence the retry, which asks for a
  // normal fetch instead of a refresh.
  return (
    <PagedList
      {...rows}
      key={listKey}
      ref={refList as RefObject<FlatList<DocumentData> | null>}
      data={documents}
      ListHeaderComponent={head}
      ListEmptyComponent={
        hasFirstLoaded ? (
          <EmptyDocumentList tab={tab} hasFolders={!!folders.strip} />
        ) : (
          <FailedList onRetry={() => onRefresh(undefined, FetchType.Fetch)} />
        )
      }
      hasNextPage={hasNextPage}
      isLoadingMore={loadingListFetchMore}
      refreshControl={
        <RefreshControl
          refreshing={isRefreshing}
          onRefresh={() => onRefresh()}
          progressViewOffset={top}
          color={Colors.PRIMARY}
        />
      }
      onEndReached={() => handleFetchMore()}
      onScroll={scroll}
      onScrollBeginDrag={beginDrag}
      onScrollEndDrag={endDrag}
      style={styles.list}
      contentContainerStyle={{ paddingTop: top, paddingBottom: 110 }}
    />
  );
});

/**
 * `titleBelowFolders` comes later in the style array and so replaces the top padding of 8 with 16,
 * to make room below the divider.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  head: { paddingBottom: 8 },
  title: { paddingHorizontal: 24, paddingTop: 8 },
  titleBelowFolders: { paddingTop: 16 },
  divider: { height: 1, marginTop: 16, marginHorizontal: 24, backgroundColor: Colors.NEUTRAL_20 },
});
