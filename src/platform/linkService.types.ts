/** What the link service knows about the link by which the app was opened. */
export type LinkRecord = Record<string, unknown>;

/** Delivers links from mails and campaigns, also across an installation. */
export interface LinkService {
  /** The record of the link that started the app; empty when none did. */
  getLaunchRecord(): Promise<LinkRecord>;
  onRecord(listener: (event: { error?: unknown; params?: LinkRecord }) => void): () => void;
}
