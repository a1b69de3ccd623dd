import { discardFile } from '@/platform/files/discardFile';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch } from '@/services/storeAccess';
import { changePagesOfDetail } from '@/state/document/documentSlice';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { FormFieldChange } from '@/viewer-bridge/document-view/messages';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { type RedactedArea, StoredFile } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { authorOf, notifyAuthor } from '../annotations/annotationEmit';
import { onFormFieldValueChanged } from '../annotations/annotationExport';
import { awaitNewerPages } from '../collaboration/pageChanges';
import { reopenDocument } from '../collaboration/reopen';
import { changeOutbox, toOutgoingChange } from '../outbox/changeOutbox';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { SharedPages } from '../session/SharedPages';
import { documentToStore, storeFile, type WrittenFile } from './storeFile';

export function showSaveError(error: unknown, content: string) {
  Crashlog.reportError(error);
  AlertService.show({ title: 'Error', content, image: ImageAssets.TOAST_ERROR, labelButtonNo: 'Ok' });
}

export async function withSavingOverlay<Value>({ isStoring }: SharedPages, store: () => Promise<Value>) {
  isStoring.set(true);
  try {
    return await store();
  } finally {
    isStoring.set(false);
  }
}

/**
 * Called when the thumbnails close after page changes. Other users are blocked meanwhile, because their changes would
 * go into the old file. If saving fails, nothing is lost: the server has the page steps, and the next file will contain
 * them.
 */
export async function savePages(pages: SharedPages, written: WrittenFile) {
  const { viewer } = pages;
  const document = documentToStore(viewer);
  const { documentId: roomId } = document;
  const emitSyncStatus = (status: { isSyncing: boolean; isFailed?: true }) =>
    socket.emit(SocketEvent.STATUS_SYNC_FILE_TO_S3, { roomId, ...status });
  emitSyncStatus({ isSyncing: true });
  let isStored = false;
  try {
    const store = () => storeFile(pages, written, { document, pageChange: StoredFile.SAME_CONTENT });
    isStored = (await withSavingOverlay(pages, store)) === 'done';
  } catch (error) {
    Crashlog.reportError(error);
  }
  emitSyncStatus(isStored ? { isSyncing: false } : { isSyncing: false, isFailed: true });
  // After a failure, the viewer has to save the pages when the thumbnails close again.
  if (viewerPlatform.waitsForStoredFile || !isStored) void viewer.current?.onFinishSyncFileS3(isStored);
  if (!isStored || !viewer.current) return;
  if (written.pageRevision === undefined) {
    dispatch(changePagesOfDetail({ documentId: roomId, pageChange: { type: StoredFile.SAME_CONTENT } }));
  }
  ToastService.success({ msg: 'Syncing is done!' });
}

export interface RedactedContent {
  deletedAnnotIds: string[];
  clearedFields: FormFieldChange[];
  redactedAreas: RedactedArea[];
}

/** Deletes redacted content from annotations and form fields on a server that doesn't do this itself. */
function deleteRedacted(annotations: SharedAnnotations, { clearedFields, deletedAnnotIds }: RedactedContent) {
  const { lastChanges, viewer } = annotations;
  const stored = new Map(viewer.document.newAnnotations?.map(({ annotationId, xfdf }) => [annotationId, xfdf]));
  const deletions = deletedAnnotIds.map((annotationId) => {
    const xfdf = lastChanges.get(annotationId)?.xfdf ?? stored.get(annotationId) ?? '';
    return { annotationId, xfdf: PDFCore.generateDeleteXfdfCommand(xfdf, annotationId) };
  });
  for (const deletion of deletions) void changeOutbox.deliver(toOutgoingChange(deletion, viewer.documentId));
  viewer.mergeComments(deletions);
  onFormFieldValueChanged(annotations, { fields: clearedFields });
}

/**
 * Redacted content remains on the server until the new file is stored. Annotations that contain the same content are
 * deleted only then.
 */
export async function saveRedaction(annotations: SharedAnnotations, written: WrittenFile, removed: RedactedContent) {
  const { pages, viewer } = annotations;
  const document = documentToStore(viewer);
  const { documentId } = document;
  const writeAgain = async (rejected: WrittenFile) => {
    await awaitNewerPages(pages, rejected);
    const isCounted = rejected.pageRevision !== undefined;
    if (!isCounted && !viewer.current) return rejected;
    return pages.runExclusive(async () => {
      const { pageRevision } = viewer.document;
      const isNewer = (!isCounted || pageRevision !== rejected.pageRevision) && !pages.isOutdated;
      const path = isNewer ? await viewer.current?.saveDocument() : undefined;
      if (!path) throw new Error('The pages here are not those of the service');
      return { path, pageRevision };
    });
  };
  try {
    if (pages.isOutdated) {
      await discardFile(written.path);
      throw new Error('Another user has stored new content');
    }
    const authors = removed.deletedAnnotIds.map(authorOf);
    const { clearedFields, deletedAnnotIds, redactedAreas } = removed;
    const redactedIds = [...deletedAnnotIds, ...clearedFields.map(({ fieldName }) => fieldName)];
    const pageChange = { type: StoredFile.NEW_CONTENT, deletedAnnotIds: redactedIds, redactedAreas };
    const storing = { document, pageChange, maxAttempts: 3, writeAgain };
    const outcome = await withSavingOverlay(pages, () => storeFile(pages, written, storing));
    if (outcome !== 'done') throw new Error(`The redacted file was not stored: ${outcome}`);
    if (written.pageRevision === undefined) deleteRedacted(annotations, removed);
    for (const author of authors) notifyAuthor(author, AnnotationEvent.DELETE, { ...document, _id: documentId });
    // After closing, the revision is no longer up to date.
    const { pageRevision } = viewer.current ? viewer.document : {};
    socket.emit(SocketEvent.UPDATE_TEXT_CONTENT, { documentId, pageRevision });
  } catch (error) {
    showSaveError(error, 'The redacted document could not be saved. Others still see what you removed.');
    // Show the content again, so that the user sees that it still exists and can redact it once more.
    if (viewer.current) void reopenDocument(viewer);
  }
}
