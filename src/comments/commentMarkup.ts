import { HTML_CHARACTERS_REGEX, HTML_TAG_REGEX } from '@/services/linkPatterns';
import { decodeReferences, removeHTMLTag } from '@/xfdf/removeHTMLTag';

const escaped: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
export const escapeMarkup = (text: string) => text.replace(/[&<>"]/g, (character) => escaped[character]);

/** The tags of a text in their order, without attributes. Those written with references count too. */
export const getHTMLTagsInString = (text: string) =>
  (decodeReferences(text).match(HTML_TAG_REGEX) ?? []).map((tag) => tag.replace(HTML_CHARACTERS_REGEX, ''));

const KNOWN_TAG = /^<(\/?)(p|br|strong|b|em|i|u|s|strike|ol|ul|li)\b([^<]*)>$/i;

function cleanTag(tag: string) {
  const [, slash, name, attributes] = tag.match(KNOWN_TAG) ?? [];
  // Its references stay what they are, as in all text around it.
  if (!name) return tag.replace(/[<>]/g, escapeMarkup);
  const kind = attributes.match(/\bdata-list="(bullet|ordered)"/)?.[0];
  return `<${slash}${name}${kind ? ` ${kind}` : ''}>`;
}

const hasLines = (comment: string) => /<(p|ol|ul)\b/i.test(comment);
const withTags = (comment: string) => comment.replaceAll('&lt;', '<').replaceAll('&gt;', '>');

/**
 * Some clients store comments with all their tags escaped: beside others, an escaped one was typed. Those that the editor
 * writes keep their meaning, without attributes; whatever else looks like a tag stays text, so that nobody's comment can
 * do anything on another's screen.
 */
export const redoMarkupSymbol = (comment = '') =>
  (hasLines(comment) ? comment : withTags(comment))
    .replace(/<span class="ql-ui"[^<>]*><\/span>/g, '')
    .replaceAll('&nbsp;', ' ')
    .replace(/<[^<>]*>?/g, cleanTag);

/** The start of a comment, without the tag or character reference that the cut goes through. */
export const truncateMarkup = (comment: string, maxCharacters: number) =>
  comment.length > maxCharacters ? comment.slice(0, maxCharacters).replace(/(?:<[^<>]*|&\w*)$/, '') : comment;

/** As somebody would write it elsewhere, line by line. */
export const plainComment = (comment = '') => removeHTMLTag(comment.replace(/<\/(p|li)>|<br>/g, '\n')).trim();
