/** Returns scheme and host of a web URL, or undefined for other text. */
export const webOrigin = (address: string) => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase();
