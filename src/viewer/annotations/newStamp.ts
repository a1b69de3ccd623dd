/*
 * Gets the image of a stamp that was added or migrated in the viewer into the storage. For a new
 * stamp, the outbox first receives the change with the embedded image, and the upload as a
 * callback. A failed upload is repeated for as long as confirmRetryUpload agrees; if it declines,
 * the stamp is deleted. After an upload, an open viewer is given the URL, whereas with a closed
 * one the finished change is emitted from here. Migrated stamps bypass the outbox and are counted
 * as a batch.
 */
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { currentUserId } from '@/services/requests/currentUser';
import type { NewStamp } from '@/viewer-bridge/document-view/messages';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { parseXml, serializeXml } from '@/xfdf/xmlDocument';
import { changeOutbox, toOutgoingChange } from '../outbox/changeOutbox';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { addImageSignedUrls, confirmRetryUpload, StampImageService } from '../stamps/stampImageService';
import { emitAnnotation } from './annotationEmit';

/**
 * Returns the stamp's command with its image: the URL, or the image itself if it isn't uploaded yet. Needed if the
 * viewer was closed during the upload.
 */
function commandWithImage(xfdfCommand: XfdfCommand, url: string, remoteId?: string) {
  const document = parseXml(xfdfCommand);
  const element = document && PDFCore.getFirstAnnotationNodeFromXMLDoc(document);
  // Callers must handle undefined: onAddNewStamp then uploads without the outbox, and uploadImage
  // emits nothing.
  if (!document || !element) return undefined;
  PDFCore.setImageDataToAnnotationNode(document, element, url);
  // The existing custom data is spread first, so that its other entries survive. While the image
  // is still embedded, remoteId is undefined.
  PDFCore.setCustomDatasToAnnotationNode(element, { ...PDFCore.getCustomDatasFromAnnotationNode(element), remoteId });
  if (remoteId) PDFCore.setChangeDate(element, false);
  return { xfdfCommand: serializeXml(document), isSignature: PDFCore.isSignatureNode(element) };
}

/** Handles new image stamps on Android: uploads the image, then the viewer exports the stamp. */
function createNewStampHandler({ lastChanges, viewer }: SharedAnnotations) {
  // Shared by the calls of migrate, as each stamp arrives in an event of its own. With a total of
  // 3, the first two calls return early, and the third resets the count and finishes the upload.
  let finishedOfBatch = 0;

  const isUndone = ({ annotId: annotationId, xfdfCommand: xfdf }: NewStamp) =>
    lastChanges.hasNewer({ annotationId, xfdf });

  async function uploadImage(stamp: NewStamp & AtPageRevision) {
    const { documentId } = viewer;
    const uploaded = await StampImageService.compressAndUploadBase64Image(documentId, stamp.uriStampImage);
    const { remoteId, getSignedUrl } = uploaded;
    addImageSignedUrls(documentId, { [remoteId]: getSignedUrl });
    // The stamp may have been undone while its image was uploading; a newer change must not be
    // overwritten by the finished stamp. Migrated stamps go on regardless.
    if (!stamp.isMigrateData && isUndone(stamp)) return;
    if (viewer.current) {
      await viewer.current.setStampImageDataCustom(
        stamp.annotId,
        stamp.pageNumber,
        getSignedUrl,
        remoteId,
        stamp.xfdfCommand,
        stamp.uriStampImage,
        AnnotationEvent.ADD,
        stamp.migrateSignature,
        stamp.isMigrateData,
      );
      return;
    }
    const finished = commandWithImage(stamp.xfdfCommand, getSignedUrl, remoteId);
    if (!finished) return;
    const { SIGNATURE, STAMP } = DocumentAnnotationTypeEnum;
    const annotationType = finished.isSignature ? SIGNATURE : STAMP;
    const { xfdfCommand } = finished;
    const { isMigrateData, pageRevision } = stamp;
    const action = isMigrateData ? AnnotationEvent.MODIFY : AnnotationEvent.ADD;
    const change = { action, annotationType, xfdfCommand, imageRemoteId: remoteId, pageRevision };
    void emitAnnotation(change, viewer);
  }

  function finishUpload() {
    viewer.setBusy(false);
    Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.FINISH_ADD_NEW_IMAGE_STAMP_URL, eventInfo: '' });
  }

  async function migrate(stamp: NewStamp) {
    try {
      await uploadImage(stamp);
    } catch {
      viewer.setBusy(false);
    }
    // Failed stamps count too, otherwise the batch would never reach its total.
    finishedOfBatch += 1;
    if (finishedOfBatch < stamp.totalSignaturesMigrate) return;
    finishedOfBatch = 0;
    finishUpload();
  }

  async function uploadNew(stamp: NewStamp) {
    const { annotId: id, pageNumber } = stamp;
    // Read once before the first attempt, so that each retry prompt gets the user who was current
    // when the stamp was added.
    const ownerId = currentUserId();
    let isWanted = true;
    while (isWanted) {
      try {
        await uploadImage(stamp);
        finishUpload();
        return;
      } catch {
        finishUpload();
        // An undone stamp needs no retry, so the user isn't asked about it.
        if (isUndone(stamp)) return;
        isWanted = await confirmRetryUpload(ownerId);
      }
    }
    // Reached only if the retry was declined: the stamp has no stored image and is removed from
    // the viewer.
    await viewer.current?.deleteAnnotations([{ id, pageNumber }]);
  }

  return async function onAddNewStamp(stamp: NewStamp & AtPageRevision): Promise<void> {
    if (stamp.isMigrateData) return migrate(stamp);
    const { annotId: annotationId, pageRevision, uriStampImage, xfdfCommand } = stamp;
    // No remoteId is passed yet, so this version carries the image itself.
    const embedded = commandWithImage(xfdfCommand, uriStampImage);
    if (!embedded) return uploadNew(stamp);
    const change = toOutgoingChange({ annotationId, xfdf: embedded.xfdfCommand }, viewer.documentId);
    await changeOutbox.keepDuringUpload({ ...change, pageRevision }, () => uploadNew(stamp));
  };
}

export const newStamps: CreateViewerFeature = ({ annotations }) => ({
  eventHandlers: { onAddNewStamp: createNewStampHandler(annotations) },
});
