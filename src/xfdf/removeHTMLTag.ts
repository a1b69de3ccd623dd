const references: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** Once only, so that a typed "&amp;lt;" stays what was typed. */
export const decodeReferences = (text: string) =>
  text.replace(/&(?:amp|lt|gt|quot|#39);/g, (reference) => references[reference]);

/** The plain text of a styled comment. */
export const removeHTMLTag = (text = '') => decodeReferences(text.replace(/<[^>]+>/g, ''));
