import { useContext } from 'react';
import { Crashlog } from '@/services/errors/crashlog';
import { handleError } from '@/services/errors/handleError';
import { useAppDispatch } from '@/state/storeHooks';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { type AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { getMentionEmail, getNewMentionEmail } from './mentions';

interface CommentToSend extends AnnotationItem {
  action: (typeof AnnotationEvent)[keyof typeof AnnotationEvent];
  text: string;
  /** Text before the edit. People who were already mentioned aren't notified again. */
  textBefore?: string;
  /** Author of the comment that starts the thread. */
  commentAuthor?: string;
  /** Called once the server has accepted the comment. */
  onAccepted?: () => void;
}

/** Adds a comment to the document, sends it to the other users, and shows it in the comments panel. */
export function useSendComment() {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();

  return async (written: CommentToSend) => {
    const { annotationId, xfdf, action, text, textBefore = '', commentAuthor = '', onAccepted } = written;
    let xfdfCommand = xfdf;
    if (viewerPlatform.hasUndoStore) {
      // If this fails, the comment can't be undone, but it is still sent.
      await viewer.saveUndoRedoValue(xfdf, action).catch(Crashlog.reportError);
      xfdfCommand = PDFCore.formatDataAfterAddToViewer(xfdf);
    }
    viewer
      .importAnnotationCommand(xfdfCommand)
      .catch((error) => handleError({ error, customMessage: 'Failed to import annotation command!' }));
    const accepted = viewer.emitAnnotation({
      annotationType: DocumentAnnotationTypeEnum.COMMENT,
      action,
      xfdfCommand,
      comment: {
        mentionedEmails: getMentionEmail(text, viewer.suggestions),
        content: plainComment(text),
        commentAuthor,
      },
      newlyMentioned: getNewMentionEmail(text, textBefore, viewer.suggestions),
    });
    dispatch(mergeCommentsObject({ annotations: [{ annotationId, xfdf: xfdfCommand }] }));
    void accepted.then((isAccepted) => isAccepted && onAccepted?.());
  };
}
