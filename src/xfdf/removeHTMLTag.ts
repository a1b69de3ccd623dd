const references: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** Decodes only once: "&amp;lt;" stands for the text "&lt;", not for "<". */
export const decodeReferences = (text: string) =>
  text.replace(/&(?:amp|lt|gt|quot|#39);/g, (reference) => references[reference]);

/** Returns the plain text of a formatted comment. */
export function removeHTMLTag(text = '') {
  // There is no tag after the last ">". Searching there would take quadratic time if the text is full of "<".
  const end = text.lastIndexOf('>') + 1;
  return decodeReferences(text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end));
}
