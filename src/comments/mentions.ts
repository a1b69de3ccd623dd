import { isEmailAddress } from '@/services/textHelpers';
import { Colors } from '@/ui/theme/colors';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { escapeMarkup, getHTMLTagsInString } from './commentMarkup';
import type { MentionCandidate } from './commentsApi';

/** Words, with the blanks, line ends and tags between them. Tags that only style a part of a word belong to it. */
const splitWords = (comment: string) => comment.split(/([ \r\n]|<(?!\/?(?:strong|b|em|i|u|s|strike)>)[^<>]*>)/);

/** The address that follows an at sign, or an empty text. */
function mentionedAddress(word: string) {
  if (word.split('@').length !== 3) return '';
  const address = removeHTMLTag(word.slice(word.indexOf('@') + 1));
  return isEmailAddress(address) ? address : '';
}

/** Also of people who aren't in the list of candidates. */
export const getMentionedAddresses = (comment: string) => splitWords(comment).map(mentionedAddress).filter(Boolean);

function findMentioned(word: string, people: MentionCandidate[]): MentionCandidate | undefined {
  const address = mentionedAddress(word);
  return address ? people.find(({ email }) => email === address) : undefined;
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
  const at = word.indexOf('@');
  const shown = escapeMarkup(name);
  const marked = `<span class="mention" style='font-weight:bold; color:${Colors.ANNOTATION_1};'>${shown}</span>`;
  // Who has no name yet is called by the address, which needs no mark. What else is styled must not change.
  return [word.slice(0, at), name.includes('@') ? shown : marked, ...getHTMLTagsInString(word.slice(at))].join('');
}

/** The comment with people's names in place of their addresses. */
export const renderMention = (comment: string, people: MentionCandidate[]) =>
  splitWords(comment)
    .map((word) => withName(word, people))
    .join('');
