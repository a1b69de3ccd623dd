import { useCallback, useContext, useEffect, useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { isLiveConnected } from '@/services/graphql/subscriptionClient';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes, FetchType } from '@/state/document/documentEnums';
import type { DocumentListRequest } from '@/state/document/documentSlice';
import { getTab, getTabDocType } from '@/state/home/homeSelectors';
import { setSelected } from '@/state/home/homeSlice';
import { refreshOrganizationByUrl, setOrganizationList } from '@/state/organization/organizationSlice';
import type { OrgSelect } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { StaticContext } from '@/ui/globalContext';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import {
  buildDocumentListRequest,
  loadNextPage,
  loadPage,
  openFolderId,
  refreshListAction,
} from './documentListRequest';
import { useDocumentFolder } from './useDocumentFolder';
import { useReconnectCount } from './useRefetchOnReconnect';

const canLoad = ({ authentication, organization }: RootState) =>
  authentication.fetchTokenSuccess &&
  authentication.finishedSetZurava &&
  !organization.isChangingOrg &&
  Boolean(authentication.currentUser._id);

/** Unnoticeable after a sign-in, and enough for the live updates to connect on most networks. */
const MAX_CONNECTION_WAIT_MS = 200;

/**
 * Returns true once `isReady` is true. After a sign-in, also waits a moment for the live updates to connect: a list that
 * is requested earlier has to be loaded twice, because changes may have been missed. An app start with a stored session
 * doesn't wait, because users expect their documents at once.
 */
function useConnectionWait(isReady: boolean, reconnectCount: number) {
  const hasSession = Boolean(useAppSelector(getCurrentUserId));
  const [hasWaited, setHasWaited] = useState(() => hasSession || isLiveConnected());
  useEffect(() => {
    if (!isReady) return;
    const timer = setTimeout(() => setHasWaited(true), MAX_CONNECTION_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isReady]);
  return isReady && (hasWaited || reconnectCount > 0);
}

/**
 * Loads the visible list if it has no first page yet, and reloads it after live events may have been missed. The old
 * documents stay visible during a reload.
 */
function useAutomaticLoad(isOn: boolean) {
  const dispatch = useAppDispatch();
  const store = useStore<RootState>();
  const appState = useAppStateChange();
  const { tempTeamSelected } = useContext(StaticContext);
  const tab = useAppSelector(getTab);
  const docType = useAppSelector(getTabDocType);
  const { onRefresh: loadFolders } = useDocumentFolder();
  const reconnectCount = useReconnectCount();
  const isReady = useConnectionWait(useAppSelector(canLoad) && appState === AppStateStatus.active, reconnectCount);
  const hasFirstLoaded = useAppSelector((state) => state.document[docType].hasFirstLoaded);
  const orgId = useAppSelector((state) => state.authentication.organizationSelect?.organization?._id);
  const teamId = useAppSelector((state) => state.authentication.teamSelected?._id);
  const folderId = useAppSelector(openFolderId);
  const earlierReconnectCount = useRef<Record<string, number>>({});
  const loadingList = useRef<string>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: workspace and folder only trigger the load
  useEffect(() => {
    if (!isOn || !isReady) return;
    const isTeamTab = tab === DocumentFilterTypes.Team;
    const isOtherTeam = isTeamTab && teamId !== tempTeamSelected.current?._id;
    const hasList = !isTeamTab || Boolean(teamId);
    const isMissing = hasList && (!hasFirstLoaded || isOtherTeam);
    const listId = folderId ?? docType;
    const isStale = hasList && reconnectCount > (earlierReconnectCount.current[listId] ?? reconnectCount);
    // If the app reconnects during the first load, the response may lack a new document. Reload the list then.
    const isStillLoading = isMissing && loadingList.current === listId;
    if (!isStillLoading) earlierReconnectCount.current[listId] = reconnectCount;
    loadingList.current = isMissing ? listId : undefined;
    if (isMissing || isStale) {
      const state = store.getState();
      dispatch(
        isMissing ? loadPage(state, buildDocumentListRequest(state), FetchType.Fetch) : refreshListAction(state),
      );
      if (!folderId) loadFolders(undefined, isMissing ? FetchType.Fetch : null);
    }
    const { teamSelected } = store.getState().authentication;
    if (teamSelected) tempTeamSelected.current = teamSelected;
  }, [isOn, isReady, hasFirstLoaded, tab, docType, orgId, teamId, folderId, reconnectCount, dispatch, store]);
}

/** Loads the first page, loads the next page, or refreshes. Used by all document lists. */
export function useDocumentList(autoFetch = false) {
  const dispatch = useAppDispatch();
  const store = useStore<RootState>();
  const { resetAnimationData } = useContext(StaticContext);
  const { onRefresh: loadFolders } = useDocumentFolder();
  useAutomaticLoad(autoFetch);

  const getInputForDocList = useCallback(() => buildDocumentListRequest(store.getState()), [store]);

  const onRefresh = useCallback(
    (input?: DocumentListRequest, fetchBehavior: FetchType = FetchType.ReFetch) => {
      const state = store.getState();
      dispatch(loadPage(state, input ?? getInputForDocList(), fetchBehavior));
      if (!openFolderId(state)) {
        loadFolders(input?.query.searchKey, fetchBehavior, input?.orgId);
        const url = state.authentication.organizationSelect?.organization?.url;
        if (getTab(state) === DocumentFilterTypes.Team && url) dispatch(refreshOrganizationByUrl({ url }));
      }
      resetAnimationData();
      dispatch(setSelected([]));
    },
    [dispatch, store, getInputForDocList, loadFolders, resetAnimationData],
  );

  const handleFetchMore = useCallback(
    (input?: DocumentListRequest) => {
      const state = store.getState();
      const trigger = input ? loadPage(state, input, FetchType.FetchMore) : loadNextPage(state);
      if (trigger) dispatch(trigger);
    },
    [dispatch, store],
  );

  const onRefreshOrg = useCallback(
    (memberships: OrgSelect[] = store.getState().organization.organizations) => {
      const org = memberships.at(0);
      dispatch(setOrgSelect({ org }));
      const orgId = org?.organization?._id;
      // Without a Zurava, the app switches to the personal workspace, which loads its lists itself.
      if (orgId && getTab(store.getState()) !== DocumentFilterTypes.Team) onRefresh({ ...getInputForDocList(), orgId });
    },
    [dispatch, store, onRefresh, getInputForDocList],
  );

  const onRefreshOrgAfterBeRemoved = useCallback(
    (url?: string) => {
      const { organizations } = store.getState().organization;
      const remaining = organizations.filter(({ organization }) => !url || organization?.url !== url);
      onRefreshOrg(remaining);
      dispatch(setOrganizationList(remaining));
    },
    [dispatch, store, onRefreshOrg],
  );

  return { onRefresh, onRefreshOrg, onRefreshOrgAfterBeRemoved, handleFetchMore, getInputForDocList };
}
