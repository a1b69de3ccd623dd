import { createContext, useContext, useEffect, useMemo, useState } from 'react';
import {
  getPeopleInvitedListState,
  getRequestAccessListState,
  getShareesDocumentState,
} from '@/state/document/documentSelectors';
import {
  clearDocumentDetail,
  setPeopleInvitedList,
  setRequestAccessList,
  setShareesDocument,
} from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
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
import { isShareScreenOpen } from './shareScreens';
import { useShareView } from './shareView';
import { asMember, asPerson, firstTabOf, peopleOf, type SharePerson } from './sharingRules';
import type { ShareOrgFilterTypes } from './sharingVocabulary';

export interface ShareParams {
  documentId: string;
  defaultTab?: ShareOrgFilterTypes;
}

const dots = {
  member: setIsNotifyMemberList,
  invited: setIsNotifyInvitedList,
  request: setIsNotifyRequestList,
};

/** The lists with something new in them. The dot of the list on screen goes out at once. */
function useDots(tab: ShareOrgFilterTypes) {
  const dispatch = useAppDispatch();
  const hasDot = {
    member: useAppSelector(getIsNotifyMemberListState),
    invited: useAppSelector(getIsNotifyInvitedListState),
    request: useAppSelector(getIsNotifyRequestListState),
  };
  const isSeen = hasDot[tab];
  useEffect(() => {
    if (isSeen) dispatch(dots[tab](false));
  }, [isSeen, tab, dispatch]);
  useEffect(
    () => () => {
      for (const setDot of Object.values(dots)) dispatch(setDot(false));
    },
    [dispatch],
  );
  return hasDot;
}

/** Nobody's people stand in for those of the next document, and no record stays that no screen is about. */
function useOwnRecords(documentId: string) {
  const dispatch = useAppDispatch();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another document has other people
  useEffect(() => {
    dispatch(setPeopleInvitedList([]));
    dispatch(setRequestAccessList([]));
    dispatch(setShareesDocument([]));
  }, [documentId, dispatch]);
  useEffect(
    () => () => {
      if (!NavigationService.checkMatchScreen(RouteName.VIEWER) && !isShareScreenOpen())
        dispatch(clearDocumentDetail());
    },
    [dispatch],
  );
}

/** What one share screen shows, for all its parts. */
export function useShareScreen({ documentId, defaultTab }: ShareParams, isOrg: boolean) {
  useOwnRecords(documentId);
  const view = { ...useShareView(documentId), isOrg };
  const [chosenTab, setTab] = useState(defaultTab);
  const tab = chosenTab ?? firstTabOf(view);
  const hasDot = useDots(tab);
  const members = useAppSelector(getShareesDocumentState);
  const invited = useAppSelector(getPeopleInvitedListState);
  const requests = useAppSelector(getRequestAccessListState);
  const lists = useMemo(
    () => ({ members: members.map(asMember), invited: invited.map(asPerson), requests: requests.map(asPerson) }),
    [members, invited, requests],
  );
  const [chosen, setSelected] = useState<SharePerson[]>([]);
  /** The requests that are answered together, without those that somebody else has answered since. */
  const selected = chosen.filter(({ id }) => lists.requests.some((request) => request.id === id));

  return {
    documentId,
    view,
    tab,
    setTab,
    hasDot,
    people: peopleOf(view, tab, lists),
    counts: { member: members.length, invited: invited.length, request: requests.length },
    selected,
    setSelected,
  };
}

export type ShareScreen = ReturnType<typeof useShareScreen>;

export const ShareContext = createContext<ShareScreen | undefined>(undefined);

export function useShareContext() {
  const screen = useContext(ShareContext);
  if (!screen) throw new Error('This belongs into a share screen');
  return screen;
}
