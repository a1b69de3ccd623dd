/*
 * Holds the state of the destination list: the open level, the selected item, the collapsed
 * sections and the folders loaded so far. Opening a level or expanding a section requests its
 * folders, and the answers go into a cache keyed by section and record. On each render,
 * `sectionsOf` builds the visible sections from this state and the store. The state is changed
 * through the returned functions, so that selection, collapsed sections and loading stay in step
 * with the level.
 */
import { useState } from 'react';
import {
  type CurrentUser,
  getCurrentUser,
  getOrgSelect,
  getTeamSelected,
} from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { FolderType } from '@/state/folder/folderEnums';
import { type FolderListRequest, getOrganizationFolders, getPersonalFolders } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { getOrganizations } from '@/state/organization/organizationSelectors';
import type { DocumentData, FolderData, OrganizationData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import {
  type DestinationItem,
  type Level,
  ModeMoveAndMakeACopyDoc,
  sectionsOf,
  TargetMoveAndMakeACopyDoc,
} from './destinations';

const { ROOT, PERSONAL, ZURAVAS, TEAMS } = ModeMoveAndMakeACopyDoc;
const { INSIDE_PERSONAL, PERSONAL_ZURAVA, ZURAVA, TEAM } = TargetMoveAndMakeACopyDoc;

/**
 * Initially collapsed in a Zurava. This array is shared as state, so it must not be changed in
 * place; the hook creates new arrays instead.
 */
const collapsibleInZurava = [PERSONAL_ZURAVA, ZURAVA, TargetMoveAndMakeACopyDoc.TEAMS];

/** Returns the request for the folders of a section, or undefined if it has none. */
function foldersRequest(section: TargetMoveAndMakeACopyDoc, level: Level): Partial<FolderListRequest> | undefined {
  // The ID of a Zurava or a team, depending on the level. `section` and `level` must therefore
  // belong together.
  const id = level.record?._id;
  switch (section) {
    case INSIDE_PERSONAL:
      return { folderType: FolderType.MyFolder };
    case PERSONAL_ZURAVA:
      return { folderType: FolderType.MyFolder, orgId: id };
    case ZURAVA:
      return { folderType: FolderType.ZuravaFolder, orgId: id };
    case TEAM:
      return { folderType: FolderType.TeamFolder, teamId: id };
    // Lists of workspaces, such as `TEAMS`, contain no folders, so expanding them sends nothing.
    default:
      return undefined;
  }
}

/** Caches folders by destination, so that a late response never appears under another one. */
function useFolders() {
  const dispatch = useAppDispatch();
  const [folders, setFolders] = useState<Record<string, FolderData[]>>({});
  // The section is part of the key because a Zurava's own folders and the personal ones in it
  // share an ID. Harbor's own folders are kept under "ZURAVA harbor".
  const keyOf = (section: TargetMoveAndMakeACopyDoc, level: Level) => `${section} ${level.record?._id}`;

  const load = (section: TargetMoveAndMakeACopyDoc, level: Level) => {
    const location = foldersRequest(section, level);
    if (!location) return;
    const request: FolderListRequest = {
      folderType: FolderType.MyFolder,
      ...location,
      sortOptions: { createdAt: 'DESC' },
      disableUpdateState: true,
      // The key comes from the level of the request, not from the one open when the answer
      // arrives. The update builds on the latest state, so that two answers do not overwrite each
      // other.
      callbackSuccess: (list) => setFolders((earlier) => ({ ...earlier, [keyOf(section, level)]: list })),
    };
    dispatch(section === INSIDE_PERSONAL ? getPersonalFolders(request) : getOrganizationFolders(request));
  };
  return {
    load,
    // Empty until the answer arrives, so the workspace itself can already be selected.
    foldersOf: (section: TargetMoveAndMakeACopyDoc, level: Level) => folders[keyOf(section, level)] ?? [],
  };
}

/**
 * The record is the user in the personal workspace and a team at a team's level, so neither can be
 * returned as the Zurava. The first level falls back to the selected Zurava if it has no record.
 */
const currentZuravaOf = (level: Level, home: OrganizationData | undefined) => {
  if (level.mode === PERSONAL) return undefined;
  if (level.mode === TEAMS) return level.zurava;
  return level.record ?? home;
};

/** Controls the choice of a destination: opens levels, and goes back. */
export function useControlMoveAndMakeACopy({ documents, isMove }: { documents: DocumentData[]; isMove: boolean }) {
  const user: CurrentUser = useAppSelector(getCurrentUser);
  const organizations = useAppSelector(getOrganizations);
  const home = useAppSelector(getOrgSelect)?.organization;
  const hasTeam = !!useAppSelector(getTeamSelected);
  const isTeamTab = useAppSelector(getTab) === DocumentFilterTypes.Team && hasTeam;
  const [level, setLevel] = useState<Level>({ mode: ROOT });
  const [itemSelected, setItemSelected] = useState<DestinationItem>();
  const [closed, setClosed] = useState<TargetMoveAndMakeACopyDoc[]>([]);
  const { load, foldersOf } = useFolders();
  const goBack = useGoBack();

  // The selection is cleared because the selected item is not part of the next level.
  const openLevel = (next: Level) => {
    setItemSelected(undefined);
    setLevel(next);
    // A Zurava's folders are loaded when a section is expanded. The personal and team levels
    // cannot be collapsed, so theirs are loaded at once below.
    setClosed(next.mode === ZURAVAS ? collapsibleInZurava : []);
    // Passes `next`, because `level` still has its earlier value until the next render.
    if (next.mode === PERSONAL) load(INSIDE_PERSONAL, next);
    if (next.mode === TEAMS) load(TEAM, next);
  };

  // Leaves the screen from a first level without a record, or from the selected Zurava during a
  // move. Otherwise it returns to the first level. When copying on a team's tab, going back from
  // Fernhill first gives the list titled with the selected Zurava, then the list without a record,
  // and then leaves.
  const handlePressBack = () => {
    const isHome = !!level.record && level.record._id === home?._id;
    if (!level.record || (isHome && isMove)) goBack();
    // On a team's tab, the first level then has the team's Zurava as its title.
    else openLevel({ mode: ROOT, record: !isHome && isTeamTab ? home : undefined });
  };

  const setCloseListData = (section: TargetMoveAndMakeACopyDoc) => {
    // Read before the update, so it tells whether this call expands the section.
    const isClosed = closed.includes(section);
    setClosed(isClosed ? closed.filter((other) => other !== section) : [...closed, section]);
    // Expanding requests the folders again, even if they are cached. The cached ones stay visible
    // until the new list replaces them.
    if (isClosed) load(section, level);
  };

  /** Removes a destination that the server no longer finds. */
  const onDestinationMissing = () => {
    // Loads the section again, so that a deleted folder disappears from the cached list.
    if (itemSelected) load(itemSelected.section, level);
    setItemSelected(undefined);
  };

  const dataRender = sectionsOf(level, {
    user,
    organizations,
    home,
    closed,
    // Binds the lookup to the open level, which keeps the cached folders of other levels out of
    // view.
    foldersOf: (section) => foldersOf(section, level),
    moved: isMove ? documents[0] : undefined,
  });

  return {
    level,
    dataRender,
    itemSelected,
    selectDestination: (item: DestinationItem) => setItemSelected(item),
    openDestinationLevel: openLevel,
    setCloseListData,
    handlePressBack,
    onDestinationMissing,
    zurava: currentZuravaOf(level, home),
  };
}
