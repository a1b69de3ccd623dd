import { plainComment } from '@/comments/commentMarkup';
import { unfinishedComments, unfinishedReplies, unsavedTexts } from '@/comments/unfinishedComment';
import { offerToCopy } from '@/ui/dialogs/offerToCopy';

export function offerUnsavedTexts(documentId: string) {
  const text = unsavedTexts.take(documentId)?.trim();
  if (text) offerToCopy(text);
}

/** What was being written in a document that doesn't take it any more. */
export function offerUnsavedWords(documentId: string) {
  const comments = [unfinishedComments.take(documentId) ?? [], unfinishedReplies.take(documentId) ?? []].flat();
  for (const { text } of comments) unsavedTexts.add(documentId, plainComment(text));
  offerUnsavedTexts(documentId);
}
