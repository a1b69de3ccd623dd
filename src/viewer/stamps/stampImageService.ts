/*
 * Moves images that are embedded in stamps to the storage and puts their URLs into the XFDF
 * commands. Conversions and plain uploads share one queue and are bound to the user who asked for
 * them. A conversion parses the command, reuses a known URL or uploads the image, updates the
 * viewer and returns the rewritten command; after a failure the user chooses between another
 * attempt and giving up. Imports bypass the queue, since they only exchange URLs and collect those
 * that the document doesn't have yet.
 */
import { ERROR_MIMETYPE_UNAVAILABLE } from '@/platform/settings/configuration';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { delay } from '@/services/requestHelpers';
import { currentUserId, runAsUser } from '@/services/requests/currentUser';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailImageSignedUrls } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { ImageAssets } from '@/ui/images/imageAssets';
import { webOrigin } from '@/viewer-bridge/document-view/webOrigin';
import type { AnnotationCustomData, StampInfo, XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { allByName, firstByName, parseXml, serializeXml, type XmlDocument, type XmlElement } from '@/xfdf/xmlDocument';
import type { OpenViewer } from '../session/OpenViewer';
import { uploadDataUrlImage } from './imageUpload';
import { QueueService, QueueTaskTag } from './queueService';

const RETRY_DELAY_MS = 1000;

export const addImageSignedUrls = (documentId: string, imageSignedUrls: Record<string, string>) =>
  dispatch(setDocumentDetailImageSignedUrls({ documentId, imageSignedUrls }));

/** Runs `work` in the upload queue, unless its user has left by then. */
function queued<Result>(
  ownerId: string,
  work: () => Promise<Result>,
  tag: QueueTaskTag,
  priority?: number,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const handler = (done: () => void) => {
      // `resolve` and `reject` are both passed to `then`, so `finally` runs `done` after an error,
      // too. Otherwise one failed upload would block the queue.
      runAsUser(ownerId, work).then(resolve, reject).finally(done);
    };
    QueueService.defaultInstance.addTask({ tag, handler }, priority);
  });
}

/**
 * Resolves to false if no prompt can be shown, so that the upload queue isn't blocked. Rejects if the user has left: the
 * image is then sent when they return.
 */
export const confirmRetryUpload = (ownerId: string) =>
  runAsUser(ownerId, () =>
    ConfirmModalService.isConfirmed({
      image: ImageAssets.TOAST_ERROR,
      title: 'Image upload failed',
      content: 'Unspecified error. Please try again',
      labelButtonYes: 'Retry',
      labelButtonNo: 'Cancel',
      onPressNo: () => {},
    }),
  );

interface StampConversion {
  documentId: string;
  xfdfCommand: XfdfCommand;
  /**
   * Also the name of the XML element in which `readStamp` looks for the stamp, so it must fit the
   * command.
   */
  action: string;
  /** Undefined when the edits of an uploaded file are replayed. */
  viewer?: OpenViewer;
}

export interface StampConversionResult {
  newXfdfCommand: XfdfCommand;
  imageRemoteId: string;
}

/** True if the command adds or changes a stamp that contains its image instead of a URL. */
export function hasEmbeddedImage({ xfdfCommand, action }: Pick<StampConversion, 'xfdfCommand' | 'action'>) {
  if (action !== AnnotationEvent.ADD && action !== AnnotationEvent.MODIFY) return false;
  const element = PDFCore.getAnnotationNodeFromXfdfCommand(xfdfCommand, action);
  if (!element || element.tagName !== AnnotationNodeName.Stamp) return false;
  // Stamps of other programs may have their image only in the PDF file.
  return PDFCore.getStampInfoFromAnnotationNode(element)?.imageData.startsWith('data:') ?? false;
}

/**
 * `element` is a node of `document`, so changes to it appear when the document is serialized.
 */
interface Stamp {
  document: XmlDocument;
  element: XmlElement;
  info: StampInfo;
}

/**
 * Throws if the command holds no readable stamp under its action. Each attempt parses the command
 * again, so changes made to the XML by a failed attempt are not carried over.
 */
function readStamp({ xfdfCommand, action }: StampConversion): Stamp {
  const document = parseXml(xfdfCommand);
  const holder = document && firstByName(document, action);
  const element = holder && firstByName(holder, AnnotationNodeName.Stamp);
  if (!document || !element || !PDFCore.isStampXfdfCommand(xfdfCommand, action)) {
    throw new Error('This xfdf command is not stamp image annotation');
  }
  const info = PDFCore.getStampInfoFromAnnotationNode(element);
  if (!info) throw new Error('Cannot retrieve stamp info from xfdf');
  PDFCore.makeSureStampTypeAvailable(element);
  return { document, element, info };
}

/**
 * Changes the parsed XML in place. `customData` must contain `remoteId`, because `String` would
 * turn a missing id into the text "undefined".
 */
function rewritten({ document, element }: Stamp, customData: AnnotationCustomData, url: string) {
  PDFCore.setCustomDatasToAnnotationNode(element, customData);
  PDFCore.setImageDataToAnnotationNode(document, element, url);
  return { newXfdfCommand: serializeXml(document), imageRemoteId: String(customData.remoteId) };
}

/**
 * The stamp can't be selected while its image is uploaded. `convert` makes it selectable again,
 * whatever the result.
 */
