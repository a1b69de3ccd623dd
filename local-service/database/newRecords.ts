/*
 * Completes records from the few fields that a caller has and stores them at once. Each function
 * takes a new id, fills in defaults, lets the given fields override them, and files the record
 * under its id. The returned object is the stored one, not a copy, so changing it later changes
 * the database. Names and references to other records are taken as given.
 */
import { DriveWriteLock } from '../rooms/DriveWriteLock';
import type { Database } from './Database';
import type { Folder, Organization, Person, StoredDocument, Team } from './records';

export function newPerson(database: Database, given: Partial<Person> & Pick<Person, 'name' | 'email'>): Person {
  // `newId` runs even if an `_id` is given, so the ids of later records depend on how many were
  // created before.
  const person: Person = {
    _id: database.newId(),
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
    rejectedOrganizations: new Set(),
    ...given,
  };
  // `addPerson` also fills the index by email. With a mere `people.set`, `personByEmail` wouldn't
  // find the person.
  database.addPerson(person);
  return person;
}

export function newDocument(
  database: Database,
  given: Partial<StoredDocument> & Pick<StoredDocument, 'name' | 'ownerId' | 'location' | 'remoteId'>,
): StoredDocument {
  // Read once, so that a new document has exactly the same creation and modification time.
  const now = Date.now();
  // The maps, sets and the lock are created per call, because documents would otherwise share
  // their state. `given` comes last, so even a field explicitly set to undefined replaces its
  // default. With the default link, people without a role of their own get no access, not even as
  // guests.
  const document: StoredDocument = {
    _id: database.newId(),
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
    fieldValues: new Map(),
    appliedChangeIds: new Set(),
    unsynced: new Set(),
    pendingSyncs: new Map(),
    driveWriteLock: new DriveWriteLock(),
    fileVersions: [],
    images: new Set(),
    pageChanges: [],
    fileRevision: 0,
    storing: new Map(),
    ...given,
  };
  database.documents.set(document._id, document);
  return document;
}

export function newFolder(
  database: Database,
  given: Partial<Folder> & Pick<Folder, 'name' | 'color' | 'ownerId' | 'location'>,
): Folder {
  const folder: Folder = { _id: database.newId(), createdAt: Date.now(), stars: new Set(), ...given };
  database.folders.set(folder._id, folder);
  return folder;
}

export function newOrganization(
  database: Database,
  given: Partial<Organization> & Pick<Organization, 'name' | 'url'>,
): Organization {
  // Nobody is a member at first, not even the creator, unless `given` brings members along. Until
  // then, `organizationRole` returns null for everyone.
  const organization: Organization = {
    _id: database.newId(),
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
  database.organizations.set(organization._id, organization);
  return organization;
}

export function newTeam(database: Database, given: Partial<Team> & Pick<Team, 'orgId' | 'name'>): Team {
  // As with a Zurava, access comes from `members` alone, so an administrator of the Zurava has no
  // role in a new team.
  const team: Team = { _id: database.newId(), avatarRemoteId: '', members: new Map(), ...given };
  database.teams.set(team._id, team);
  return team;
}
