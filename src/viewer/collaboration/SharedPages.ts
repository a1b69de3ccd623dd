import type { PageChange } from '@/xfdf/pageSteps';

/** "conflict": another user changed the pages first. "lost": there was no response, and the change isn't there. */
export type PageChangeOutcome = 'done' | 'conflict' | 'rejected' | 'lost';

/** How the pages on the screen relate to those on the server. */
export class SharedPages {
  /** True once the server has new content. Later changes by other users refer to that, and wait for a reload. */
  isOutdated = false;
  /** True if no other file was stored between reading the document's record and its file. */
  isFileVerified = false;
  /** Applied since the document was opened. A restarted viewer shows the pages without them. */
  readonly changes: PageChange[] = [];
  /** Size of the file that was stored last since the document was opened. For servers that don't count page changes. */
  storedFileSize?: Promise<number | undefined>;
  /** When the list of page steps in the document's record was last requested, and when the response came. */
  recordReadAt = { start: 0, end: Date.now() };
  /** Sent by this client, but not yet confirmed by the server, by change ID. */
  readonly pendingChanges = new Map<string, (outcome: PageChangeOutcome) => void>();
}
