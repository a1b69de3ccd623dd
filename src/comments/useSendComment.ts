import { useContext } from 'react';
import { Crashlog } from '@/services/crashlog';
import { handleError } from '@/services/handleError';
import { useAppDispatch } from '@/state/storeHooks';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { type AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { getMentionEmail, getNewMentionEmail } from './mentions';

interface CommentToSend extends AnnotationItem {
  action: (typeof AnnotationEvent)[keyof typeof AnnotationEvent];
  /** What was typed. */
  text: string;
  /** What stood there before: whoever it mentions knows of it. */
  textBefore?: string;
  /** Who is answered. */
  commentAuthor?: string;
  /** For what may follow only when the service has the comment. */
  onAccepted?: () => void;
}

/** Puts what somebody wrote into the document, and sends it to everybody and to the panels. */
export function useSendComment() {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();

  return async (written: CommentToSend) => {
    const { annotationId, xfdf, action, text, textBefore = '', commentAuthor = '', onAccepted } = written;
    let xfdfCommand = xfdf;
    if (viewerPlatform.hasUndoStore) {
      // Without it the comment can't be undone, which is no reason to lose it.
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
        content: removeHTMLTag(text),
        commentAuthor,
      },
      newlyMentioned: getNewMentionEmail(text, textBefore, viewer.suggestions),
    });
    dispatch(mergeCommentsObject({ annotations: [{ annotationId, xfdf: xfdfCommand }] }));
    void accepted.then((isAccepted) => isAccepted && onAccepted?.());
  };
}
