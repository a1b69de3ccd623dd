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
const {
  ROOT: ROOT_LEVEL,
  PERSONAL: PERSONAL_LEVEL,
  ZURAVAS: ZURAVA_LEVEL,
  TEAMS: TEAM_LEVEL,
} = ModeMoveAndMakeACopyDoc;

/** The sections, by the titles that they show. */
export const TargetMoveAndMakeACopyDoc = {
  PERSONAL_WORKSPACE: 'PERSONAL WORKSPACE',
  INSIDE_PERSONAL: 'INSIDE PERSONAL',
  ZURAVAS: 'ZURAVAS',
  PERSONAL_ZURAVA: 'PERSONAL',
  ZURAVA: 'ZURAVA',
  TEAMS: 'TEAMS',
  TEAM: 'TEAM',
} as const;
export type TargetMoveAndMakeACopyDoc = (typeof TargetMoveAndMakeACopyDoc)[keyof typeof TargetMoveAndMakeACopyDoc];

/** Also words of the texts. */
export const TypeItem = {
  TEAM: 'team',
  ZURAVA: 'zurava',
  FOLDER: 'folder',
  MY_DOCUMENT: 'my document',
} as const;
export type TypeItem = (typeof TypeItem)[keyof typeof TypeItem];

export type Level =
  /** Coming back from a team's list, the workspace of that list still gives the title. */
  | { mode: typeof ROOT_LEVEL; record?: OrganizationData }
  | { mode: typeof PERSONAL_LEVEL; record: CurrentUser }
  | { mode: typeof ZURAVA_LEVEL; record: OrganizationData }
  | { mode: typeof TEAM_LEVEL; record: TeamData; zurava: OrganizationData };

export interface DestinationItem {
  _id: string;
  label: string;
  section: TargetMoveAndMakeACopyDoc;
  typeItem: TypeItem;
  icon?: 'basic-my-documents' | 'basic-folder' | 'basic-recycle-circle' | 'basic-team-documents';
  /** Drawn in place of an icon. */
  avatar?: { remoteId?: string | null; defaultSource: ImageSourcePropType };
  /** It leads to this level; all others can be chosen. */
  opens?: Level;
  /** The document to be moved lies there already. */
  insideWorkSpace?: boolean;
}

export interface DestinationSection {
  title: TargetMoveAndMakeACopyDoc;
  /** None while it is collapsed. */
  data: DestinationItem[];
  canExtend?: boolean;
  disableTitle?: boolean;
}

const { PERSONAL_WORKSPACE, INSIDE_PERSONAL, ZURAVAS, PERSONAL_ZURAVA, ZURAVA, TEAMS, TEAM } =
  TargetMoveAndMakeACopyDoc;

export interface DestinationContext {
  user: CurrentUser;
  organizations: OrgSelect[];
  /** The Zurava selected in the app. */
  home?: OrganizationData;
  foldersOf: (section: TargetMoveAndMakeACopyDoc) => FolderData[];
  closed: TargetMoveAndMakeACopyDoc[];
  /** The first of the documents to be moved; none for a copy, which may go anywhere. */
  moved?: DocumentData;
}

/** The folder, workspace or team in which a document lies. */
const documentPlaceId = ({ folderData, isPersonal, belongsTo, ownerId, clientId }: DocumentData) =>
  folderData?._id || (isPersonal && (belongsTo?.workspaceId || ownerId)) || clientId;

/** Where the service was asked to move a document. */
interface MoveTarget {
  folderId?: string;
  destinationId?: string;
  destinationType?: DocumentTypes;
}

export const isLocatedIn = (document: DocumentData, { folderId, destinationId, destinationType }: MoveTarget) =>
  documentPlaceId(document) === (folderId ?? destinationId) &&
  (!!folderId || document.documentType === destinationType);

const isCurrentLocation = ({ moved }: DestinationContext, id: string | undefined) =>
  !!moved && !!id && documentPlaceId(moved) === id;

const foldersIn = (context: DestinationContext, section: TargetMoveAndMakeACopyDoc) =>
  context.foldersOf(section).map(
    ({ _id, name }): DestinationItem => ({
      _id,
      label: name,
      section,
      typeItem: TypeItem.FOLDER,
      icon: 'basic-folder',
      insideWorkSpace: isCurrentLocation(context, _id),
    }),
  );

/** The user's own space, and the folders in it. */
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

const collapsible = (
  { closed }: DestinationContext,
  title: TargetMoveAndMakeACopyDoc,
  data: DestinationItem[],
): DestinationSection => ({ title, data: closed.includes(title) ? [] : data, canExtend: data.length > 0 });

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

function workspaces(context: DestinationContext): DestinationSection[] {
  const { user, organizations, home, moved } = context;
  const zuravas = organizations.flatMap(({ organization }) => organization ?? []);
  const offered =
    moved && home ? zuravas.filter(({ _id }) => _id === home._id || isCurrentLocation(context, _id)) : zuravas;
  const personal = workspaceItem(PERSONAL_WORKSPACE, { ...user, name: 'Personal' }, ImageAssets.DEFAULT_USER, {
    mode: PERSONAL_LEVEL,
    record: user,
  });
  const zuravaItems = offered.map((record) =>
    workspaceItem(ZURAVAS, record, ImageAssets.DEFAULT_ORGANIZATION, { mode: ZURAVA_LEVEL, record }),
  );
  return [{ title: PERSONAL_WORKSPACE, data: [personal] }, collapsible(context, ZURAVAS, zuravaItems)];
}

function sectionsInZurava(context: DestinationContext, zurava: OrganizationData): DestinationSection[] {
  const own: DestinationItem = {
    _id: zurava._id,
    label: zurava.name,
    section: ZURAVA,
    typeItem: TypeItem.ZURAVA,
    icon: 'basic-recycle-circle',
    insideWorkSpace: isCurrentLocation(context, zurava._id) && !context.moved?.isPersonal,
  };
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

function sectionsInTeam(context: DestinationContext, { _id, name }: TeamData): DestinationSection[] {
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

/** The list of one level. */
export function sectionsOf(level: Level, context: DestinationContext): DestinationSection[] {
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

export const isFolder = ({ typeItem }: DestinationItem) => typeItem === TypeItem.FOLDER;

/** A place other than a folder, as the service names it. Personal ones are told apart by whose id it is. */
export function destinationOf({ _id, section }: DestinationItem) {
  const destinationType =
    section === TEAM
      ? DocumentTypes.OrganizationTeam
      : section === ZURAVA
        ? DocumentTypes.Organization
        : DocumentTypes.Personal;
  return { destinationId: _id, destinationType };
}
