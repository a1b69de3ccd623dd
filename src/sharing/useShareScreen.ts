/*
 * Combines the store's members, invitations and access requests with a local tab and selection
 * into the one object that components read through `useShareContext`. The document determines the
 * view, the view the first tab, and the tab both the listed people and the dot to clear. Tab and
 * selection live in the component that calls `useShareScreen`, so a second call would have its
 * own, unconnected state.
 */
import { createContext, useContext, useEffect, useMemo, useState } from 'react';
import {
  getPeopleInvitedListState,
  getRequestAccessListState,
  getShareesDocumentState,
} from '@/state/document/documentSelectors';
import { clearDocumentDetail } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { isShareScreenOpen } from '@/state/navigation/shareScreens';
import {
  getIsNotifyInvitedListState,
  getIsNotifyMemberListState,
  getIsNotifyRequestListState,
} from '@/state/notification/notificationSelectors';
import {
  setIsNotifyInvitedList,
  setIsNotifyMemberList,
  setIsNotifyRequestList,
} from '@/state/notification/notificationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { useShareView } from './shareView';
import { asMember, asPerson, firstTabOf, peopleOf, type SharePerson } from './sharingRules';
import { ShareOrgFilterTypes } from './sharingVocabulary';
import { useSharedDocument } from './useSharedDocument';

export interface ShareParams {
  documentId: string;
  defaultTab?: ShareOrgFilterTypes;
}

/**
 * The keys must equal the tab values, because `useDots` looks up both the flag and its setter by
 * tab.
 */
const dots = {
  member: setIsNotifyMemberList,
  invited: setIsNotifyInvitedList,
  request: setIsNotifyRequestList,
};

/** Returns which tabs show a dot for new entries. The current tab's dot is cleared at once. */
function useDots(tab: ShareOrgFilterTypes) {
  const dispatch = useAppDispatch();
  const hasDot = {
    member: useAppSelector(getIsNotifyMemberListState),
    invited: useAppSelector(getIsNotifyInvitedListState),
    request: useAppSelector(getIsNotifyRequestListState),
  };
  const isSeen = hasDot[tab];
  // Runs again if an entry arrives while its tab is open, since the flag turns true once more.
  // Clearing it makes the next run do nothing.
  useEffect(() => {
    if (isSeen) dispatch(dots[tab](false));
  }, [isSeen, tab, dispatch]);
  useEffect(
    () => () => {
      // Leaving the screen clears the dots of all three tabs, including those the user never
      // opened.
      for (const setDot of Object.values(dots)) dispatch(setDot(false));
    },
    [dispatch],
  );
  return hasDot;
}

/** Clears the document's details once no screen needs them. */
function useClosing() {
  const dispatch = useAppDispatch();
  useEffect(
    () => () => {
      // Evaluated during unmount and not earlier, because only then does the navigation state tell
      // whether a viewer or another share screen remains.
      const isNeeded = NavigationService.checkMatchScreen(RouteName.VIEWER) || isShareScreenOpen();
      if (!isNeeded) dispatch(clearDocumentDetail());
    },
    [dispatch],
  );
}

/** State that all components of a share screen use. */
export function useShareScreen({ documentId, defaultTab }: ShareParams, isOrg: boolean) {
  useClosing();
  const document = useSharedDocument(documentId);
  const view = { ...useShareView(document), isOrg };
  const [chosenTab, setTab] = useState(defaultTab);
  // Until a tab is chosen, the first tab is derived on each render, so it can still change while
  // the document loads. A `defaultTab` or a call of `setTab` fixes it.
  const tab = chosenTab ?? firstTabOf(view);
  const hasDot = useDots(tab);
  const members = useAppSelector(getShareesDocumentState);
  const invited = useAppSelector(getPeopleInvitedListState);
  const requests = useAppSelector(getRequestAccessListState);
  const following = useAppSelector((state) => state.document.followingPages);
  // An empty document means that the store's lists may not belong to this screen, so they are
  // withheld.
  const isLoaded = !!document._id;
  // Memoized so that the mapped arrays keep their identity until a source list changes.
  const lists = useMemo(
    () =>
      isLoaded
        ? { members: members.map(asMember), invited: invited.map(asPerson), requests: requests.map(asPerson) }
        : { members: [], invited: [], requests: [] },
    [isLoaded, members, invited, requests],
  );
  // May contain outdated requests. It is filtered on render instead of being corrected in an
  // effect, so no render shows an answered request as selected.
  const [chosen, setSelected] = useState<SharePerson[]>([]);
  /** The selected requests, without those that another user has answered since. */
  const selected = chosen.filter(({ id }) => lists.requests.some((request) => request.id === id));

  return {
    documentId,
    document,
    view,
    tab,
    setTab,
    hasDot,
    people: peopleOf(view, tab, lists),
    /** Number of people on the tab that aren't loaded yet. */
    followingCount: isLoaded && tab !== ShareOrgFilterTypes.Invited ? following[tab].count : 0,
    counts: {
      member: lists.members.length + following.member.count,
      invited: lists.invited.length,
      request: lists.requests.length + following.request.count,
    },
    selected,
    setSelected,
  };
}

export type ShareScreen = ReturnType<typeof useShareScreen>;

export const ShareContext = createContext<ShareScreen | undefined>(undefined);

export function useShareContext() {
  const screen = useContext(ShareContext);
  // The context's default is undefined, so a component outside a provider fails here with a clear
  // message instead of at some later property access.
  if (!screen) throw new Error('This belongs into a share screen');
  return screen;
}
