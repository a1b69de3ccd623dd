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

/** Returns which tabs show a dot for new entries. The current tab's dot is cleared at once. */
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

/** Clears the people when the document changes, and the document's details once no screen needs them. */
function useOwnRecords(documentId: string) {
  const dispatch = useAppDispatch();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the lists are cleared for each document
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

/** State that all components of a share screen use. */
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
  /** The selected requests, without those that another user has answered since. */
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
