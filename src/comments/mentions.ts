import type { MentionCandidate } from '@/documents/documentsApi';
import { isEmailAddress } from '@/services/textHelpers';
import { removeHTMLTag } from '@/viewer-bridge/xfdf/removeHTMLTag';

/** The person whom a piece of comment text mentions: an at sign, then an address from the list. */
export function findMentioned(piece: string, people: MentionCandidate[]): MentionCandidate | undefined {
  if (piece.split('@').length !== 3) return undefined;
  const address = removeHTMLTag(piece.slice(piece.indexOf('@') + 1));
  return isEmailAddress(address) ? people.find(({ email }) => email === address) : undefined;
}

/** The addresses of the people mentioned, in the order of the text. */
export const getMentionEmail = (comment: string, people: MentionCandidate[]) =>
  comment.split(/[ \r\n]/).flatMap((piece) => findMentioned(piece, people)?.email ?? []);
