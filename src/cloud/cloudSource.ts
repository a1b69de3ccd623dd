import type { ThirdPartyDocument } from './addServiceFile';

/** A chosen file, the same for both drives. */
export interface CloudSource extends ThirdPartyDocument {
  /** For its small picture: an address at Google, a path or id at Dropbox. */
  thumbnailSource: string;
}
