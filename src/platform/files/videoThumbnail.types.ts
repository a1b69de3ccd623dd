/** Resolves to the thumbnail's URI. */
export type CreateVideoThumbnail = (uri: string) => Promise<string>;
