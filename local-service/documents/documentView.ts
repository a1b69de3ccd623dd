/*
 * Converts stored documents to the form that clients receive. The result depends on the reader:
 * role, shared state, access time, bookmarks, folder name and signed URLs are all worked out for
 * one person, so a view made for one user must not be sent to another. `documentView` puts the
 * parts together from the smaller functions, some of which are exported for use on their own.
 * Nothing stored is changed.
 */
import type { DocumentData, PageBookmark } from '@/state/records';
import { documentRole, folderRole, isSharedWith } from '../database/access';
import type { DocumentLocation, Person, StoredDocument } from '../database/records';
import { pendingSteps } from '../rooms/pageSteps';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';
import { imagesInUse } from './images';

/**
 * `workspaceId` names the Zurava, while the inner `_id` names the direct holder. For a team
 * document these are the Zurava's id and the team's id; for a personal document the holder is the
 * person, and the workspace is null outside a Zurava.
 */
export function locationView(call: RequestContext, location: DocumentLocation): Sent<DocumentData>['belongsTo'] {
  const { people, organizations, teams } = call.database;
  if (location.type === 'PERSONAL') {
    const owner = people.get(location.personId);
    return {
      type: location.type,
      workspaceId: location.orgId ?? null,
      location: {
        _id: location.personId,
        name: owner?.name ?? '',
        ownedOrgId: location.orgId ?? null,
        url: organizations.get(location.orgId ?? '')?.url ?? null,
      },
    };
  }
  const organization = organizations.get(location.orgId);
  // Only the name and id come from the team; the URL below is that of its Zurava.
  const holder = location.type === 'ORGANIZATION' ? organization : teams.get(location.teamId);
  return {
    type: location.type,
    workspaceId: location.orgId,
    location: {
      _id: holder?._id ?? '',
      name: holder?.name ?? '',
      ownedOrgId: location.orgId,
      url: organization?.url ?? null,
    },
  };
}

/** Returns the id of the user, Zurava or team that the location belongs to. */
export const locationId = (location: DocumentLocation) =>
  location.type === 'PERSONAL'
    ? location.personId
    : location.type === 'ORGANIZATION'
      ? location.orgId
      : location.teamId;

function folderView(call: RequestContext, person: Person | null, document: StoredDocument) {
  // The result is null if no folder is found, so a client must not expect folder data with each
  // document.
  const folder = call.database.folders.get(document.folderId ?? '');
  if (!folder) return null;
  const canOpen = folderRole(call.database, person, folder) !== null;
  // The names of private folders are only for their owners.
  return { _id: folder._id, name: canOpen ? folder.name : '', canOpen };
}

/** Returns the document as sent to one user, with their role and with URLs signed for them. */
export function documentView(
  call: RequestContext<'storage'>,
  document: StoredDocument,
  person: Person | null = call.visitor,
): Sent<DocumentData> {
  // Only a `person` that is left out falls back to the caller. An explicit null stays null and
  // gives the view of somebody who isn't signed in.
  const { database, origin } = call;
  const { storage } = call.service;
  const steps = pendingSteps(document);
  const sign = (key: string) => storage.sign(origin, key, 'GET', person?._id);
  // `bookmarks` is empty text only if nobody has any. If only others have some, it is "[]".
  // `signedUrl` is null for files outside the service's own storage.
  return {
    _id: document._id,
    name: document.name,
    enableGoogleSync: document.enableGoogleSync,
    isShared: isSharedWith(database, person, document),
    bookmarks: document.bookmarks.size > 0 ? JSON.stringify(bookmarksOf(document, person)) : '',
    remoteId: document.remoteId,
    signedUrl: document.service === 's3' ? sign(document.remoteId) : null,
    remoteEmail: document.remoteEmail,
    size: document.size,
    service: document.service,
    mimeType: document.mimeType,
    ownerId: document.ownerId,
    ownerName: database.people.get(document.ownerId)?.name ?? '',
    lastModify: String(document.lastModify),
    lastAccess: String(lastAccess(document, person)),
    createdAt: String(document.createdAt),
    roleOfDocument: documentRole(database, person, document),
    isPersonal: document.location.type === 'PERSONAL',
    shareSetting: document.link,
    manipulationStep: steps.length > 0 ? JSON.stringify(steps) : '',
    thumbnail: document.thumbnail,
    listUserStar: [...document.stars],
    documentType: document.location.type,
    clientId: locationId(document.location),
    folderData: folderView(call, person, document),
    folderId: document.folderId,
    belongsTo: locationView(call, document.location),
    imageSignedUrls: Object.fromEntries([...imagesInUse(document)].map((remoteId) => [remoteId, sign(remoteId)])),
  };
}

/**
 * Times are kept per person, with the creation as fallback. For a document created at 1000 and
 * opened by one user at 5000, the result is 5000 for that user and 1000 for everybody else. The
 * lists sort by this value and put it in their cursors.
 */
export const lastAccess = (document: StoredDocument, person: Person | null) =>
  (person && document.lastAccess.get(person._id)) ?? document.createdAt;

/** Bookmarks are private: returns those of the given user only. */
export function bookmarksOf(document: StoredDocument, person: Person | null): PageBookmark[] {
  if (!person) return [];
  const { email } = person;
  // Stored by page and then by email. If page 1 has entries of two users and page 3 only one of
  // the other user, the result has page 1 alone, with a single entry.
  return [...document.bookmarks].flatMap(([page, items]) => {
    const message = items.get(email);
    return message ? [{ page, bookmark: [{ email, message }] }] : [];
  });
}
