import { folderRole, locationRole } from '../database/access';
import { fail } from '../database/errors';
import { newDocument } from '../database/newRecords';
import type { DocumentLocation, OwnerType, StoredDocument } from '../database/records';
import { pendingSteps } from '../rooms/pageSteps';
import type { RequestContext } from '../server/RequestContext';
import type { StoredFile } from '../storage/Storage';
import { announceDocument, announceRemovalFromLocation } from './documentEvents';
import { canManage, requireDocument } from './documentLookup';
import { notifyOfUpload } from './documentNotifications';
import { locationId } from './documentView';
import { imagesInUse } from './images';

export type Destination = { location: DocumentLocation; folderId: string | null };

/**
 * Resolves the location that the app sends. For `PERSONAL`, the id is either the user's or that of the Zurava with the
 * user's space.
 */
export function destinationOf(call: RequestContext, type: OwnerType, id: string): Destination {
  const { person, database } = call;
  const team = database.teams.get(id);
  const location: DocumentLocation =
    type === 'ORGANIZATION'
      ? { type, orgId: id }
      : type === 'ORGANIZATION_TEAM'
        ? { type, teamId: id, orgId: team?.orgId ?? '' }
        : { type, personId: person._id, ...(id !== person._id && { orgId: id }) };
  const home =
    location.type === 'PERSONAL' && location.orgId
      ? ({ type: 'ORGANIZATION', orgId: location.orgId } as const)
      : location;
  if (home.type !== 'PERSONAL' && !locationRole(database, person, home)) fail('no_permission');
  return { location, folderId: null };
}

export function folderDestination(call: RequestContext, folderId: string): Destination {
  const folder = call.database.folders.get(folderId);
  if (!folder) return fail('not_found', 'This folder does not exist.');
  if (!folderRole(call.database, call.person, folder)) fail('no_permission');
  return { location: folder.location, folderId };
}

/** Returns the open folder or, without one, the location itself. */
export const uploadDestination = (
  call: RequestContext,
  folderId: string | null | undefined,
  type: OwnerType,
  id: string,
) => (folderId ? folderDestination(call, folderId) : destinationOf(call, type, id));

const readUploadedFile = async (file: Blob, { mimeType }: StoredDocument): Promise<StoredFile> => ({
  bytes: new Uint8Array(await file.arrayBuffer()),
  mimeType: file.type || mimeType,
});

/** Stores the file that the app sends along with a cloud document, which turns it into an ordinary document. */
async function storeCloudFile(
  { service: { storage } }: RequestContext<'storage'>,
  file: Blob,
  document: StoredDocument,
) {
  const sent = await readUploadedFile(file, document);
  // Another user has already stored the file and may have changed its pages since.
  if (document.service === 's3') return;
  const remoteId = storage.newKey('documents', 'pdf');
  storage.put(remoteId, sent);
  const size = sent.bytes.length;
  Object.assign(document, { service: 's3', remoteId, remoteEmail: '', size, fileContent: undefined });
}

/** Adds the file extension, which users leave out when they name a copy. */
function withTypeOf(source: StoredDocument, name: string) {
  const type = /\.\w+$/.exec(source.name)?.[0] ?? '';
  return name.toLowerCase().endsWith(type.toLowerCase()) ? name : name + type;
}

function countCopy(call: RequestContext<'settings'>) {
  const { settings, database } = call.service;
  const key = `${call.person._id} ${new Date().toDateString()}`;
  const count = (database.copies.get(key) ?? 0) + 1;
  if (count > settings.copiesPerDay) fail('too_many_requests');
  database.copies.set(key, count);
}

export async function copyDocument(
  call: RequestContext<'live' | 'push' | 'storage' | 'settings'>,
  documentId: string,
  name: string,
  { location, folderId }: Destination,
  { file, isNotify = false }: { file?: Blob; isNotify?: boolean },
) {
  const source = requireDocument(call, documentId);
  if (source.service !== 's3' && !file) fail('unprocessable_error', 'The file has to be sent along.');
  countCopy(call);
  const { storage } = call.service;
  const sent = file && (await readUploadedFile(file, source));
  const thumbnail = await storage.get(source.thumbnail);
  await storage.get(source.remoteId);
  // Read the file without `await`, so that it matches the pending page steps read below.
  const content = source.service === 's3' ? storage.getAtOnce(source.remoteId) : sent;
  const copy = newDocument(call.database, {
    name: withTypeOf(source, name),
    ownerId: call.person._id,
    location,
    folderId,
    mimeType: source.mimeType,
    size: content?.bytes.length ?? source.size,
    remoteId: storage.newKey('documents', 'pdf'),
    thumbnail: storage.newKey('thumbnails', 'png'),
    annotations: new Map(source.annotations),
    fieldValues: new Map(source.fieldValues),
    images: imagesInUse(source),
    pageChanges: pendingSteps(source),
  });
  if (thumbnail) storage.put(copy.thumbnail, thumbnail);
  if (content) storage.put(copy.remoteId, content);
  announceDocument(call.service, copy);
  if (isNotify) notifyOfUpload(call, copy);
  return { _id: copy._id };
}

/** Makes the other users who have the document open check their access. */
function announceAccessChange({ service, person }: RequestContext<'sockets'>, { _id }: StoredDocument) {
  const readers = service.sockets.list().filter(({ documentIds }) => documentIds.includes(_id));
  for (const userId of new Set(readers.map(({ personId }) => personId))) {
    if (userId && userId !== person._id) service.sockets.emitToUser(userId, `updatePermission-${_id}`, { userId });
  }
}

/**
 * Moves documents, which only owners and admins may do. Invited users keep their access. In another Zurava, team or
 * personal workspace, members of the old location lose theirs, and so does everyone who only has the link.
 */
export async function moveDocuments(
  call: RequestContext<'live' | 'push' | 'storage' | 'sockets'>,
  documentIds: string[],
  destination: Destination,
  { file, isNotify = false }: { file?: Blob; isNotify?: boolean },
) {
  const documents = documentIds.map((id) => requireDocument(call, id));
  if (documents.some((document) => !canManage(call, document))) fail('no_permission');
  // A file in a cloud drive is only there for the document's owner, who registered it.
  const isLeftBehind = ({ ownerId, service }: StoredDocument, index: number) => {
    const staysTheirs = destination.location.type === 'PERSONAL' && ownerId === call.person._id;
    return service !== 's3' && !staysTheirs && !(file && index === 0);
  };
  if (documents.some(isLeftBehind)) {
    fail('unprocessable_error', 'The file has to be sent along.');
  }
  if (file && documents[0]) await storeCloudFile(call, file, documents[0]);
  const before = documents.map(({ _id, location, folderId }) => ({ _id, location, folderId }));
  const now = Date.now();
  for (const document of documents) {
    const isElsewhere = locationId(document.location) !== locationId(destination.location);
    Object.assign(document, destination);
    if (destination.location.type === 'PERSONAL') document.ownerId = call.person._id;
    document.lastAccess.set(call.person._id, now);
    if (!isElsewhere) continue;
    document.memberRoles.clear();
    document.link = { ...document.link, linkType: 'INVITED' };
    announceAccessChange(call, document);
  }
  announceRemovalFromLocation(call.service, before);
  for (const document of documents) {
    announceDocument(call.service, document);
    if (isNotify) notifyOfUpload(call, document);
  }
}
