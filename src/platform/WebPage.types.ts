export interface WebPageProps {
  address: string;
  title: string;
  /** What the page says, and who says it: `isOwn` stands for the place to which the address has led, by whatever redirects. */
  onMessage(text: string, origin: string, isOwn: boolean): void;
  /** The first page is there, or has failed. */
  onLoaded(): void;
  /** The address to load in place of one that the page leads to. A browser's own frame can't be asked for it. */
  correctAddress(address: string): string;
}
