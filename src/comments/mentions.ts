import { isEmailAddress } from '@/services/textHelpers';
import { Colors } from '@/ui/theme/colors';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { escapeMarkup } from './commentMarkup';
import type { MentionCandidate } from './commentsApi';

/** Words, with the blanks, line ends and tags between them. */
const splitWords = (comment: string) => comment.split(/([ \r\n]|<[^>]*>)/);

/** The person whom a word mentions: an at sign, then an address from the list. */
function findMentioned(word: string, people: MentionCandidate[]): MentionCandidate | undefined {
  if (word.split('@').length !== 3) return undefined;
  const address = removeHTMLTag(word.slice(word.indexOf('@') + 1));
  return isEmailAddress(address) ? people.find(({ email }) => email === address) : undefined;
}

/** The addresses of the people mentioned, in the order of the text. */
export const getMentionEmail = (comment: string, people: MentionCandidate[]) =>
  splitWords(comment).flatMap((word) => findMentioned(word, people)?.email ?? []);

/** Who is mentioned in a changed comment, but for those who know of it already. */
export function getNewMentionEmail(comment: string, before: string, people: MentionCandidate[]) {
  const known = getMentionEmail(before, people);
  return getMentionEmail(comment, people).filter((email) => !known.includes(email));
}

/** Each person once, in the order first met. */
export const getMentionIdByMentionEmail = (emails: string[], people: MentionCandidate[]) => [
  ...new Set(emails.flatMap((address) => people.find(({ email }) => email === address)?._id ?? [])),
];

function withName(word: string, people: MentionCandidate[]) {
  const name = findMentioned(word, people)?.name;
  if (!name) return word;
  const before = word.slice(0, word.indexOf('@'));
  const shown = escapeMarkup(name);
  // Who has no name yet is called by the address, which needs no mark.
  if (name.includes('@')) return before + shown;
  return `${before}<span class="mention" style='font-weight:bold; color:${Colors.ANNOTATION_1};'>${shown}</span>`;
}

/** The comment with people's names in place of their addresses. */
export const renderMention = (comment: string, people: MentionCandidate[]) =>
  splitWords(comment)
    .map((word) => withName(word, people))
    .join('');
