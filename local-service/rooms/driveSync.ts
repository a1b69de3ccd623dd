import { randomUUID } from 'node:crypto';
import { requireRight } from '../documents/documentLookup';
import type { Call } from '../server/Call';
import type { Parts } from '../server/parts';
import type { StoredDocument } from '../world/records';
import { refuse } from '../world/refusal';
import type { RoomEvent } from './RoomEvent';

type Question = { documentId: string; remoteId: string };
type DataSync = { id: string; annotations: { annotationId: string }[] };
/** Which content of the file was replaced, and by which. */
type SyncReport = Question & { dataSync: DataSync; fileVersions?: [string, string] };

function requireDriveDocument(call: Call, { documentId, remoteId }: Question): StoredDocument {
  const document = requireRight(call, documentId, 'mark');
  if (document.service !== 'google' || document.remoteId !== remoteId) refuse('invalid_input');
  return document;
}

/** How a document's file on Google Drive follows its marks. The app writes the file itself; it asks first. */
export const driveSyncEvents: Record<string, RoomEvent> = {
  toggleAutoSync: (payload: { documentId: string; enableGoogleSync: boolean }, call, sender) => {
    const document = requireRight(call, payload.documentId, 'mark');
    if (document.service !== 'google') refuse('invalid_input', 'This document is not on Google Drive.');
    document.enableGoogleSync = payload.enableGoogleSync;
    const news = { type: 'updateEnableGoogleSync', enableGoogleSync: document.enableGoogleSync };
    call.service.sockets.tellRoom(document._id, 'googleSync', news, { sender });
  },

  requestAutoSync: (question: Question, call, sender) => {
    const document = requireDriveDocument(call, question);
    document.driveTurns.ask(sender.id, () => {
      const marks = [...document.unsynced].flatMap((id) => document.annotations.get(id) ?? []);
      const dataSync: DataSync = { id: randomUUID(), annotations: marks.map(({ annotationId }) => ({ annotationId })) };
      const allowSync = document.enableGoogleSync;
      sender.emit('googleSync', {
        type: 'checkSyncPermission',
        allowSync,
        dataSync,
        fileVersions: document.fileVersions,
      });
      if (!allowSync || marks.length === 0) return undefined;
      document.syncsUnderWay.set(dataSync.id, marks);
      return dataSync.id;
    });
  },

  /** Only what was sent out counts as synced, and only if it hasn't changed since. */
  responseAutoSync: ({ dataSync, fileVersions, ...question }: SyncReport, call) => {
    const document = requireDriveDocument(call, question);
    const marks = document.syncsUnderWay.get(dataSync?.id) ?? refuse('invalid_input', 'This sync was not asked for.');
    document.syncsUnderWay.delete(dataSync.id);
    if (fileVersions) {
      const isNextOfOurs = document.fileVersions.includes(fileVersions[0]);
      document.fileVersions = isNextOfOurs ? [...document.fileVersions, fileVersions[1]] : fileVersions;
    }
    for (const mark of marks) {
      if (document.annotations.get(mark.annotationId) === mark) document.unsynced.delete(mark.annotationId);
    }
    // Whoever wrote after its turn may have written over what others had put there since.
    if (!document.driveTurns.end(dataSync.id)) document.unsynced = new Set(document.annotations.keys());
  },
};

/** Whoever vanishes leaves the turn to the next. */
export function endDriveTurns({ world }: Parts<'world'>, connectionId: string) {
  for (const { driveTurns } of world.documents.values()) driveTurns.leave(connectionId);
}
