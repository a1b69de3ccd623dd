/** The address of a picture of a video's beginning. */
export type CreateVideoThumbnail = (uri: string) => Promise<string>;
