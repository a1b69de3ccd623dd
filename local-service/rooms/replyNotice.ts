import { fail } from '../database/errors';
import type { Person } from '../database/records';
import type { RoomEventPayload } from './RoomEvent';

/** Sent by the author of a reply. The thread may lie in the document's file alone, so its writers are listed here. */
type ReplyNotice = RoomEventPayload<'sendEmailReplyComment'>;

const texts = ['documentId', 'time', 'comment', 'annotationId', 'replyContent'] as const;

const isComplete = ({ annotation: { comments }, commenter, ...notice }: ReplyNotice, writer: Person) =>
  texts.every((field) => notice[field]) &&
  commenter.id === writer._id &&
  Array.isArray(comments) &&
  comments.every((comment) => comment?.email && comment.time && comment.content);

export function checkReplyNotice(notice: ReplyNotice, writer: Person) {
  if (!isComplete(notice, writer)) fail('invalid_input', 'The notice of a reply lacks fields.');
  // Everybody else who wrote in the thread.
  const told = new Set(notice.commenterEmails);
  if (told.size < notice.commenterEmails.length || told.has(writer.email)) {
    fail('invalid_input', 'Everybody else is told once.');
  }
}
