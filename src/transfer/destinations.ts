/*
 * Builds the sections of a destination list for copying or moving documents, and derives facts
 * about a chosen item from them. `sectionsOf` picks a builder by the mode of the level, and the
 * builders read what they need from a context object and keep no state. An item with `opens`
 * carries the next level, which goes back into `sectionsOf`; an item without it is a final choice,
 * and `destinationOf` turns it into input for the server. During a move, the location of the
 * document also marks the items where it already is and narrows the list of Zuravas.
 */
import type { ImageSourcePropType } from 'react-native';
import type { CurrentUser } from '@/state/authentication/authenticationSelectors';
import { DocumentTypes } from '@/state/document/documentEnums';
import type { DocumentData, FolderData, OrganizationData, OrgSelect, TeamData } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';

/** The levels of the destination list. */
export const ModeMoveAndMakeACopyDoc = {
  ROOT: 'ROOT',
  PERSONAL: 'PERSONAL',
  ZURAVAS: 'ZURAVAS',
  TEAMS: 'TEAMS',
} as const;
/**
 * Renamed because `ZURAVAS`, `TEAMS` and others are also names of section titles, which are
 * destructured below.
 */
const {
  ROOT: ROOT_LEVEL,
  PERSONAL: PERSONAL_LEVEL,
  ZURAVAS: ZURAVA_LEVEL,
  TEAMS: TEAM_LEVEL,
} = ModeMoveAndMakeACopyDoc;

/** Sections by title. */
export const TargetMoveAndMakeACopyDoc = {
  PERSONAL_WORKSPACE: 'PERSONAL WORKSPACE',
  INSIDE_PERSONAL: 'INSIDE PERSONAL',
  ZURAVAS: 'ZURAVAS',
  PERSONAL_ZURAVA: 'PERSONAL',
  ZURAVA: 'ZURAVA',
  TEAMS: 'TEAMS',
  TEAM: 'TEAM',
} as const;
/**
 * The union of the title strings. It shares its name with the constant, so one import serves as
 * value and type.
 */
export type TargetMoveAndMakeACopyDoc = (typeof TargetMoveAndMakeACopyDoc)[keyof typeof TargetMoveAndMakeACopyDoc];

/** These values also appear in texts on the screen. */
export const TypeItem = {
  TEAM: 'team',
  ZURAVA: 'zurava',
  FOLDER: 'folder',
  MY_DOCUMENT: 'my document',
} as const;
export type TypeItem = (typeof TypeItem)[keyof typeof TypeItem];

/**
 * The mode decides the type of `record`. A team's level also carries its Zurava, because `record`
 * is the team there and could not tell which Zurava surrounds it.
 */
export type Level =
  /** `record` is only set after going back on a team's tab. Its name is the title. */
  | { mode: typeof ROOT_LEVEL; record?: OrganizationData }
  | { mode: typeof PERSONAL_LEVEL; record: CurrentUser }
  | { mode: typeof ZURAVA_LEVEL; record: OrganizationData }
  | { mode: typeof TEAM_LEVEL; record: TeamData; zurava: OrganizationData };

/**
 * The ID alone does not identify an item: in a Zurava, the personal workspace and the Zurava
 * itself have the same `_id`. Use `section` to tell them apart.
 */
export interface DestinationItem {
  _id: string;
  label: string;
  section: TargetMoveAndMakeACopyDoc;
  typeItem: TypeItem;
  icon?: 'basic-my-documents' | 'basic-folder' | 'basic-recycle-circle' | 'basic-team-documents';
  /** Replaces the icon. */
  avatar?: { remoteId?: string | null; defaultSource: ImageSourcePropType };
  /** The level that a tap opens. If undefined, a tap selects the item. */
  opens?: Level;
  /** True if the document to move is already there. */
  insideWorkSpace?: boolean;
}

export interface DestinationSection {
  title: TargetMoveAndMakeACopyDoc;
  /** Empty while the section is collapsed. */
  data: DestinationItem[];
  /**
   * True if the section has items, even while `data` is empty because it is collapsed.
   */
  canExtend?: boolean;
  /**
   * Set where a level consists of a single section.
   */
  disableTitle?: boolean;
}

const { PERSONAL_WORKSPACE, INSIDE_PERSONAL, ZURAVAS, PERSONAL_ZURAVA, ZURAVA, TEAMS, TEAM } =
  TargetMoveAndMakeACopyDoc;

