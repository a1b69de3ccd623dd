const references: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** Once only, so that a typed "&amp;lt;" stays what was typed. */
export const decodeReferences = (text: string) =>
  text.replace(/&(?:amp|lt|gt|quot|#39);/g, (reference) => references[reference]);

/** The plain text of a styled comment. */
export function removeHTMLTag(text = '') {
  // No tag ends behind the last ">". Looking for one there takes the square of the length for a text full of "<".
  const end = text.lastIndexOf('>') + 1;
  return decodeReferences(text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end));
}
