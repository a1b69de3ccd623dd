/*
 * Takes a freshly drawn annotation from the viewer to a sent comment, a removed annotation or a
 * stored draft. All three start from the same command string, `drawn`; without an id in it,
 * sending and discarding do nothing. Sending asks the viewer for the annotation's present page,
 * writes the text into the command and hands it to `useSendComment`, which imports and emits it.
 */
import { useContext } from 'react';
import { serviceClock } from '@/platform/basics/serviceClock';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setTriggerShowRequestPermissionNoti } from '@/state/app/appSlice';
import { getAccessToken, getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { showCopyDialog } from '@/ui/dialogs/showCopyDialog';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { commentDrafts } from './commentDrafts';
import { getMentionEmail, getMentionIdByMentionEmail } from './mentions';
import { useSendComment } from './useSendComment';

/** Sends the comment that the user has just drawn once it has a text, or removes it. */
export function useCreateComment() {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();
  const send = useSendComment();
  const user = useAppSelector(getCurrentUser);
  const accessToken = useAppSelector(getAccessToken);
  const { _id: documentId = '', ownerId } = viewer.document;
  const drawn = viewer.annotation?.xfdfCommand ?? '';
  const annotationId = PDFCore.getAttributeFromXfdf(drawn, 'name');

  const emailOwner = (comment: string) => {
    // Nothing is emitted without an access token, and owners aren't told about their own comments.
    if (!accessToken || ownerId === user._id) return;
    socket.emit(SocketEvent.SEND_EMAIL_COMMENT_DOC, {
      commenter: { name: user.name || 'Guest', id: user._id },
      documentId,
      time: new Date(serviceClock.now()),
      comment,
      annotationId,
    });
  };

  /** Resolves to the comment with its current page number, which may have changed. Empty if the comment was deleted. */
  const currentCommand = async () => {
    const present = await viewer.exportAnnotations({ annotList: [{ id: annotationId, pageNumber: 1 }] });
    const page = PDFCore.getAttributeFromXfdf(present ?? '', 'page');
    // Without a page the result is falsy, which `sendComment` takes as a deleted annotation.
    return page && PDFCore.setAttributeForCommentNode(drawn, 'page', page);
  };

  const sendComment = async (comment: string, signal: AbortSignal) => {
    if (!annotationId) return;
    const command = await currentCommand();
    // Comes before the check for a deleted annotation, so that an aborted call doesn't open the
    // copy dialog either. Aborting later than this no longer stops the comment.
    if (signal.aborted) return;
    // There is nothing left to attach the text to, so the user gets it for copying.
    if (!command) {
      showCopyDialog(plainComment(comment));
      return;
    }
    const mentionedEmails = getMentionEmail(comment, viewer.suggestions);
    const mentionedIds = getMentionIdByMentionEmail(mentionedEmails, viewer.suggestions);
    if (mentionedIds.length > 0) dispatch(setTriggerShowRequestPermissionNoti(true));

    // Built on `command`, because the page in `drawn` may be outdated.
    const xfdf = PDFCore.addContentToXfdf(comment, command, AnnotationEvent.ADD);
    const written = { annotationId, xfdf, action: AnnotationEvent.ADD, text: comment, commentAuthor: user.email };
    // Resolves without waiting for the server's answer. The email depends on acceptance, the
    // tracking event below doesn't.
    await send({ ...written, onAccepted: () => emailOwner(comment) });
    void TrackingEvent.logEvent(TRACKING_EVENT.COMMENT_CREATED, {
      TavixFileId: documentId,
      TavixUserIdMentionee: JSON.stringify(mentionedIds),
    });
  };

  const discardComment = () => {
    if (!annotationId) return;
    // The attribute counts pages from 0, the viewer's number starts at 1: "2" removes the
    // annotation from page 3. A value that can't be parsed counts as 0, which gives page 1.
    const pageIndex = Number.parseInt(PDFCore.getAttributeFromXfdf(drawn, 'page'), 10) || 0;
    void viewer.removeAnnotation(annotationId, pageIndex + 1, false);
  };

  const saveDraft = (text: string) => {
    const { changesSince, pageRevision } = viewer.annotation ?? {};
    commentDrafts.save(documentId, { xfdfCommand: drawn, text, pageRevision, changesSince });
  };

  return { user, written: viewer.annotation?.text, sendComment, discardComment, saveDraft };
}
