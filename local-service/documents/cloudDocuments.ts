import { checkedName } from '../database/checkedName';
import { fail } from '../database/errors';
import { newDocument } from '../database/newRecords';
import type { StoredDocument } from '../database/records';
import type { RequestContext } from '../server/RequestContext';
import { announceDocument, announceRemovalFromLocation } from './documentEvents';
import type { Destination } from './transfer';

export type ThirdPartyDocument = {
  name: string;
  remoteId: string;
  remoteEmail?: string;
  mimeType?: string;
  service: string;
  size?: number;
};

/** Returns the caller's documents whose files are in a cloud drive. */
export const ownDriveDocuments = ({ person, database }: RequestContext) =>
  [...database.documents.values()].filter(({ ownerId, service }) => ownerId === person._id && service !== 's3');

/**
 * Registers a file that stays in a cloud drive. If the user has registered it before, the existing document is moved.
 */
export function registerCloudDocument(
  call: RequestContext<'live' | 'storage'>,
  given: ThirdPartyDocument,
  destination: Destination,
): StoredDocument {
  const { person, service, database } = call;
  if (given.service !== 'google' && given.service !== 'dropbox') return fail('invalid_input');
  // People's drives have the address with which they sign in. The app would look for the file in that drive.
  const holder = database.personByEmail(given.remoteEmail ?? '');
  if (holder && holder !== person) fail('forbidden_resource', 'This drive belongs to somebody else.');
  // Otherwise, signed URLs and upload tokens for the stored file would be valid for this document, too.
  if (service.storage.has(given.remoteId)) fail('forbidden_resource', 'This file is not in a cloud drive.');
  const known = ownDriveDocuments(call).find(({ remoteId }) => remoteId === given.remoteId);
  if (known) {
    announceRemovalFromLocation(service, [{ _id: known._id, location: known.location, folderId: known.folderId }]);
    Object.assign(known, destination);
    known.lastAccess.set(person._id, Date.now());
  }
  const document =
    known ??
    newDocument(database, {
      name: checkedName(given.name),
      ownerId: person._id,
      remoteId: given.remoteId,
      remoteEmail: given.remoteEmail ?? '',
      mimeType: given.mimeType ?? '',
      size: given.size ?? 0,
      service: given.service,
      enableGoogleSync: given.service === 'google',
      ...destination,
    });
  announceDocument(service, document);
  return document;
}