export interface DestinationContext {
  user: CurrentUser;
  organizations: OrgSelect[];
  /** The selected Zurava. */
  home?: OrganizationData;
  /**
   * Returns the folders known so far for a section of the current level.
   */
  foldersOf: (section: TargetMoveAndMakeACopyDoc) => FolderData[];
  /**
   * The titles of the collapsed sections.
   */
  closed: TargetMoveAndMakeACopyDoc[];
  /** The first document to move. Undefined for a copy, which can also go where the original is. */
  moved?: DocumentData;
}

/** Returns the ID of the folder, team or workspace that contains the document. */
const locationIdOf = ({ folderData, isPersonal, belongsTo, ownerId, clientId }: DocumentData) =>
  folderData?._id || (isPersonal && (belongsTo?.workspaceId || ownerId)) || clientId;

/**
 * Either `folderId` is set, or `destinationId` together with its type.
 */
interface MoveTarget {
  folderId?: string;
  destinationId?: string;
  destinationType?: DocumentTypes;
}

/**
 * A folder's ID is enough, but another ID must come with the same document type, since personal
 * documents in a Zurava can share the Zurava's ID. For a document with `clientId` 'o' and the type
 * of an organization, the destination 'o' of that type gives true, and 'p' gives false.
 */
export const isLocatedIn = (document: DocumentData, { folderId, destinationId, destinationType }: MoveTarget) =>
  locationIdOf(document) === (folderId ?? destinationId) && (!!folderId || document.documentType === destinationType);

/**
 * False for a copy, where `moved` is undefined. The check of `id` keeps a missing ID from matching
 * a document without a location.
 */
const isCurrentLocation = ({ moved }: DestinationContext, id: string | undefined) =>
  !!moved && !!id && locationIdOf(moved) === id;

/**
 * A document in a folder has the folder's ID as its location, so the folder is marked here and the
 * workspace around it is not.
 */
const foldersIn = (context: DestinationContext, section: TargetMoveAndMakeACopyDoc) =>
  context.foldersOf(section).map(
    ({ _id, name = '' }): DestinationItem => ({
      _id,
      label: name,
      section,
      typeItem: TypeItem.FOLDER,
      icon: 'basic-folder',
      insideWorkSpace: isCurrentLocation(context, _id),
    }),
  );

/** The personal workspace and its folders. */
const personalItems = (
  context: DestinationContext,
  section: TargetMoveAndMakeACopyDoc,
  _id = '',
): DestinationItem[] => [
  {
    _id,
    label: 'My Documents',
    section,
    typeItem: TypeItem.MY_DOCUMENT,
    icon: 'basic-my-documents',
    insideWorkSpace: isCurrentLocation(context, _id) && !!context.moved?.isPersonal,
  },
  ...foldersIn(context, section),
];

/**
 * `canExtend` is taken from the full data, not from the visible part, so a collapsed section can
 * still be opened. Three items in a closed section give an empty `data` and `canExtend` true; no
 * items give false in either state.
 */
const collapsible = (
  { closed }: DestinationContext,
  title: TargetMoveAndMakeACopyDoc,
  data: DestinationItem[],
): DestinationSection => ({ title, data: closed.includes(title) ? [] : data, canExtend: data.length > 0 });

/**
 * Builds an item that leads to another level instead of being selected, which is why `opens` is
 * required here.
 */
const workspaceItem = (
  section: TargetMoveAndMakeACopyDoc,
  { _id = '', name: label = '', avatarRemoteId }: { _id?: string; name?: string; avatarRemoteId?: string | null },
  defaultSource: ImageSourcePropType,
  opens: Level,
): DestinationItem => ({
  _id,
  label,
  section,
  typeItem: section === TEAMS ? TypeItem.TEAM : TypeItem.ZURAVA,
  avatar: { remoteId: avatarRemoteId, defaultSource },
  opens,
});

/**
 * During a move, the Zuravas are limited to the selected one and the one that directly contains
 * the document. With 'harbor' selected and a document in 'fernhill', both are offered and a third
 * is dropped. A copy, or a move without a selected Zurava, offers them all.
 */
function workspaces(context: DestinationContext): DestinationSection[] {
  const { user, organizations, home, moved } = context;
  // Entries without an organization become an empty array, which `flatMap` drops.
  const zuravas = organizations.flatMap(({ organization }) => organization ?? []);
  const offered =
    moved && home ? zuravas.filter(({ _id }) => _id === home._id || isCurrentLocation(context, _id)) : zuravas;
  // `name` must come after the spread, or the user's own name would replace the label.
  const personal = workspaceItem(PERSONAL_WORKSPACE, { ...user, name: 'Personal' }, ImageAssets.DEFAULT_USER, {
    mode: PERSONAL_LEVEL,
    record: user,
  });
  const zuravaItems = offered.map((record) =>
    workspaceItem(ZURAVAS, record, ImageAssets.DEFAULT_ORGANIZATION, { mode: ZURAVA_LEVEL, record }),
  );
  return [{ title: PERSONAL_WORKSPACE, data: [personal] }, collapsible(context, ZURAVAS, zuravaItems)];
}

