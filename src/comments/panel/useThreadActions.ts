/*
 * Provides the resolve, edit and delete commands of a thread. Each first checks whether the user
 * may do it and stops if not. Resolving and deleting go through the viewer, while editing only
 * switches the panel's mode and leaves the sending to the reply editor. Deleting has two routes,
 * because on some platforms a reply has to be removed from the undo store, announced and merged
 * into the state step by step.
 */
import { useContext } from 'react';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { handleError } from '@/services/errors/handleError';
import { isEmailAddress } from '@/services/texts/textHelpers';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { ImageAssets } from '@/ui/images/imageAssets';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { replyDrafts } from '../commentDrafts';
import { isTooLongToEdit } from '../commentMarkup';
import { ModalCommentMode } from './panelModes';
import type { ThreadsPanel } from './useThreadsPanel';

/** Lets the user see how the thread changes before the toast appears. */
const TOAST_DELAY_MS = 450;

/**
 * Deleting an entry with one of these subjects is announced as a comment change, any other as a
 * removal.
 */
const commentSubjects = ['Comment', 'Sticky Note'];

export function useThreadActions({ changeMode, editObject }: Pick<ThreadsPanel, 'changeMode' | 'editObject'>) {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();
  const { email: userEmail } = useAppSelector(getCurrentUser);
  const { _id: documentId = '', service = '' } = viewer.document;

  const toggleResolve = async (root: AnnotationDetail) => {
    if (!root.xfdf || !viewer.checkCanComment()) return;
    // Fixed before the call, so that the toast and its undo refer to what was done here, even if
    // the thread changes afterwards.
    const isResolved = !root.isComplete;
    const startedAt = performance.now();
    if (!(await viewer.toggleResolveComment(root, isResolved))) return;
    // The time the viewer needed counts towards the delay. After 200 ms the toast waits another
    // 250 ms. After 600 ms the result is -150, which setTimeout treats as no delay.
    setTimeout(
      () =>
        ToastService.success({
          msg: isResolved ? 'Comment Resolved' : 'Comment Reopened',
          useUndo: true,
          // Passes the opposite of the direction just applied, and shows no further toast.
          onUndo: () => void viewer.toggleResolveComment(root, !isResolved),
        }),
      TOAST_DELAY_MS - (performance.now() - startedAt),
    );
  };

  const startEditing = async (entry: AnnotationDetail) => {
    // Clear the selection in the document, because its menu would appear behind the editor.
    await viewer.selectAnnotation('', 0);
    changeMode(ModalCommentMode.Edit, entry);
  };

  const edit = (entry: AnnotationDetail) => {
    if (!viewer.checkCanComment()) return;
    // Checked before the question below, so that nobody confirms an edit that can't be made.
    if (isTooLongToEdit(entry.commentContent)) {
      ToastService.error({ msg: 'This comment is too long to be edited' });
      return;
    }
    // An author that isn't an email address, such as 'Guest', can't be told apart from this user,
    // so no confirmation is asked for. The same holds for every entry when the document's service
    // name starts with 'device'.
    const isOwn = !isEmailAddress(entry.email) || entry.email === userEmail || service.startsWith('device');
    if (isOwn) {
      void startEditing(entry);
      return;
    }
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: 'Edit annotation',
      content: 'You are about to edit an annotation made by another user. Do you want to proceed?',
      labelButtonYes: 'Confirm',
      labelButtonNo: 'Cancel',
      onPressYes: () => void startEditing(entry),
    });
  };

  /**
   * For platforms where replies only exist in the viewer's undo store. The viewer sends no event when one is deleted
   * there, so it is emitted here.
   */
  const removeReply = async ({ annotationId, subject = '', xfdf }: AnnotationDetail) => {
    const xfdfCommand = PDFCore.generateDeleteXfdfCommand(xfdf, annotationId);
    // Awaited, so that the undo store has the deletion before it is announced and merged into the
    // state.
    await viewer.saveUndoRedoValue(xfdfCommand, AnnotationEvent.DELETE, annotationId);
    const { COMMENT, REMOVAL } = DocumentAnnotationTypeEnum;
    void viewer.emitAnnotation({
      annotationType: commentSubjects.includes(subject) ? COMMENT : REMOVAL,
      comment: { content: '', commentAuthor: PDFCore.getAuthorEmailFromXfdf(xfdf) },
      xfdfCommand,
      action: AnnotationEvent.DELETE,
    });
    // With no event from the viewer, the list learns of the deletion only through this merge.
    dispatch(mergeCommentsObject({ annotations: [{ annotationId, xfdf: xfdfCommand }] }));
  };

  const remove = async (entry: AnnotationDetail) => {
    const { annotationId, email = '', isReplyComment, pageNumber = 0 } = entry;
    if (!viewer.canChangeAnnotationOf(email)) {
      handleError({ error: new Error('Not allowed'), customMessage: 'Can not remove annotation!' });
      return;
    }
    // Leaving the editor saves its text as a draft, so this has to finish before the drafts are
    // discarded. In the opposite order, a draft for the deleted entry would remain.
    if (editObject?.annotationId === annotationId) await changeMode(ModalCommentMode.Normal);
    replyDrafts.discardEdits(documentId, annotationId);
    // Root entries take the viewer's route on every platform.
    if (isReplyComment && viewerPlatform.hasUndoStore) {
      await removeReply(entry);
    } else {
      // Entries count pages from 0 and this call counts from 1, so page 0 becomes 1. A missing
      // page number is treated as 0.
      await viewer.removeAnnotation(annotationId, pageNumber + 1);
    }
  };

  return { toggleResolve, edit, remove };
}
