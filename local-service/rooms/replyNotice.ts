import { fail } from '../database/errors';
import type { Person } from '../database/records';
import type { RoomEventPayload } from './RoomEvent';

/**
 * Sent by the author of a reply. Lists the thread's other authors, because the thread may exist only in the PDF file.
 */
type ReplyNotice = RoomEventPayload<'sendEmailReplyComment'>;

const texts = ['documentId', 'time', 'comment', 'annotationId', 'replyContent'] as const;

const isComplete = ({ annotation: { comments }, commenter, ...notice }: ReplyNotice, writer: Person) =>
  texts.every((field) => notice[field]) &&
  commenter.id === writer._id &&
  Array.isArray(comments) &&
  comments.every((comment) => comment?.email && comment.time && comment.content);

export function checkReplyNotice(notice: ReplyNotice, writer: Person) {
  if (!isComplete(notice, writer)) fail('invalid_input', 'The notice of a reply lacks fields.');
  const told = new Set(notice.commenterEmails);
  if (told.size < notice.commenterEmails.length || told.has(writer.email)) {
    fail('invalid_input', 'Everybody else is told once.');
  }
}
