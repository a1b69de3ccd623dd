import { removeHTMLTag } from './removeHTMLTag';

/** Converts a formatted comment to plain text with line breaks. An empty line contains a `<br>` of its own. */
export const plainComment = (comment = '') => removeHTMLTag(comment.replace(/(<br>)?<\/(p|li)>|<br>/g, '\n')).trim();
