import { dropFile } from '@/platform/dropFile';
import { Crashlog } from '@/services/crashlog';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { LoadingSyncDocument } from '@/ui/components/Loading';
import { ImageAssets } from '@/ui/images/imageAssets';
import { viewerRoad } from '@/viewer-bridge/viewerRoad';
import { whenDelivered } from './changeDelivery';
import { documentToStore, saveDocFileToS3 } from './storeFile';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { useWatched } from './watchedValue';

export function tellFailure(error: unknown, content: string) {
  Crashlog.reportError(error);
  AlertService.show({ title: 'Error', content, image: ImageAssets.TOAST_ERROR, labelButtonNo: 'Ok' });
}

/** Runs while the file is on its way, with a veil over the document for as long as it is open. */
export async function whileStoring(session: ViewerSession, store: () => Promise<void>) {
  session.isStoring.set(true);
  try {
    await store();
  } finally {
    session.isStoring.set(false);
  }
}

/** The thumbnails were closed after pages had changed. The others wait meanwhile: they would write into the old file. */
export async function savePages(session: ViewerSession, path: string) {
  const { viewer } = session;
  const document = documentToStore(session);
  await whenDelivered();
  // The service's own file is newer, or lacks a page step that was refused.
  if (session.isOutdated) return dropFile(path);
  const tellOthers = (status: { isSyncing: boolean; isFailed?: true }) =>
    socket.emit(SocketEvent.STATUS_SYNC_FILE_TO_S3, { roomId: document.documentId, ...status });
  const tellViewer = (isStored: boolean) => {
    // After a failure the next closing of the pages has to store them, on both roads.
    if (viewerRoad.waitsForStoredFile || !isStored) void viewer.current?.onFinishSyncFileS3(isStored);
  };
  tellOthers({ isSyncing: true });
  try {
    await whileStoring(session, () => saveDocFileToS3(path, document));
    tellOthers({ isSyncing: false });
    tellViewer(true);
    if (viewer.current) ToastService.success({ msg: 'Syncing is done!' });
  } catch (error) {
    tellOthers({ isSyncing: false, isFailed: true });
    tellViewer(false);
    tellFailure(error, 'The changed pages could not be saved. Please try again later.');
  }
}

/** What was redacted is gone for good only once the service has the new file. */
export async function saveRedaction(session: ViewerSession, path: string) {
  const document = documentToStore(session);
  const { documentId } = document;
  try {
    await whileStoring(session, () => saveDocFileToS3(path, document));
    socket.emit(SocketEvent.UPDATE_TEXT_CONTENT, { documentId });
  } catch (error) {
    tellFailure(error, 'The redacted document could not be saved. Others still see what you removed.');
  }
}

function StoringVeil({ session }: { session: ViewerSession }) {
  // Over the document alone: whoever leaves meanwhile finds the file stored all the same.
  return useWatched(session.isStoring) && <LoadingSyncDocument message="Syncing your changes" />;
}

export const fileSaving: CreateViewerFeature = () => ({ Layer: StoringVeil });
