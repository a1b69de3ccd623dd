import { HTML_CHARACTERS_REGEX, HTML_TAG_REGEX } from '@/services/texts/linkPatterns';
import { decodeReferences } from '@/xfdf/removeHTMLTag';

const escaped: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
export const escapeMarkup = (text: string) => text.replace(/[&<>"]/g, (character) => escaped[character]);

/** Returns the tags of a text in order, without attributes. Includes escaped ones such as `&lt;b&gt;`. */
export const getHTMLTagsInString = (text: string) =>
  (decodeReferences(text).match(HTML_TAG_REGEX) ?? []).map((tag) => tag.replace(HTML_CHARACTERS_REGEX, ''));

const KNOWN_TAG = /^<(\/?)(p|br|strong|b|em|i|u|s|strike|ol|ul|li)\b([^<]*)>$/i;

function cleanTag(tag: string) {
  const [, slash, name, attributes] = tag.match(KNOWN_TAG) ?? [];
  // Escape only the angle brackets: the rest of the text is already escaped.
  if (!name) return tag.replace(/[<>]/g, escapeMarkup);
  const kind = attributes.match(/\bdata-list="(bullet|ordered)"/)?.[0];
  return `<${slash}${name}${kind ? ` ${kind}` : ''}>`;
}

const hasLines = (comment: string) => /<(p|ol|ul)\b/i.test(comment);
const withTags = (comment: string) => comment.replaceAll('&lt;', '<').replaceAll('&gt;', '>');

/**
 * Sanitizes a comment. Only tags that our editor writes are kept, without attributes except `data-list`; all others
 * become text, so that a comment can't run code or load content for other users. Some clients store comments with all
 * tags escaped. If there are unescaped ones as well, the user has typed the escaped ones.
 */
export const redoMarkupSymbol = (comment = '') =>
  (hasLines(comment) ? comment : withTags(comment))
    .replace(/<span class="ql-ui"[^<>]*><\/span>/g, '')
    .replaceAll('&nbsp;', ' ')
    .replace(/<[^<>]*>?/g, cleanTag);

/** Truncates a comment without leaving half a tag or character reference at its end. */
export const truncateMarkup = (comment: string, maxCharacters: number) =>
  comment.length > maxCharacters ? comment.slice(0, maxCharacters).replace(/(?:<[^<>]*|&\w*)$/, '') : comment;

const MAX_EDITED_CHARACTERS = 100_000;
const MAX_EDITED_PARAGRAPHS = 5000;

/** Returns true if the editor would block the app while it loads the comment. */
export const isTooLongToEdit = (comment = '') =>
  comment.length > MAX_EDITED_CHARACTERS ||
  (comment.match(/(?:<|&lt;)(?:p|li|br)\b|\n/g)?.length ?? 0) > MAX_EDITED_PARAGRAPHS;
