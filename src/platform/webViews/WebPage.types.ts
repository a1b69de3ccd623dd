export interface WebPageProps {
  url: string;
  title: string;
  /** `isOwn` is true if the message comes from the origin that `url` led to, after any redirects. */
  onMessage(text: string, origin: string, isOwn: boolean): void;
  /** Called when the first page has loaded or failed. */
  onLoaded(): void;
  /**
   * Returns the URL to load in place of `url`, to which the page navigates. Never called in browsers: an iframe
   * doesn't reveal where it navigates.
   */
  correctUrl(url: string): string;
}
