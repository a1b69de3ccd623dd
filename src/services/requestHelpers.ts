export const delay = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

export const isValidObjectId = (text: string) => /^[0-9a-f]{24}$/i.test(text);

/** `expiration` is in milliseconds since the epoch. Without a token it is 0, which counts as expired. */
export const isExpiredToken = (expiration: number) => Date.now() > expiration;
