/** The link service's data about the link that opened the app. */
export type LinkRecord = Record<string, unknown>;

/** Delivers links from emails and campaigns, even if the app has to be installed first. */
export interface LinkService {
  /** Resolves to the record of the link that started the app, or to an empty one. */
  getLaunchRecord(): Promise<LinkRecord>;
  onRecord(listener: (event: { error?: unknown; params?: LinkRecord }) => void): () => void;
}
