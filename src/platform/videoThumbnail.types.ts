/** Resolves to the URI of an image of the video's beginning. */
export type CreateVideoThumbnail = (uri: string) => Promise<string>;
