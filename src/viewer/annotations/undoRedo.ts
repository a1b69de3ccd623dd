/*
 * Passes undo and redo steps of the viewer on to the server and the comment maps. A step is either
 * a removal or the return of an earlier version. If the change that is being reversed still waits
 * in the outbox, it is withdrawn and just the maps are updated. In other cases, publish records
 * the version as the last change, emits it and merges it into the maps. Documents on the device
 * collect their changes in their own edits instead of the outbox.
 */
import { isOnDevice } from '@/state/document/documentEnums';
import type { UndoRedoStep } from '@/viewer-bridge/document-view/messages';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import {
  AnnotationEvent,
  AnnotationNodeName,
  DocumentAnnotationTypeEnum,
  DocumentEventNames,
} from '@/xfdf/xfdfVocabulary';
import { changeOutbox } from '../outbox/changeOutbox';
import { editsOf } from '../outbox/deviceEdits';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import { signedInUser } from '../session/signedInUser';
import type { CreateViewerFeature } from '../session/viewerFeature';

type Step = UndoRedoStep & AtPageRevision;

function emit(viewer: OpenViewer, xfdf: XfdfCommand, { isUndo, pageRevision }: Step) {
  const { document } = viewer;
  const elementName = PDFCore.getAnnotationNameTag(xfdf);
  const annotationAction = PDFCore.getActionFromXfdf(xfdf, elementName);
  const { FREE_HAND, COMMENT } = DocumentAnnotationTypeEnum;
  if (isOnDevice(document)) {
    editsOf(viewer).addChange({ action: annotationAction, xfdfCommand: xfdf });
    return;
  }
  // A command can hold several annotations. Each gets its own change, and each change carries the
  // whole command.
  for (const { annotationId } of PDFCore.parseXfdf(xfdf, annotationAction)) {
    const change = {
      roomId: document._id,
      annotationAction,
      annotationType: elementName === AnnotationNodeName.FreeHand ? FREE_HAND : COMMENT,
      userId: signedInUser()._id ?? '',
      email: signedInUser().email,
      xfdf,
      annotationId,
      comment: { commentInteractionEvent: PDFCore.isReplyXfdf(xfdf) && DocumentEventNames.COMMENT_REPLIED },
      pageRevision,
    };
    void changeOutbox.deliver(change, isUndo);
  }
}

function publish({ lastChanges, viewer }: SharedAnnotations, step: Step, xfdf: XfdfCommand) {
  const { annotationId } = step;
  lastChanges.record(annotationId, xfdf, true);
  emit(viewer, xfdf, step);
  viewer.mergeComments([{ annotationId, xfdf }]);
}

/**
 * Discards an undone change of an annotation or form field if it was never sent. The earlier version needn't be sent
 * then, and would overwrite what other users have changed since. Returns false if the server may have the change.
 */
export function withdrawChange({ lastChanges, withdrawnIds }: SharedAnnotations, annotationId: string) {
  // On false, nothing has been altered here, and the caller still has to publish its version.
  if (!changeOutbox.withdraw(annotationId)) return false;
  // The record describes a change that no longer exists, so it must not count as the annotation's
  // last one.
  lastChanges.forget(annotationId);
  withdrawnIds.add(annotationId);
  return true;
}

/** Publishes an earlier version of an annotation. */
function publishRestored(annotations: SharedAnnotations, step: Step) {
  const { action, annotationId, isUndo, xfdf } = step;
  // An undo, or an 'add' in either direction, can cancel out a change that wasn't sent yet. A
  // redone 'modify' can't, so it is published.
  const isReversal = isUndo || action === AnnotationEvent.ADD;
  // The order of the checks matters: withdrawChange discards the waiting change as it answers, so
  // it must not run for a step that isn't a reversal.
  if (!isReversal || !withdrawChange(annotations, annotationId)) return publish(annotations, step, xfdf);
  annotations.viewer.mergeComments([{ annotationId, xfdf }]);
}

/**
 * Deletes a comment or reply whose creation was undone. For other annotations, the viewer itself reports the deletion.
 */
async function publishRemoval(annotations: SharedAnnotations, step: Step) {
  const { annotationId, xfdf } = step;
  const removal = PDFCore.generateDeleteXfdfCommand(xfdf, annotationId);
  if (!PDFCore.isReplyXfdf(xfdf)) {
    // Only comments get past this line, and only with an open viewer. Replies skip this block and
    // are published without a viewer.
    if (!PDFCore.isCommentAnnotation(xfdf) || !annotations.viewer.current) return;
    // The viewer isn't the source of this deletion, so the comment has to be removed there too,
    // before the others hear of it.
    await annotations.viewer.current.importAnnotationCommand([PDFCore.formatDataAfterAddToViewer(removal)]);
  }
  publish(annotations, step, removal);
}

/** Sends an undone or redone change to the server. */
export async function handleDataUndoRedoCenter(annotations: SharedAnnotations, step: Step) {
  const { xfdf, action, isDeleteAnnot } = step;
  if (!xfdf) return;
  const isRemoval = PDFCore.isDeleteXfdfCommand(xfdf);
  if (isDeleteAnnot) {
    // The deletion is generated from the annotation's own xfdf. A step that already holds a delete
    // command is ignored.
    if (!isRemoval) await publishRemoval(annotations, step);
  } else if (action === AnnotationEvent.DELETE) {
    // Conversely, a 'delete' action counts only if its xfdf is a delete command; an annotation's
    // content must not be published as its removal.
    if (isRemoval) publish(annotations, step, xfdf);
  } else if (['add', 'modify'].includes(action)) publishRestored(annotations, step);
}

export const undoRedo: CreateViewerFeature = ({ annotations }) => ({
  eventHandlers: { handleDataUndoRedoCenter: (step) => void handleDataUndoRedoCenter(annotations, step) },
});
