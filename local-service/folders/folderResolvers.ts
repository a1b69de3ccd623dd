/*
 * Serves folder queries, mutations and subscriptions from the maps in call.database. Reads pass an
 * access check or a location filter, then folderView turns the stored record into what the app
 * receives. Writes check the caller's rights where the location is shared or the folder already
 * exists, change the record, and publish a live event to the people at the folder's location. Some
 * also create notifications on request. The location (personal, organization or team) decides who
 * sees a folder, who may manage it and who hears of changes.
 */
import type { FolderData } from '@/state/records';
import { folderRole, isManaging, locationRole, organizationRole, peopleAtLocation, teamRole } from '../database/access';
import { checkedName } from '../database/checkedName';
import { fail } from '../database/errors';
import { newFolder } from '../database/newRecords';
import type { DocumentLocation, Folder } from '../database/records';
import { documentPage, type ListInput } from '../documents/documentLists';
import { locationId, locationView } from '../documents/documentView';
import { deleteDocuments } from '../documents/removal';
import { aboutLocation, notify } from '../notifications/notify';
import type { Resolvers } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';
import { folderSchema } from './folderSchema';

type Sort = Partial<Record<'createdAt' | 'name', 'ASC' | 'DESC'>>;
type FolderList = { sortOptions?: Sort; isStarredTab?: boolean; searchKey?: string };
type NewFolder = { name: string; color: string };
/**
 * Payload shared by both ends of updateFolderSubscription: announceChange publishes it and the
 * subscription's view unpacks it.
 */
type FolderChange = { folder: Folder; event: string };

/**
 * The path follows the current name, so a rename changes it. An owner missing from people gets an
 * empty name instead of an error. The document count scans the whole documents map for each
 * folder, so listing 20 folders over 500 documents looks at 10,000 entries.
 */
function folderView(call: RequestContext, folder: Folder): Sent<FolderData> & { path: string } {
  const { documents, people } = call.database;
  return {
    _id: folder._id,
    ownerId: folder.ownerId,
    ownerName: people.get(folder.ownerId)?.name ?? '',
    name: folder.name,
    path: `/${folder.name}`,
    createdAt: String(folder.createdAt),
    color: folder.color,
    listUserStar: [...folder.stars],
    totalDocument: [...documents.values()].filter(({ folderId }) => folderId === folder._id).length,
    belongsTo: locationView(call, folder.location),
  };
}

function listFolders(
  call: RequestContext,
  { sortOptions = {}, isStarredTab, searchKey = '' }: FolderList,
  belongs: (location: DocumentLocation) => boolean,
) {
  // A blank search becomes the empty string, which every name includes, so it filters nothing out.
  const words = searchKey.trim().toLowerCase();
  // The first sort option with a value wins and the rest are ignored: { name: 'ASC' } gives key
  // name and sign 1. With no option set, createdAt and DESC apply, so sign is -1 and a folder
  // created at 200 comes before one created at 100.
  const [key = 'createdAt', direction = 'DESC'] = Object.entries(sortOptions).find(([, value]) => value) ?? [];
  const sign = direction === 'ASC' ? 1 : -1;
  return [...call.database.folders.values()]
    .filter(({ location, name }) => belongs(location) && name.toLowerCase().includes(words))
    .filter(({ stars }) => !isStarredTab || stars.has(call.person._id))
    .sort((a, b) => sign * (key === 'name' ? a.name.localeCompare(b.name) : a.createdAt - b.createdAt))
    .map((folder) => folderView(call, folder));
}

/**
 * orgId is compared even when it is undefined. Without it, just the personal space outside
 * organizations matches, and personal folders kept within an organization are left out.
 */
const isOwnSpace = ({ person }: RequestContext, location: DocumentLocation, orgId?: string) =>
  location.type === 'PERSONAL' && location.personId === person._id && location.orgId === orgId;

/**
 * Shared gate for work on an existing folder. A caller without a role there is refused, and
 * mustManage also refuses the role MEMBER.
 */
