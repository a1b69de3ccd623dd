/*
 * Turns the text of the reply editor into XFDF commands and sends them, either as a new reply or
 * as a change to an existing entry. Starting a reply switches the panel to writing, submitting
 * picks the kind of command from the panel's mode, and ending clears the editor handle and the
 * draft before the panel returns to normal. Participants are emailed only for new replies, from
 * the callback for an accepted one.
 */
import { useContext } from 'react';
import { serviceClock } from '@/platform/basics/serviceClock';
import { ToastService } from '@/services/dialogs/toastService';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { isEmailAddress } from '@/services/texts/textHelpers';
import { setTriggerShowRequestPermissionNoti } from '@/state/app/appSlice';
import { getAccessToken, getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { showCopyDialog } from '@/ui/dialogs/showCopyDialog';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { AnnotationDetail, XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { replyDrafts } from '../commentDrafts';
import { useSendComment } from '../useSendComment';
import { ModalCommentMode } from './panelModes';
import type { ThreadsPanel } from './useThreadsPanel';

/** Sends new replies to a thread, and changes to its entries. */
export function useReply(panel: ThreadsPanel, thread: AnnotationDetail | undefined) {
  const viewer = useContext(ViewerContext);
  const dispatch = useAppDispatch();
  const send = useSendComment();
  const user = useAppSelector(getCurrentUser);
  const accessToken = useAppSelector(getAccessToken);
  const { _id: documentId = '' } = viewer.document;
  const { changeMode, editObject, isTargetDeleted, mode } = panel;

  /** Asks the server to email everyone who has written in the thread. */
  const emailParticipants = ({ annotationId, email: author = '', replyLists }: AnnotationDetail, text: string) => {
    // Nothing is sent without an access token, or when the user answers a thread that they
    // started.
    if (!accessToken || author === user.email) return;
    // Serves as the time of the new reply and also stands in for earlier replies that have no
    // date.
    const time = new Date(serviceClock.now());
    const replies = Object.values(replyLists);
    // Keeps valid addresses other than the user's own. With a root by A and replies by B, A and
    // the user, this gives A, B, A, which the Set below reduces to A and B.
    const writers = [author, ...replies.map(({ email = '' }) => email)].filter(
      (email) => isEmailAddress(email) && email !== user.email,
    );
    // Comments from other programs may have no email address.
    if (writers.length === 0) return;
    // Returning an empty array from flatMap drops replies without an author or text, such as those
    // that only record resolving.
    socket.emit(SocketEvent.SEND_EMAIL_REPLY_COMMENT, {
      commenter: { name: user.name, id: user._id },
      documentId,
      time,
      comment: text,
      annotationId,
      ownerComment: author,
      commenterEmails: [...new Set(writers)],
      annotation: {
        comments: replies.flatMap(({ commentContent: content, date, email }) =>
          email && content ? { email, time: date ?? time, content } : [],
        ),
      },
      replyContent: text,
    });
  };

  // Does nothing for an open thread. The XFDF is passed separately because the thread's own may be
  // missing.
  const reopen = ({ annotationId, isComplete }: AnnotationDetail, xfdf: XfdfCommand) => {
    if (isComplete) void viewer.toggleResolveComment({ annotationId, xfdf }, false);
  };

  const post = async (root: AnnotationDetail, rootXfdf: XfdfCommand, text: string) => {
    const action = AnnotationEvent.ADD;
    const xfdf = PDFCore.createReplyXfdf(rootXfdf, text, root.annotationId, action);
    // The id is created along with the reply, so it is read back from the command. Without one,
    // post returns false before anything is reopened or sent, and the editor stays open.
    const annotationId = xfdf && PDFCore.getAnnotationIdFromXfdf(xfdf, action, AnnotationNodeName.Comment);
    if (!annotationId) return false;
    reopen(root, rootXfdf);
    await send({
      annotationId,
      xfdf,
      action,
      text,
      commentAuthor: root.email,
      // Uses the thread as it was on submitting, so the quoted comments are the earlier ones and
      // the new text travels separately.
      onAccepted: () => emailParticipants(root, text),
    });
    dispatch(setTriggerShowRequestPermissionNoti(true));
    return true;
  };

  const save = async (root: AnnotationDetail, { annotationId, xfdf: before }: AnnotationDetail, text: string) => {
    const action = AnnotationEvent.MODIFY;
    // The element's tag comes from the old command, so a note on another kind of annotation keeps
    // its type when its text changes.
    const xfdf = PDFCore.addContentToXfdf(text, before, action, PDFCore.getAnnotationNameTag(before));
    const textBefore = PDFCore.getCommentContent(before);
    await send({ annotationId, xfdf, action, text, textBefore, commentAuthor: root.email });
    return true;
  };

  /** Annotations that only exist in the file may lack their XFDF. Then the viewer exports it. */
  const commandOf = async ({ annotationId: id, pageNumber, xfdf }: AnnotationDetail) =>
    xfdf || (pageNumber !== undefined && viewer.exportAnnotations({ annotList: [{ id, pageNumber: pageNumber + 1 }] }));

  /** Closes the editor after sending or cancelling, and discards the draft. */
  const end = () => {
    const { annotationId = '' } = thread ?? {};
    // This must come before changeMode, which first saves whatever the current editor holds. With
    // the handle still set, the draft discarded below would be stored again.
    panel.written.current = null;
    replyDrafts.discard(documentId, { annotationId, editedId: editObject?.annotationId });
    changeMode(ModalCommentMode.Normal);
  };

  return {
    end,

    async start() {
      if (!thread || !viewer.checkCanComment()) return;
      // The thread is reopened as soon as writing starts. post does it once more if the thread is
      // complete by then, for example because someone resolved it in the meantime.
      reopen(thread, thread.xfdf);
      // Clear the selection in the document, because its menu would appear behind the editor.
      await viewer.selectAnnotation('', 0);
      changeMode(ModalCommentMode.AddReply);
    },

    async submit(text: string) {
      if (isTargetDeleted) {
        ToastService.error({ msg: 'This comment has been deleted' });
        // Ending also discards the draft, so the text is offered for copying afterwards. Otherwise
        // it would be lost.
        end();
        showCopyDialog(plainComment(text));
        return;
      }
      // Empty if there is no thread, or no XFDF and no page to export it from. Page 0 is valid and
      // is exported as page 1. On an empty result the editor keeps its text.
      const rootXfdf = thread && (await commandOf(thread));
      if (!rootXfdf) return;
      const isEditing = mode === ModalCommentMode.Edit && editObject;
      const isSent = await (isEditing ? save(thread, editObject, text) : post(thread, rootXfdf, text));
      if (isSent) end();
    },
  };
}
