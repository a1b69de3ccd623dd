import { isEmailAddress } from '@/services/texts/textHelpers';
import { Colors } from '@/ui/theme/colors';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { escapeMarkup, getHTMLTagsInString } from './commentMarkup';
import type { MentionCandidate } from './commentsApi';

/**
 * Splits a comment into words and their separators: spaces, line breaks and tags. Tags that format a part of a word
 * belong to the word.
 */
const splitWords = (comment: string) => comment.split(/([ \r\n]|<(?!\/?(?:strong|b|em|i|u|s|strike)>)[^<>]*>)/);

/** Returns the email address after an @, or an empty string. */
function mentionedEmail(word: string) {
  if (word.split('@').length !== 3) return '';
  const email = removeHTMLTag(word.slice(word.indexOf('@') + 1));
  return isEmailAddress(email) ? email : '';
}

/** Includes people who aren't in the list of candidates. */
export const getMentionedEmails = (comment: string) => splitWords(comment).map(mentionedEmail).filter(Boolean);

function findMentioned(word: string, people: MentionCandidate[]): MentionCandidate | undefined {
  const email = mentionedEmail(word);
  return email ? people.find((person) => person.email === email) : undefined;
}

/** The email addresses of the people mentioned, in the order of the text. */
export const getMentionEmail = (comment: string, people: MentionCandidate[]) =>
  splitWords(comment).flatMap((word) => findMentioned(word, people)?.email ?? []);

/** Returns the email addresses that are mentioned now, but weren't before the edit. */
export function getNewMentionEmail(comment: string, before: string, people: MentionCandidate[]) {
  const known = getMentionEmail(before, people);
  return getMentionEmail(comment, people).filter((email) => !known.includes(email));
}

/** Returns each person's id once, in order of appearance. */
export const getMentionIdByMentionEmail = (emails: string[], people: MentionCandidate[]) => [
  ...new Set(emails.flatMap((email) => people.find((person) => person.email === email)?._id ?? [])),
];

function withName(word: string, people: MentionCandidate[]) {
  const name = findMentioned(word, people)?.name;
  if (!name) return word;
  const at = word.indexOf('@');
  const shown = escapeMarkup(name);
  const highlighted = `<span class="mention" style='font-weight:bold; color:${Colors.ANNOTATION_1};'>${shown}</span>`;
  // Users without a name are shown by their email address, without highlighting. Keep the formatting inside the word.
  return [word.slice(0, at), name.includes('@') ? shown : highlighted, ...getHTMLTagsInString(word.slice(at))].join('');
}

/** Replaces email addresses with people's names. */
export const renderMention = (comment: string, people: MentionCandidate[]) =>
  splitWords(comment)
    .map((word) => withName(word, people))
    .join('');
