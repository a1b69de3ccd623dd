export const delay = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

export const isValidObjectId = (text: string) => /^[0-9a-f]{24}$/i.test(text);

/** In milliseconds since the epoch; 0, for none stored, has always passed. */
export const isExpiredToken = (expiration: number) => Date.now() > expiration;