async function uploadImage({ documentId, viewer }: StampConversion, stamp: Stamp): Promise<StampConversionResult> {
  const { annotId, pageNumber, imageData, customDatas } = stamp.info;
  // The stamp info counts pages from 0 and the viewer from 1, so `pageNumber` 0 is page 1.
  const page = pageNumber + 1;
  await viewer?.current?.setAnnotationSelectable(annotId, false);
  await viewer?.current?.setStampImageAsLoadingConvenient(annotId, page);

  const { remoteId, getSignedUrl } = await uploadDataUrlImage(documentId, imageData);
  addImageSignedUrls(documentId, { [remoteId]: getSignedUrl });

  // The new id comes last, so it replaces an id whose URL wasn't known.
  const customData = { ...customDatas, remoteId };
  void viewer?.current?.setStampImageData(annotId, page, getSignedUrl);
  await viewer?.current?.setAnnotationCustomData(annotId, page, customData as Record<string, string>);
  return rewritten(stamp, customData, getSignedUrl);
}

async function convertOnce(conversion: StampConversion, stamp: Stamp): Promise<StampConversionResult> {
  const { annotId, pageNumber, customDatas } = stamp.info;
  const { viewer } = conversion;
  // The viewer is asked only if the command has no id of its own.
  const remoteId =
    customDatas.remoteId || (await viewer?.current?.getCustomDataForAnnotation(annotId, pageNumber + 1, 'remoteId'));
  // An id alone isn't enough. Without a known URL, or without a viewer, the image is uploaded and
  // gets a new id.
  const known = remoteId && viewer?.document.imageSignedUrls?.[remoteId];
  if (known) return rewritten(stamp, { ...customDatas, remoteId }, known);
  return uploadImage(conversion, stamp);
}

/** Deletes a new stamp. An existing one gets its previous image back. */
async function giveUp({ action, viewer }: StampConversion, { annotId: id, pageNumber, imageData }: StampInfo) {
  const page = pageNumber + 1;
  if (action === AnnotationEvent.ADD) await viewer?.current?.deleteAnnotations([{ id, pageNumber: page }]);
  else await viewer?.current?.setStampImageData(id, page, imageData);
}

/** Uploads a stamp's image and replaces it with a URL. If that fails, the user can retry. */
async function convert(conversion: StampConversion, ownerId: string): Promise<StampConversionResult> {
  const { viewer } = conversion;
  // Declared outside the loop for `giveUp` and the `finally` block. It stays undefined if the
  // command couldn't be read, and then neither of them touches the viewer.
  let info: StampInfo | undefined;
  try {
    // Ends when a conversion succeeds or an error leaves the loop. Each retry starts again from
    // the original command.
    while (true) {
      try {
        const stamp = readStamp(conversion);
        info = stamp.info;
        return await convertOnce(conversion, stamp);
      } catch (error) {
        // Another attempt would find the same type in the same data.
        if ((error as Error).name === ERROR_MIMETYPE_UNAVAILABLE) throw error;
        await delay(RETRY_DELAY_MS);
        // The queue waits for the answer, because this runs inside a task. If the user has left,
        // the call rejects and `giveUp` is skipped, so the stamp is neither deleted nor reset.
        if (await confirmRetryUpload(ownerId)) continue;
        if (info) await giveUp(conversion, info);
        throw new Error('Image upload failed');
      }
    }
  } finally {
    if (info) await viewer?.current?.setAnnotationSelectable(info.annotId, true);
  }
}

/**
 * Updates the image URLs of stamps that are about to be imported. Ignores URLs outside our storage, with which the
 * author of a stamp could see who opens the document.
 */
function transformXfdfCommandsBeforeImport(
  commands: XfdfCommand[],
  { _id: documentId = '', imageSignedUrls, signedUrl = '' }: DocumentDetail,
): XfdfCommand[] {
  // Only origins are compared, since the URLs of two images in the same storage differ in their
  // paths.
  const storage = [signedUrl, ...Object.values(imageSignedUrls ?? {})].map(webOrigin);
  const found: Record<string, string> = {};
  for (const { index, xfdfCommand } of PDFCore.xfdfCommandsThatContainStamp(commands)) {
    const document = parseXml(xfdfCommand) as XmlDocument;
    for (const element of allByName(document, AnnotationNodeName.Stamp)) {
      const info = PDFCore.getStampInfoFromAnnotationNode(element);
      const remoteId = info?.customDatas.remoteId;
      if (!info || !remoteId) continue;
      const url = imageSignedUrls?.[remoteId];
      const origin = webOrigin(info.imageData);
      // The document's URL takes precedence, because a signed URL in a stored command may have
      // expired.
      if (url) PDFCore.setImageDataToAnnotationNode(document, element, url);
      else if (origin && storage.includes(origin)) found[remoteId] = info.imageData;
    }
    // Replaces the command in the caller's array, so the order and number of commands stay the
    // same.
    commands[index] = serializeXml(document);
  }
  // All collected URLs go to the store in one update, and without any there is no update.
  if (Object.keys(found).length > 0) addImageSignedUrls(documentId, found);
  return commands;
}

export const StampImageService = {
  transformXfdfCommandsBeforeImport,

  /** By default, uploads continue after the document was closed. */
  convertXFDFStampImageFromBase64ToUrl: (
    conversion: StampConversion,
    priority?: number,
    tag: QueueTaskTag = QueueTaskTag.OWN_IMAGE,
  ) => {
    // Read now and not when the task starts, because another user may have signed in by then.
    const ownerId = currentUserId();
    return queued(ownerId, () => convert(conversion, ownerId), tag, priority);
  },

  // Offers no retry: a failed upload rejects, and the caller has to handle it.
  compressAndUploadBase64Image: (documentId: string, dataUrl: string, isSignature = false, priority?: number) =>
    queued(
      currentUserId(),
      () => uploadDataUrlImage(documentId, dataUrl, isSignature),
      QueueTaskTag.OWN_IMAGE,
      priority,
    ),
};
