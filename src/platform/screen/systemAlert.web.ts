/**
 * `window.alert` takes a single string, so a blank line separates the title from the text.
 */
export const showSystemAlert = (title: string, text: string) => window.alert(`${title}\n\n${text}`);
