import type { Call } from '../server/Call';
import { newDocument } from '../world/newRecords';
import type { StoredDocument } from '../world/records';
import { refuse } from '../world/refusal';
import { announceDocument, announceRemovalFromPlace } from './documentEvents';
import type { Destination } from './transfer';

export type ThirdPartyDocument = {
  name: string;
  remoteId: string;
  remoteEmail?: string;
  mimeType?: string;
  service: string;
  size?: number;
};

/** Registers a file that stays on a cloud drive. One that its owner registered before moves instead of standing twice. */
export function placeCloudDocument(
  call: Call<'live'>,
  given: ThirdPartyDocument,
  destination: Destination,
): StoredDocument {
  const { person, service, world } = call;
  if (given.service !== 'google' && given.service !== 'dropbox') return refuse('invalid_input');
  const known = [...world.documents.values()].find(
    ({ ownerId, remoteId }) => ownerId === person._id && remoteId === given.remoteId,
  );
  if (known) {
    announceRemovalFromPlace(service, [{ _id: known._id, place: known.place, folderId: known.folderId }]);
    Object.assign(known, destination);
    known.lastAccess.set(person._id, Date.now());
  }
  const document =
    known ??
    newDocument(world, {
      name: given.name,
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
