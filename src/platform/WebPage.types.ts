export interface WebPageProps {
  address: string;
  title: string;
  /** What the page says, and the origin of whoever says it. */
  onMessage(text: string, origin: string): void;
  /** The first page is there, or has failed. */
  onLoaded(): void;
  /** The address to load in place of one that the page leads to. A browser's own frame can't be asked for it. */
  correctAddress(address: string): string;
}
