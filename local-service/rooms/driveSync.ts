/*
 * Hands a document's unsynced annotations and field values to an app that holds the write lock,
 * and crosses them off once that app reports them as written. A request stores the batch in
 * pendingSyncs under a random id, which is also what the lock gets back. The reply must quote this
 * id: it finds the batch, updates the file versions and releases the lock.
 */
import { randomUUID } from 'node:crypto';
import type { ReceivedPayload } from '@/services/socket/eventPayloads';
import { fail } from '../database/errors';
import type { StoredDocument } from '../database/records';
import { requirePermission } from '../documents/documentLookup';
import type { RequestContext } from '../server/RequestContext';
import type { Services } from '../server/services';
import type { RoomEvents } from './RoomEvent';

type SyncRequest = { documentId: string; remoteId: string };
type DataSync = { id: string; annotations: { annotationId: string }[] };

/** An annotation and a form field can have the same id. */
const changesOf = ({ annotations, fieldValues }: StoredDocument, annotationId: string) =>
  [annotations.get(annotationId), fieldValues.get(annotationId)].filter((change) => change !== undefined);

/**
 * The permission check comes first. After that, a request that names another file than the one the
 * document is linked to fails, even if the document is on Google Drive.
 */
function requireDriveDocument(call: RequestContext, { documentId, remoteId }: SyncRequest): StoredDocument {
  const document = requirePermission(call, documentId, 'annotate');
  if (document.service !== 'google' || document.remoteId !== remoteId) fail('invalid_input');
  return document;
}

/** Syncs annotations to the document's file in Google Drive. The app writes the file, after requesting a write lock. */
export const driveSyncEvents: Pick<RoomEvents, 'toggleAutoSync' | 'requestAutoSync' | 'responseAutoSync'> = {
  toggleAutoSync: (payload, call, sender) => {
    const document = requirePermission(call, payload.documentId, 'annotate');
    if (document.service !== 'google') fail('invalid_input', 'This document is not on Google Drive.');
    document.enableGoogleSync = payload.enableGoogleSync;
    const news = { type: 'updateEnableGoogleSync', enableGoogleSync: document.enableGoogleSync };
    call.service.sockets.emitToRoom(document._id, 'googleSync', news, { sender });
  },

  requestAutoSync: (question, call, sender) => {
    const document = requireDriveDocument(call, question);
    // The unsynced ids are read inside the callback, when the lock is granted. An app that had to
    // wait therefore gets what is left after the previous reply, with the file versions from that
    // reply.
    document.driveWriteLock.request(sender.id, () => {
      const annotations = [...document.unsynced].flatMap((id) => changesOf(document, id));
      const dataSync: DataSync = {
        id: randomUUID(),
        annotations: annotations.map(({ annotationId }) => ({ annotationId })),
      };
      const allowSync = document.enableGoogleSync;
      sender.emit('googleSync', {
        type: 'checkSyncPermission',
        allowSync,
        dataSync,
        fileVersions: document.fileVersions,
      } satisfies ReceivedPayload<'googleSync'>);
      // The app has been answered in either case, but no batch is kept, so a reply with this id
      // would be refused.
      if (!allowSync || annotations.length === 0) return undefined;
      // Keeps the stored objects themselves, since the reply compares them by identity.
      // storeAnnotation puts a new object in the map for a change, which is how a later edit is
      // noticed.
      document.pendingSyncs.set(dataSync.id, annotations);
      return dataSync.id;
    });
  },

  /** Marks the annotations as synced, except those that have changed since the app received them. */
  responseAutoSync: ({ dataSync, fileVersions, ...request }, call) => {
    const document = requireDriveDocument(call, request);
    const syncId = String(dataSync.id);
    const annotations = document.pendingSyncs.get(syncId) ?? fail('invalid_input', 'This sync was not asked for.');
    // Makes the id valid for one reply. A repeated reply fails at the lookup above.
    document.pendingSyncs.delete(syncId);
    if (fileVersions) {
      // With v1 and v2 known, a reply of v2 and v3 extends the list to v1, v2, v3. A reply of v7
      // and v8 doesn't continue a known version, so these two replace the list.
      const isNextOfOurs = document.fileVersions.includes(fileVersions[0]);
      document.fileVersions = isNextOfOurs ? [...document.fileVersions, fileVersions[1]] : fileVersions;
    }
    for (const { annotationId } of annotations) {
      // Both the annotation and the field with this id must be unchanged. If just one was edited
      // meanwhile, the id stays in the set and both are sent again.
      if (changesOf(document, annotationId).every((change) => annotations.includes(change)))
        document.unsynced.delete(annotationId);
    }
    // The lock had expired, so the app may have overwritten another app's changes. Sync everything again.
    if (!document.driveWriteLock.release(syncId)) {
      // This has to follow the loop, which would otherwise take the ids of this batch out of the
      // new set again.
      document.unsynced = new Set([...document.annotations.keys(), ...document.fieldValues.keys()]);
    }
  },
};

export function releaseDriveLocks({ database }: Services<'database'>, connectionId: string) {
  for (const { driveWriteLock } of database.documents.values()) driveWriteLock.removeConnection(connectionId);
}