/**
 * The first two sections are built with the same ID, that of the Zurava. Their `section` later
 * decides whether the destination is personal.
 */
function sectionsInZurava(context: DestinationContext, zurava: OrganizationData): DestinationSection[] {
  // The test of `isPersonal` is needed because a personal document in this Zurava may have the
  // same location ID. Without it, both this item and "My Documents" would be marked.
  const own: DestinationItem = {
    _id: zurava._id,
    label: zurava.name ?? '',
    section: ZURAVA,
    typeItem: TypeItem.ZURAVA,
    icon: 'basic-recycle-circle',
    insideWorkSpace: isCurrentLocation(context, zurava._id) && !context.moved?.isPersonal,
  };
  // A team that already contains the document is marked but keeps `opens`, so its folders can
  // still be reached.
  const teams = (zurava.teams ?? []).map((record) => ({
    ...workspaceItem(TEAMS, record, ImageAssets.DEFAULT_TEAM, { mode: TEAM_LEVEL, record, zurava }),
    insideWorkSpace: isCurrentLocation(context, record._id),
  }));
  return [
    collapsible(context, PERSONAL_ZURAVA, personalItems(context, PERSONAL_ZURAVA, zurava._id)),
    collapsible(context, ZURAVA, [own, ...foldersIn(context, ZURAVA)]),
    collapsible(context, TEAMS, teams),
  ];
}

/**
 * The team itself comes first, as a destination without `opens`, followed by its folders.
 */
function sectionsInTeam(context: DestinationContext, { _id, name = '' }: TeamData): DestinationSection[] {
  const own: DestinationItem = {
    _id,
    label: name,
    section: TEAM,
    typeItem: TypeItem.TEAM,
    icon: 'basic-team-documents',
    insideWorkSpace: isCurrentLocation(context, _id),
  };
  return [{ title: TEAM, disableTitle: true, data: [own, ...foldersIn(context, TEAM)] }];
}

/** Returns the sections of a level. */
export function sectionsOf(level: Level, context: DestinationContext): DestinationSection[] {
  // The cases cover each mode of `Level`. A new mode needs its own case here.
  switch (level.mode) {
    case ROOT_LEVEL:
      return workspaces(context);
    case PERSONAL_LEVEL:
      return [
        {
          title: INSIDE_PERSONAL,
          disableTitle: true,
          data: personalItems(context, INSIDE_PERSONAL, context.user._id),
        },
      ];
    case ZURAVA_LEVEL:
      return sectionsInZurava(context, level.record);
    case TEAM_LEVEL:
      return sectionsInTeam(context, level.record);
  }
}

/**
 * A folder is sent to the server by its folder ID, so it must not go through `destinationOf`.
 */
export const isFolder = ({ typeItem }: DestinationItem) => typeItem === TypeItem.FOLDER;

/**
 * Judged by section, because the ID may equal that of a Zurava. Folders in these sections count as
 * personal, too.
 */
export const isPersonalDestination = ({ section }: DestinationItem) =>
  section === INSIDE_PERSONAL || section === PERSONAL_ZURAVA;

/**
 * Returns true if the destination is in another Zurava, team or personal workspace than the document. Only such a move
 * changes who has access.
 */
export const leavesWorkspace = ({ isPersonal, belongsTo }: DocumentData, item: DestinationItem, level: Level) =>
  isPersonalDestination(item) ? !isPersonal : !!isPersonal || belongsTo?.location?._id !== level.record?._id;

/** Returns the server's input for a destination other than a folder. Personal ones differ only in their ID. */
export function destinationOf({ _id, section }: DestinationItem) {
  // Expects an item that can be selected. The fallback is personal, so an entry of the `TEAMS` or
  // `ZURAVAS` list, which opens a level, would come out as personal as well.
  const destinationType =
    section === TEAM
      ? DocumentTypes.OrganizationTeam
      : section === ZURAVA
        ? DocumentTypes.Organization
        : DocumentTypes.Personal;
  return { destinationId: _id, destinationType };
}
