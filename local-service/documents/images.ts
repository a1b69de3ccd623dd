import type { StoredDocument } from '../database/records';
import type { Services } from '../server/services';

/** Returns the remote ids of the images in the document's stamps. Those of deleted stamps aren't shown to anyone. */
export const imagesInUse = ({ annotations }: StoredDocument) =>
  new Set([...annotations.values()].flatMap(({ imageRemoteId }) => imageRemoteId ?? []));

/** Deletes the files, except for images that copies of the document or saved signatures use. */
export function removeImages({ database, storage }: Services<'database' | 'storage'>, remoteIds: Iterable<string>) {
  const kept = new Set([
    ...[...database.documents.values()].flatMap(({ images }) => [...images]),
    ...[...database.people.values()].flatMap(({ signatures }) => signatures),
  ]);
  for (const remoteId of remoteIds) if (!kept.has(remoteId)) storage.remove(remoteId);
}
