import { commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { plainComment } from '@/comments/commentMarkup';
import { offerToCopy } from '@/ui/dialogs/offerToCopy';

export function offerUnsavedTexts(documentId: string) {
  const text = unsavedTexts.take(documentId)?.trim();
  if (text) offerToCopy(text);
}

/** What was being written in a document that doesn't take it any more. */
export function offerUnsavedText(documentId: string) {
  const comments = [commentDrafts.take(documentId) ?? [], replyDrafts.take(documentId) ?? []].flat();
  for (const { text } of comments) unsavedTexts.add(documentId, plainComment(text));
  offerUnsavedTexts(documentId);
}
