import { plainComment } from '@/comments/commentMarkup';
import { unfinishedComments, unfinishedReplies, unsavedTexts } from '@/comments/unfinishedComment';
import { offerToCopy } from '@/ui/dialogs/offerToCopy';

/** What was being written in a document that doesn't take it any more. */
export function offerUnsavedWords(documentId: string) {
  const comments = [unfinishedComments, unfinishedReplies].map((kept) => plainComment(kept.take(documentId)?.text));
  const words = [...comments, unsavedTexts.take(documentId)].map((text) => text?.trim()).filter(Boolean);
  if (words.length > 0) offerToCopy(words.join('\n\n'));
}