function requireFolder(call: RequestContext, folderId: string, mustManage = false): Folder {
  const folder = call.database.folders.get(folderId) ?? fail('not_found', 'This folder does not exist.');
  const role = folderRole(call.database, call.person, folder);
  if (!role || (mustManage && role === 'MEMBER')) fail('no_permission');
  return folder;
}

/**
 * A personal location skips the role check, so the caller of this function must build it from
 * call.person and check organization membership beforehand, as createPersonalFolderInOrg does.
 */
function createFolder(
  call: RequestContext<'live' | 'push'>,
  { name, color }: NewFolder,
  location: DocumentLocation,
  isNotify = false,
) {
  if (location.type !== 'PERSONAL' && !isManaging(locationRole(call.database, call.person, location)))
    fail('no_permission');
  const folder = newFolder(call.database, { name: checkedName(name), color, ownerId: call.person._id, location });
  const people = peopleAtLocation(call.database, location);
  // Sent both as clientId in the payload and as the publish key, the counterpart of the key that
  // createFolderSubscription reads from its input.
  const key = locationId(location);
  for (const { _id } of people)
    call.service.live.publish('createFolderSubscription', _id, { folder, clientId: key }, key);
  if (isNotify) notifyOfFolder(call, folder, 'createFolder', 'createTeamFolder');
  return folderView(call, folder);
}

function announceChange(call: RequestContext<'live'>, folder: Folder, event: string) {
  for (const { _id } of peopleAtLocation(call.database, folder.location)) {
    call.service.live.publish('updateFolderSubscription', _id, { folder, event } satisfies FolderChange);
  }
}

function notifyOfFolder(
  call: RequestContext<'live' | 'push'>,
  folder: Folder,
  inOrganization: 'createFolder' | 'deleteFolder',
  inTeam: 'createTeamFolder' | 'deleteTeamFolder',
) {
  if (folder.location.type === 'PERSONAL') return;
  const kind = folder.location.type === 'ORGANIZATION' ? inOrganization : inTeam;
  notify(call.service, peopleAtLocation(call.database, folder.location), kind, {
    actor: call.person,
    entity: { id: folder._id, name: folder.name, type: 'folder' },
    target: aboutLocation(call.database, folder.location),
  });
}

