/** Returns scheme and host of a web URL, or undefined for other text. */
export const webOrigin = (url: string) => /^https?:\/\/[^/?#]+/i.exec(url)?.[0].toLowerCase();
