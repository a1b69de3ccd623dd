/*
 * Checks which destinations each level offers and what choosing one means for the documents. The
 * fixtures describe a user, a Zurava with one team and a Zurava without teams, and each test
 * flattens the sections of some levels into a list of items. From these the tests read the ids
 * sent to the server, the disabled locations, the choices that leave a workspace, and what a move
 * offers compared with a copy.
 */
import { DocumentTypes } from '@/state/document/documentEnums';
import type { DocumentData } from '@/state/records';
import {
  type DestinationContext,
  destinationOf,
  isFolder,
  type Level,
  leavesWorkspace,
  type ModeMoveAndMakeACopyDoc,
  sectionsOf,
  TargetMoveAndMakeACopyDoc,
} from './destinations';

const user = { _id: 'me', name: 'Maya', isPersonal: true } as const;
const team = { _id: 'team', name: 'Design' };
const harbor = { _id: 'harbor', name: 'Harbor', teams: [team] };
const fernhill = { _id: 'fernhill', name: 'Fernhill', teams: [] };

/**
 * One level for each mode. The Record type makes a newly added mode a compile error until it has
 * an entry here.
 */
const levels: Record<keyof typeof ModeMoveAndMakeACopyDoc, Level> = {
  ROOT: { mode: 'ROOT' },
  PERSONAL: { mode: 'PERSONAL', record: user },
  ZURAVAS: { mode: 'ZURAVAS', record: harbor },
  TEAMS: { mode: 'TEAMS', record: team, zurava: harbor },
};

/**
 * Later properties win, so a test states only the part of the context that differs from these
 * defaults.
 */
const itemsOf = (level: Level, given: Partial<DestinationContext> = {}) =>
  sectionsOf(level, {
    user,
    organizations: [{ organization: harbor }, { organization: fernhill }],
    // The id names the section that asked for the folder, so an expected value such as folder in
    // TEAM also shows where it was requested.
    foldersOf: (section) => [{ _id: `folder in ${section}`, name: 'Reports' }],
    closed: [],
    ...given,
  }).flatMap(({ data }) => data);

const { Personal, Organization, OrganizationTeam } = DocumentTypes;

test('returns the destination that the server expects for each workspace and folder', () => {
  const chosen = [levels.PERSONAL, levels.ZURAVAS, levels.TEAMS]
    .flatMap((level) => itemsOf(level))
    .filter(({ opens }) => !opens)
    .map((item) => (isFolder(item) ? item._id : destinationOf(item)));
  // The user's own workspace in Harbor and Harbor itself share an id, and only the type, Personal
  // or Organization, tells them apart. Folders are compared by their own id, as destinationOf is
  // called for workspaces only.
  expect(chosen).toEqual([
    { destinationId: 'me', destinationType: Personal },
    'folder in INSIDE PERSONAL',
    { destinationId: 'harbor', destinationType: Personal },
    'folder in PERSONAL',
    { destinationId: 'harbor', destinationType: Organization },
    'folder in ZURAVA',
    { destinationId: 'team', destinationType: OrganizationTeam },
    'folder in TEAM',
  ]);
});

const document = (fields: Partial<DocumentData>): DocumentData => ({ _id: 'd', name: 'a.pdf', ...fields });

// A team's document disables two rows: the team in the list of its Zurava, and the team's own
// workspace one level further down. For a document in a folder only that folder is disabled, so it
// can still be moved up to Harbor itself.
test.each<[string, DocumentData, string[]]>([
  ['in My Documents', document({ isPersonal: true, ownerId: 'me' }), ['INSIDE PERSONAL: My Documents']],
  [
    "in the user's own workspace of a Zurava",
    document({ isPersonal: true, ownerId: 'me', belongsTo: { type: Personal, workspaceId: 'harbor' } }),
    ['PERSONAL: My Documents'],
  ],
  ['of a Zurava', document({ clientId: 'harbor' }), ['ZURAVA: Harbor']],
  ['of a team', document({ clientId: 'team' }), ['TEAMS: Design', 'TEAM: Design']],
  [
    'in a folder',
    document({ clientId: 'harbor', folderData: { _id: 'folder in ZURAVA', name: 'Reports' } }),
    ['ZURAVA: Reports'],
  ],
])('disables the current location of a document %s', (_location, moved, expected) => {
  // All four levels are searched, so a row disabled at the wrong level would show up as an extra
  // entry.
  const greyed = Object.values(levels)
    .flatMap((level) => itemsOf(level, { moved }))
    .filter(({ insideWorkSpace }) => insideWorkSpace)
    .map(({ section, label }) => `${section}: ${label}`);
  expect(greyed).toEqual(expected);
});

// The sections listed are those that take the document out. For a personal document PERSONAL is
// missing, so a move to the user's own workspace inside a Zurava doesn't count as leaving.
test.each<[string, DocumentData, string[]]>([
  ['a personal workspace', document({ isPersonal: true }), ['ZURAVA', 'TEAM']],
  [
    'a Zurava',
    document({ belongsTo: { type: Organization, location: { _id: 'harbor' } } }),
    ['INSIDE PERSONAL', 'PERSONAL', 'TEAM'],
  ],
  [
    'a team',
    document({ belongsTo: { type: OrganizationTeam, location: { _id: 'team', ownedOrgId: 'harbor' } } }),
    ['INSIDE PERSONAL', 'PERSONAL', 'ZURAVA'],
  ],
])('tells which destinations take a document out of %s', (_workspace, moved, expected) => {
  // Items that open another level are skipped, because a tap on them leads on instead of choosing
  // a destination.
  const outside = [levels.PERSONAL, levels.ZURAVAS, levels.TEAMS].flatMap((level) =>
    itemsOf(level).filter((item) => !item.opens && leavesWorkspace(moved, item, level)),
  );
  // A section holds both a workspace and a folder, and the Set merges their two entries. It keeps
  // the order of insertion, so the expected names follow the order of the levels.
  expect([...new Set(outside.map(({ section }) => section))]).toEqual(expected);
});

test('offers only the current Zurava for a move, but all of them for a copy', () => {
  // Only the labels of the first level matter here, as that is where the user picks a Zurava.
  const offered = (given: Partial<DestinationContext>) => itemsOf(levels.ROOT, given).map(({ label }) => label);
  const moved = document({ isPersonal: true, ownerId: 'me' });
  expect(offered({ home: harbor })).toEqual(['Personal', 'Harbor', 'Fernhill']);
  // Fernhill disappears only when both a home and a moved document are given. Either one alone
  // leaves the full list, as the lines before and after show.
  expect(offered({ home: harbor, moved })).toEqual(['Personal', 'Harbor']);
  expect(offered({ moved })).toEqual(['Personal', 'Harbor', 'Fernhill']);
  // Closing a section removes its rows but not those of the others, so Personal remains.
  expect(offered({ closed: [TargetMoveAndMakeACopyDoc.ZURAVAS] })).toEqual(['Personal']);
});
