import { fail } from '../database/errors';
import type { Person } from '../database/records';

/** Told by whoever answers a thread. The thread may lie in the document's file alone, so its writers are listed here. */
export interface ReplyNotice {
  commenter: { name: string; id: string };
  documentId: string;
  time: string;
  comment: string;
  annotationId: string;
  ownerComment: string;
  /** Who is told: everybody who wrote in the thread, once, without the writer of the reply. */
  commenterEmails: string[];
  annotation: { comments: { email: string; time: string; content: string }[] };
  replyContent: string;
}

const texts = ['documentId', 'time', 'comment', 'annotationId', 'replyContent'] as const;

export function checkReplyNotice(notice: ReplyNotice, writer: Person) {
  const isComplete =
    texts.every((field) => typeof notice[field] === 'string' && notice[field]) &&
    notice.commenter?.id === writer._id &&
    // Who wrote the first comment elsewhere may have no name.
    typeof notice.ownerComment === 'string' &&
    Array.isArray(notice.commenterEmails) &&
    Array.isArray(notice.annotation?.comments) &&
    notice.annotation.comments.every(({ email, time, content }) => email && time && content);
  if (!isComplete) fail('invalid_input', 'The notice of a reply lacks fields.');
  const told = new Set(notice.commenterEmails);
  if (told.size < notice.commenterEmails.length || told.has(writer.email)) {
    fail('invalid_input', 'Everybody else is told once.');
  }
}