export const folderResolvers: Resolvers<'live' | 'push' | 'storage' | 'sockets'> = {
  schema: folderSchema,
  queries: {
    getPersonalFolders: ({ input }: { input: FolderList }, call) =>
      listFolders(call, input, (location) => isOwnSpace(call, location)),

    getOrganizationFolders: ({ input }: { input: FolderList & { orgId: string } }, call) => {
      const { person, database } = call;
      if (!organizationRole(person, database.organizations.get(input.orgId))) fail('no_permission');
      // The Starred tab of a Zurava shows folders from all its locations.
      const isStarrable = (location: DocumentLocation) =>
        isOwnSpace(call, location, input.orgId) ||
        (location.orgId === input.orgId && locationRole(database, person, location) !== null);
      // On the Starred tab the location test is widened, and listFolders then keeps the folders
      // this person starred. Otherwise folders directly in the organization are listed, without
      // team or personal ones.
      return listFolders(call, input, (location) =>
        input.isStarredTab ? isStarrable(location) : location.type === 'ORGANIZATION' && location.orgId === input.orgId,
      );
    },

    getPersonalFoldersInOrg: ({ input }: { input: FolderList & { orgId: string } }, call) =>
      listFolders(call, input, (location) => isOwnSpace(call, location, input.orgId)),

    getOrganizationTeamFolders: ({ input }: { input: FolderList & { teamId: string } }, call) => {
      if (!teamRole(call.person, call.database.teams.get(input.teamId))) fail('no_permission');
      return listFolders(
        call,
        input,
        (location) => location.type === 'ORGANIZATION_TEAM' && location.teamId === input.teamId,
      );
    },

    getFolderDetail: ({ folderId }: { folderId: string }, call) => folderView(call, requireFolder(call, folderId)),

    getDocumentsInFolder: ({ input }: { input: ListInput & { folderId: string } }, call) => {
      // Called for its access check; the returned folder isn't needed here.
      requireFolder(call, input.folderId);
      return documentPage(call, input, ({ folderId }) => folderId === input.folderId);
    },
  },
  mutations: {
    createFolder: ({ input }: { input: NewFolder }, call) =>
      createFolder(call, input, { type: 'PERSONAL', personId: call.person._id }),

    createOrganizationFolder: ({ input }: { input: NewFolder & { orgId: string; isNotify?: boolean } }, call) =>
      createFolder(call, input, { type: 'ORGANIZATION', orgId: input.orgId }, input.isNotify),

    createPersonalFolderInOrg: ({ input }: { input: NewFolder & { orgId: string } }, call) => {
      if (!organizationRole(call.person, call.database.organizations.get(input.orgId))) fail('no_permission');
      return createFolder(call, input, { type: 'PERSONAL', personId: call.person._id, orgId: input.orgId });
    },

    createOrganizationTeamFolder: ({ input }: { input: NewFolder & { teamId: string } }, call) => {
      const team = call.database.teams.get(input.teamId) ?? fail('organization_team_not_found');
      // The organization id comes from the stored team rather than from the input, so a folder
      // can't pair a team with a different organization.
      return createFolder(call, input, { type: 'ORGANIZATION_TEAM', orgId: team.orgId, teamId: team._id });
    },

    editFolderInfo: ({ input }: { input: { folderId: string; updateProperties: Partial<NewFolder> } }, call) => {
      const folder = requireFolder(call, input.folderId, true);
      const { name, color } = input.updateProperties;
      // Changes the stored record in place. Omitted properties keep their value, so { color: 'red'
      // } leaves the name as it was. The name is checked before the assignment, so a rejected name
      // changes nothing.
      Object.assign(folder, { name: checkedName(name ?? folder.name), color: color ?? folder.color });
      announceChange(call, folder, 'subscription_update_folder_info');
      return folderView(call, folder);
    },

    deleteFolder: ({ folderId, isNotify }: { folderId: string; isNotify?: boolean }, call) => {
      const folder = requireFolder(call, folderId, true);
      // Copied into an array first, so that the selection is complete before deleteDocuments
      // starts removing things.
      const content = [...call.database.documents.values()].filter((document) => document.folderId === folderId);
      deleteDocuments(call, content, false);
      announceChange(call, folder, 'subscription_delete_folder');
      if (isNotify) notifyOfFolder(call, folder, 'deleteFolder', 'deleteTeamFolder');
      // Comes last, so the folder is still in the database while its documents are removed and
      // people are told about it.
      call.database.folders.delete(folderId);
      return true;
    },

    starFolder: ({ folderId }: { folderId: string }, call) => {
      const folder = requireFolder(call, folderId);
      // Set.delete returns true if the person had starred the folder, so this one line toggles:
      // the first call adds the star, the second removes it.
      if (!folder.stars.delete(call.person._id)) folder.stars.add(call.person._id);
      announceChange(call, folder, 'subscription_update_starred_folder');
      return folderView(call, folder);
    },
  },
  subscriptions: {
    createFolderSubscription: {
      key: ({ input }: { input: { clientId: string } }) => input.clientId,
      view: ({ folder, clientId }: { folder: Folder; clientId: string }, call) => ({
        folder: folderView(call, folder),
        clientId,
      }),
    },
    updateFolderSubscription: {
      // Edits, stars and deletions arrive in the same shape; the event string is what tells them
      // apart.
      view: ({ folder, event }: FolderChange, call) => ({
        folder: folderView(call, folder),
        userId: call.person._id,
        subscriptionEvent: event,
      }),
    },
  },
};
