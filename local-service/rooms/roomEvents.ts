import type { Socket as Connection } from 'socket.io';
import { fail } from '../database/errors';
import type { DocumentRole, Person, StoredDocument } from '../database/records';
import { readersAmong, requireDocument, requirePermission } from '../documents/documentLookup';
import { readFileContent } from '../documents/fileContent';
import { aboutDocument, notify } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';
import type { Services } from '../server/services';
import { peopleWithOwnAccess } from '../sharing/grants';
import { storeAnnotation } from './annotations';
import { driveSyncEvents } from './driveSync';
import { applyPageStep, changesSince } from './pageSteps';
import type { RoomEvents } from './RoomEvent';
import { checkReplyNotice } from './replyNotice';
import { documentRoom } from './roomNames';

const relayPageEvent =
  (event: 'mergedDocument' | 'updatedTextContent'): RoomEvents['updatedTextContent'] =>
  (payload, call, sender) => {
    requirePermission(call, payload.documentId, 'changePages').storing.delete(sender.id);
    const { documentId } = payload;
    const relayed = { ...payload, userId: call.person._id };
    call.service.sockets.emitToRoom(documentId, `${event}-${documentId}`, relayed, { sender });
  };

type Comment = { documentId: string; annotationId: string; comment?: string };

/** Notifies users of a comment, by mail and in the app, if they can read the document. */
function notifyOfComment(
  call: RequestContext<'live' | 'push' | 'mail'>,
  { documentId, annotationId, comment }: Comment,
  emails: string[],
  kind: 'comment' | 'mention' | 'reply',
) {
  const { person, service } = call;
  const document = requirePermission(call, documentId, 'annotate');
  const people = readersAmong(call, document, [...new Set(emails)]).filter((reader) => reader !== person);
  notify(service, people, kind, { actor: person, entity: aboutDocument(document, { annotationId }) });
  const subject = { comment: 'commented in', mention: 'mentioned you in', reply: 'replied in' }[kind];
  for (const { email } of people) {
    const content = { comment, annotationId, documentId };
    service.mail.send(email, `${person.name} ${subject} ${document.name}`, `/viewer/${documentId}`, content);
  }
}

/** Role required to announce each kind of change. */
const requiredRoles: Partial<Record<string, DocumentRole>> = {
  star: 'SPECTATOR',
  updateService: 'EDITOR',
  rename: 'SHARER',
};

function beginStoring({ storing }: StoredDocument, { session }: RequestContext, { id }: Connection) {
  storing.set(id, session?.id ?? '');
}

/** Tells the other viewers that saving has failed if the connection closes during an upload. */
export function endStoring({ sockets, database }: Services<'sockets' | 'database'>, connectionId: string) {
  for (const document of database.documents.values()) {
    if (!document.storing.delete(connectionId)) continue;
    const roomId = document._id;
    sockets.emitToRoom(roomId, 'statusSyncFileToS3', { roomId, isSyncing: false, isFailed: true });
  }
}

/** Handlers of the socket events that the app sends. User data in messages is replaced by that of the connection. */
export const roomEvents: RoomEvents = {
  // Nothing to do: the user is known from the connection's token.
  addUserToRoom: () => {},
  userLogin: () => {},

  /** Opens a document. A connection can have only one open, so it leaves the previous one. */
  connection: ({ roomId, pageRevision }, call, connection) => {
    for (const room of connection.rooms) if (room.startsWith(documentRoom(''))) connection.leave(room);
    const document = requireDocument(call, roomId);
    connection.join(documentRoom(roomId));
    const { length } = document.pageChanges;
    return { pageRevision: length, pageChanges: changesSince(document, pageRevision ?? length) };
  },

  annotationChanged: async (payload, call, sender) => {
    const { person, service, database } = call;
    const document = requireDocument(call, payload.roomId);
    // The first change of an annotation that came with the file: only the file knows its author.
    while (!document.fileContent && !document.annotations.has(payload.annotationId)) {
      await readFileContent(service, document);
    }
    const change = storeAnnotation(database, document, person, payload, service.faults.hasLimitation('lastHolds'));
    if (!change) return;
    const relayed = { ...change, documentId: document._id, userId: person._id, email: person.email };
    service.sockets.emitToRoom(document._id, 'annotationChanged', relayed, { sender });
  },

  sendManipulationChanged: (payload, call, sender) => {
    const document = requirePermission(call, payload.roomId, 'changePages');
    return applyPageStep(call.service, document, { ...payload, userId: call.person._id }, sender);
  },

  statusSyncFileToS3: (payload, call, sender) => {
    const document = requirePermission(call, payload.roomId, 'changePages');
    if (payload.isSyncing) beginStoring(document, call, sender);
    else document.storing.delete(sender.id);
    call.service.sockets.emitToRoom(document._id, 'statusSyncFileToS3', payload, { sender });
  },

  // Other viewers are notified only when the merge is complete.
  startMergingDocument: ({ documentId }, call, sender) =>
    beginStoring(requirePermission(call, documentId, 'changePages'), call, sender),
  mergedDocument: relayPageEvent('mergedDocument'),
  updatedTextContent: relayPageEvent('updatedTextContent'),

  /** Informs other viewers of the document. Document lists are updated by GraphQL subscriptions. */
  updateDocument: (payload, call, sender) => {
    requireDocument(call, payload.roomId, requiredRoles[payload.type] ?? fail('invalid_input'));
    call.service.sockets.emitToRoom(payload.roomId, 'updateDocument', payload, { sender });
  },

  ...driveSyncEvents,

  sharePermission: (payload, call) => {
    const { documentId, id, linkType, type } = payload;
    // Users who have removed themselves no longer have a role. They may still notify their own devices.
    if (id !== call.person._id) requireDocument(call, documentId, 'SHARER');
    // Sent to the user instead of the room, because a removed user no longer receives events of the room.
    if (type === 'UPDATE') call.service.sockets.emitToUser(id, `updatePermission-${documentId}`, { userId: id });
    else call.service.sockets.emitToUser(id, `removeFromShareList-${documentId}`, { userId: id, linkType });
  },

  changeShareSetting: ({ documentId }, call, sender) => {
    const document = requireDocument(call, documentId, 'SHARER');
    const userIds = peopleWithOwnAccess(call.service, document);
    call.service.sockets.emitToRoom(documentId, 'changeShareSetting', { userIds }, { sender, toAll: true });
  },

  addNewSignature: ({ encodeSignature }, { person, service }) => {
    const signature = service.signedTokens.read<{ remoteId: string; personId: string }>('signature', encodeSignature);
    if (signature?.personId !== person._id) fail('invalid_input', 'This signature was not uploaded here.');
    if (!person.signatures.includes(signature.remoteId)) person.signatures.push(signature.remoteId);
  },

  sendMentionEmail: ({ taggedUsers, ...comment }, call) => notifyOfComment(call, comment, taggedUsers, 'mention'),

  sendEmailReplyComment: (notice, call) => {
    checkReplyNotice(notice, call.person);
    notifyOfComment(call, notice, notice.commenterEmails, 'reply');
  },

  sendEmailCommentDoc: (comment, call) => {
    const owner: Person | undefined = call.database.people.get(requireDocument(call, comment.documentId).ownerId);
    notifyOfComment(call, comment, owner ? [owner.email] : [], 'comment');
  },
};
