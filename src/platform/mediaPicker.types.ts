export interface PickedMedia {
  uri: string;
  name?: string;
  /** In bytes. */
  size?: number;
  mimeType?: string;
}

/** One picture of the person's, or one video too; nothing when they cancel. */
export type PickMedia = (kinds: { withVideos: boolean }) => Promise<PickedMedia | undefined>;
