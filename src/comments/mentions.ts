import type { MentionCandidate } from '@/documents/documentsApi';
import { isEmailAddress } from '@/services/textHelpers';
import { Colors } from '@/ui/theme/colors';
import { removeHTMLTag } from '@/viewer-bridge/xfdf/removeHTMLTag';
import { escapeMarkup } from './commentMarkup';

/** The person whom a piece of comment text mentions: an at sign, then an address from the list. */
function findMentioned(piece: string, people: MentionCandidate[]): MentionCandidate | undefined {
  if (piece.split('@').length !== 3) return undefined;
  const address = removeHTMLTag(piece.slice(piece.indexOf('@') + 1));
  return isEmailAddress(address) ? people.find(({ email }) => email === address) : undefined;
}

/** The addresses of the people mentioned, in the order of the text. */
export const getMentionEmail = (comment: string, people: MentionCandidate[]) =>
  comment.split(/[ \r\n]/).flatMap((piece) => findMentioned(piece, people)?.email ?? []);

/** Each person once, in the order first met. */
export const getMentionIdByMentionEmail = (emails: string[], people: MentionCandidate[]) => [
  ...new Set(emails.flatMap((address) => people.find(({ email }) => email === address)?._id ?? [])),
];

function withName(piece: string, people: MentionCandidate[]) {
  const name = findMentioned(piece, people)?.name;
  if (!name) return piece;
  const at = piece.indexOf('@');
  const tagsBehind = piece.slice(at).match(/<[^>]+>/g) ?? [];
  // Who has no name yet is called by the address, which needs no mark.
  const shown = name.includes('@')
    ? escapeMarkup(name)
    : `<span class="mention" style='font-weight:bold; color:${Colors.ANNOTATION_1};'>${escapeMarkup(name)}</span>`;
  return piece.slice(0, at) + shown + tagsBehind.join('');
}

/** The comment with people's names in place of their addresses. */
export const renderMention = (comment: string, people: MentionCandidate[]) =>
  comment
    .split(/([ \r\n])/)
    .map((piece) => withName(piece, people))
    .join('');
