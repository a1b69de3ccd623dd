import { documentRole, invitedRole, peopleOfDocument } from '../database/access';
import { fail } from '../database/errors';
import type { StoredDocument } from '../database/records';
import { aboutDocument, notify, withdrawNotifications } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';
import { announceEndOfShare, announceRemovalFromLocation, peopleByInvitation } from './documentEvents';
import { canManage, findDocument } from './documentLookup';
import { notifyOfDeletion } from './documentNotifications';
import { removeImages } from './images';

/** Starred documents that are open to anyone with the link are listed without an invitation. */
const canLeave = ({ database, person }: RequestContext, document: StoredDocument) =>
  invitedRole(person, document) !== null || documentRole(database, person, document) === 'GUEST';

/** Removes the caller's own access. The document stays available to everyone else. */
function leave(call: RequestContext<'live'>, document: StoredDocument) {
  if (!canLeave(call, document)) fail('no_permission');
  document.sharees.delete(call.person.email.toLowerCase());
  document.stars.delete(call.person._id);
  announceEndOfShare(call.service, document, call.person);
}

export function leaveDocuments(call: RequestContext<'live'>, documentIds: string[]) {
  for (const document of documentIds.map((id) => findDocument(call, id))) leave(call, document);
}

export function deleteDocuments(
  call: RequestContext<'live' | 'push' | 'storage' | 'sockets'>,
  documents: StoredDocument[],
  isNotify: boolean,
) {
  const { service, database } = call;
  for (const document of documents) {
    const readers = peopleOfDocument(database, document);
    const invited = peopleByInvitation(service, document);
    for (const person of invited) announceEndOfShare(service, document, person);
    notify(service, invited, 'deleteDocument', { actor: call.person, entity: aboutDocument(document) });
    for (const { _id } of readers) {
      if (_id === call.person._id) continue;
      service.sockets.emitToUser(_id, `removeDocument-${document._id}`, { userId: _id, type: 'DELETE' });
    }
    withdrawNotifications(service, ({ tab, entity }) => tab === 'REQUESTS' && entity.id === document._id);
  }
  announceRemovalFromLocation(service, documents);
  if (isNotify) notifyOfDeletion(call, documents);
  for (const document of documents) {
    database.documents.delete(document._id);
    database.deletedDocuments.add(document._id);
    service.storage.remove(document.thumbnail);
    if (document.service === 's3') service.storage.remove(document.remoteId);
    removeImages(service, document.images);
  }
}

/** True if the caller only wants to give up their invitation, even if they could delete the document. */
const isOnlyLeft = ({ location }: StoredDocument, personId: string, clientId: string | undefined) =>
  clientId === personId && !(location.type === 'PERSONAL' && location.personId === personId);

/**
 * Deletes documents that the caller may delete, and ends the caller's access to those that were only shared with them.
 * All permissions are checked before anything is removed.
 */
export function removeDocuments(
  call: RequestContext<'live' | 'push' | 'storage' | 'sockets'>,
  documentIds: string[],
  { clientId, isNotify = false }: { clientId?: string; isNotify?: boolean },
) {
  const documents = documentIds.map((id) => findDocument(call, id));
  const isDeleted = documents.map(
    (document) => canManage(call, document) && !isOnlyLeft(document, call.person._id, clientId),
  );
  documents.forEach((document, index) => {
    if (!isDeleted[index] && !canLeave(call, document)) fail('no_permission');
  });
  for (const document of documents.filter((_, index) => !isDeleted[index])) leave(call, document);
  deleteDocuments(
    call,
    documents.filter((_, index) => isDeleted[index]),
    isNotify,
  );
}
