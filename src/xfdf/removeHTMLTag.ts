const references: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** The plain text of a styled comment. References are decoded once, so that a typed "&amp;lt;" stays what was typed. */
export const removeHTMLTag = (text = '') =>
  text.replace(/<[^>]+>/g, '').replace(/&(?:amp|lt|gt|quot|#39);/g, (reference) => references[reference]);
