import type { Socket as Connection } from 'socket.io';
import { fail } from '../database/errors';
import type { DocumentRole, Person, StoredDocument } from '../database/records';
import { readersAmong, requireDocument, requirePermission } from '../documents/documentLookup';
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
    call.service.sockets.emitToRoom(
      documentId,
      `${event}-${documentId}`,
      { ...payload, userId: call.person._id },
      { sender },
    );
  };

type Comment = { documentId: string; annotationId: string; comment?: string };

/** Comments reach people who may read the document: by mail and as a notification that leads to the comment. */
function notifyOfComment(
  call: RequestContext<'live' | 'push' | 'mail'>,
  { documentId, annotationId, comment }: Comment,
  emails: string[],
  kind: 'comment' | 'mention' | 'reply',
) {
  const { person, service } = call;
  const document = requirePermission(call, documentId, 'mark');
  const people = readersAmong(call, document, [...new Set(emails)]).filter((reader) => reader !== person);
  notify(service, people, kind, { actor: person, entity: aboutDocument(document, { annotationId }) });
  const subject = { comment: 'commented in', mention: 'mentioned you in', reply: 'replied in' }[kind];
  for (const { email } of people) {
    const content = { comment, annotationId, documentId };
    service.mail.send(email, `${person.name} ${subject} ${document.name}`, `/viewer/${documentId}`, content);
  }
}

/** What must be allowed to whoever says that it was done. */
const requiredRoles: Partial<Record<string, DocumentRole>> = {
  star: 'SPECTATOR',
  updateService: 'EDITOR',
  rename: 'SHARER',
};

function beginStoring({ storing }: StoredDocument, { session }: RequestContext, { id }: Connection) {
  storing.set(id, session?.id ?? '');
}

/** Whoever vanishes while storing a file can't tell the others how it ended. */
export function endStoring({ sockets, database }: Services<'sockets' | 'database'>, connectionId: string) {
  for (const document of database.documents.values()) {
    if (!document.storing.delete(connectionId)) continue;
    const roomId = document._id;
    sockets.emitToRoom(roomId, 'statusSyncFileToS3', { roomId, isSyncing: false, isFailed: true });
  }
}

/** What the app tells over its socket, by event name. Whatever a message says about its sender is replaced by who it is. */
export const roomEvents: RoomEvents = {
  // The connection has announced its person already; these two only say it again.
  addUserToRoom: () => {},
  userLogin: () => {},

  /** One document at a time: whoever opens the next has left the one before. */
  connection: ({ roomId, pageRevision }, call, connection) => {
    for (const room of connection.rooms) if (room.startsWith(documentRoom(''))) connection.leave(room);
    const document = requireDocument(call, roomId);
    connection.join(documentRoom(roomId));
    const { length } = document.pageChanges;
    return { pageRevision: length, pageChanges: changesSince(document, pageRevision ?? length) };
  },

  annotationChanged: (payload, call, sender) => {
    const { person, service, database } = call;
    const document = requireDocument(call, payload.roomId);
    const change = storeAnnotation(
      database,
      document,
      person,
      payload,
      sender.id,
      service.faults.hasLimitation('lastHolds'),
    );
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

  // Others hear of a merge when it is done.
  startMergingDocument: ({ documentId }, call, sender) =>
    beginStoring(requirePermission(call, documentId, 'changePages'), call, sender),
  mergedDocument: relayPageEvent('mergedDocument'),
  updatedTextContent: relayPageEvent('updatedTextContent'),

  /** The lists hear of stars and names by their own subscriptions; other viewers of the document hear it here. */
  updateDocument: (payload, call, sender) => {
    requireDocument(call, payload.roomId, requiredRoles[payload.type] ?? fail('invalid_input'));
    call.service.sockets.emitToRoom(payload.roomId, 'updateDocument', payload, { sender });
  },

  ...driveSyncEvents,

  sharePermission: (payload, call) => {
    const { documentId, id, linkType, type } = payload;
    // Whoever removed himself has no role left, and tells only his own devices.
    if (id !== call.person._id) requireDocument(call, documentId, 'SHARER');
    // Told to the person, not to the room: who was just removed must hear it too.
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
