import { commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { showCopyDialog } from '@/ui/dialogs/showCopyDialog';
import { plainComment } from '@/xfdf/plainComment';

export function offerToCopyUnsavedText(documentId: string) {
  const text = unsavedTexts.take(documentId)?.trim();
  if (text) showCopyDialog(text);
}

/** Offers to copy drafts that can no longer be sent in this document. */
export function offerToCopyDrafts(documentId: string) {
  const comments = [commentDrafts.take(documentId) ?? [], replyDrafts.take(documentId) ?? []].flat();
  for (const { text } of comments) unsavedTexts.add(documentId, plainComment(text));
  offerToCopyUnsavedText(documentId);
}
