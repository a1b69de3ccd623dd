import type { XfdfCommand } from '@/xfdf/annotationDetail';

export interface UnfinishedComment {
  /** As it was drawn. */
  xfdfCommand: XfdfCommand;
  text: string;
}

/** Comments whose document was closed under the writer's hands, by document. */
const unfinished = new Map<string, UnfinishedComment>();

export const keepUnfinishedComment = (documentId: string, comment: UnfinishedComment) =>
  void unfinished.set(documentId, comment);

/** For the next opening of the document; handed out once. */
export function takeUnfinishedComment(documentId: string): UnfinishedComment | undefined {
  const comment = unfinished.get(documentId);
  unfinished.delete(documentId);
  return comment;
}
