export interface PickedMedia {
  uri: string;
  name?: string;
  /** In bytes. */
  size?: number;
  mimeType?: string;
}

/** Lets the user pick one image or video. Resolves to undefined if the user cancels. */
export type PickMedia = (kinds: { withVideos: boolean }) => Promise<PickedMedia | undefined>;
