/** Of an address of the web: scheme and host. Nothing for any other text. */
export const webOrigin = (address: string) => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase();
