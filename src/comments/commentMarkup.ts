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
  if (!name) return escapeMarkup(tag);
  const kind = attributes.match(/\bdata-list="(bullet|ordered)"/)?.[0];
  return `<${slash}${name}${kind ? ` ${kind}` : ''}>`;
}

/**
 * Some clients store comments with their tags escaped. Those that the editor writes get their meaning back, without
 * attributes; whatever else looks like a tag stays text, so that nobody's comment can do anything on another's screen.
 */
export const redoMarkupSymbol = (comment = '') =>
  comment
    .replace(/<span class="ql-ui"[^>]*><\/span>/g, '')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replace(/<[^<>]*>?/g, cleanTag);

/** As somebody would write it elsewhere, line by line. */
export const plainComment = (comment = '') => removeHTMLTag(comment.replace(/<\/(p|li)>|<br>/g, '\n')).trim();
