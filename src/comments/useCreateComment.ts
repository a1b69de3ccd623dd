import { useContext } from 'react';
import { Crashlog } from '@/services/crashlog';
import { handleError } from '@/services/handleError';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { setTriggerShowRequestPermissionNoti } from '@/state/app/appSlice';
import { getAccessToken, getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { viewerRoad } from '@/viewer-bridge/viewerRoad';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { getMentionEmail, getMentionIdByMentionEmail } from './mentions';

/** Sends the comment that was drawn last once it has a text, or takes it away again. */
export function useCreateComment() {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);
  const accessToken = useAppSelector(getAccessToken);
  const { _id: documentId = '', ownerId } = useAppSelector(getDocumentDetailState);
  const drawn = viewer.annotation?.xfdfCommand ?? '';
  const annotationId = PDFCore.getAttributeFromXfdf(drawn, 'name');

  /** The form in which the viewer and everybody else get it. */
  const prepare = async (xfdfCommand: XfdfCommand) => {
    if (!viewerRoad.hasUndoStore) return xfdfCommand;
    // Without it the comment can't be undone, which is no reason to lose it.
    await viewer.saveUndoRedoValue(xfdfCommand, AnnotationEvent.ADD).catch(Crashlog.reportError);
    return PDFCore.formatDataAfterAddToViewer(xfdfCommand);
  };

  const tellOwner = (comment: string) => {
    if (!accessToken || ownerId === user._id) return;
    socket.emit(SocketEvent.SEND_EMAIL_COMMENT_DOC, {
      commenter: { name: user.name || 'Guest', id: user._id },
      documentId,
      time: new Date(),
      comment,
      annotationId,
    });
  };

  const sendComment = async (comment: string) => {
    if (!annotationId) return;
    const mentionedEmails = getMentionEmail(comment, viewer.suggestions);
    const mentionedIds = getMentionIdByMentionEmail(mentionedEmails, viewer.suggestions);
    if (mentionedIds.length > 0) dispatch(setTriggerShowRequestPermissionNoti(true));

    const xfdfCommand = await prepare(PDFCore.addContentToXfdf(comment, drawn, AnnotationEvent.ADD));
    viewer
      .importAnnotationCommand(xfdfCommand)
      .catch((error) => handleError({ error, customMessage: 'Failed to import annotation command!' }));
    viewer.emitAnnotation({
      annotationType: DocumentAnnotationTypeEnum.COMMENT,
      action: AnnotationEvent.ADD,
      xfdfCommand,
      comment: { mentionedEmails, content: removeHTMLTag(comment), commentAuthor: user.email },
    });
    tellOwner(comment);
    dispatch(mergeCommentsObject({ annotations: [{ annotationId, xfdf: xfdfCommand }] }));
    void TrackingEvent.logEvent(TRACKING_EVENT.COMMENT_CREATED, {
      TavixFileId: documentId,
      TavixUserIdMentionee: JSON.stringify(mentionedIds),
    });
  };

  const dropComment = () => {
    if (!annotationId) return;
    const pageIndex = Number.parseInt(PDFCore.getAttributeFromXfdf(drawn, 'page'), 10) || 0;
    void viewer.removeAnnotation(annotationId, pageIndex + 1, false);
  };

  return { user, sendComment, dropComment };
}
