import type { ThirdPartyDocument } from './addServiceFile';

/** A file chosen in Google Drive or Dropbox. */
export interface CloudSource extends ThirdPartyDocument {
  /** Where to get the thumbnail: a URL for Google, a path or id for Dropbox. */
  thumbnailSource: string;
}
