import { DriveWriteLock } from '../rooms/DriveWriteLock';
import type { Database } from './Database';
import type { Folder, Organization, Person, StoredDocument, Team } from './records';

export function newPerson(world: Database, given: Partial<Person> & Pick<Person, 'name' | 'email'>): Person {
  const person: Person = {
    _id: world.newId(),
    password: 'tavix',
    avatarRemoteId: '',
    createdAt: Date.now(),
    lastLogin: 0,
    deletedAt: null,
    loginService: 'EMAIL_PASSWORD',
    paymentType: 'FREE',
    defaultWorkspace: null,
    lastAccessedOrgUrl: null,
    migratedOrgUrl: null,
    hasShownMobileFreeToolsBanner: false,
    hasInformedMyDocumentUpload: false,
    feedbackPrompt: { status: 'HIDE', nextModalAppearanceTime: null },
    contactProperties: {},
    signatures: [],
    unseenTabs: new Set(),
    refusedOrganizations: new Set(),
    ...given,
  };
  world.addPerson(person);
  return person;
}

export function newDocument(
  world: Database,
  given: Partial<StoredDocument> & Pick<StoredDocument, 'name' | 'ownerId' | 'place' | 'remoteId'>,
): StoredDocument {
  const now = Date.now();
  const document: StoredDocument = {
    _id: world.newId(),
    mimeType: 'application/pdf',
    size: 0,
    service: 's3',
    remoteEmail: '',
    enableGoogleSync: false,
    thumbnail: '',
    folderId: null,
    sharees: new Map(),
    memberRoles: new Map(),
    requests: new Map(),
    link: { linkType: 'INVITED', permission: 'SPECTATOR' },
    stars: new Set(),
    lastAccess: new Map(),
    createdAt: now,
    lastModify: now,
    bookmarks: new Map(),
    annotations: new Map(),
    takenChanges: new Set(),
    unsynced: new Set(),
    syncsUnderWay: new Map(),
    driveWriteLock: new DriveWriteLock(),
    fileVersions: [],
    images: new Set(),
    pageChanges: [],
    fileRevision: 0,
    storing: new Map(),
    ...given,
  };
  world.documents.set(document._id, document);
  return document;
}

export function newFolder(
  world: Database,
  given: Partial<Folder> & Pick<Folder, 'name' | 'color' | 'ownerId' | 'place'>,
): Folder {
  const folder: Folder = { _id: world.newId(), createdAt: Date.now(), stars: new Set(), ...given };
  world.folders.set(folder._id, folder);
  return folder;
}

export function newOrganization(
  world: Database,
  given: Partial<Organization> & Pick<Organization, 'name' | 'url'>,
): Organization {
  const organization: Organization = {
    _id: world.newId(),
    domain: '',
    avatarRemoteId: '',
    paymentType: 'FREE',
    domainVisibility: 'INVITE_ONLY',
    members: new Map(),
    invitations: new Map(),
    joinRequests: new Map(),
    createdAt: Date.now(),
    ...given,
  };
  world.organizations.set(organization._id, organization);
  return organization;
}

export function newTeam(world: Database, given: Partial<Team> & Pick<Team, 'orgId' | 'name'>): Team {
  const team: Team = { _id: world.newId(), avatarRemoteId: '', members: new Map(), ...given };
  world.teams.set(team._id, team);
  return team;
}
