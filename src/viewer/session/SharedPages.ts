import { Listeners } from '@/platform/basics/listeners';
import { ObservableValue } from '@/platform/basics/observableValue';
import { SerialQueue } from '@/platform/basics/serialQueue';
import type { MapPageIndex, PageChange } from '@/xfdf/pageSteps';
import type { OpenViewer } from './OpenViewer';

/** "conflict": another user changed the pages first. "lost": there was no response, and the change isn't there. */
export type PageChangeOutcome = 'done' | 'conflict' | 'rejected' | 'lost';

/** How the pages on the screen relate to those on the server. */
export class SharedPages {
  /** True once the server has new content. Later changes by other users refer to that, and wait for a reload. */
  isOutdated = false;
  /** True if no other file was stored between reading the document's record and its file. */
  isFileVerified = false;
  /** True while the edited file is being saved on the server. */
  readonly isStoring = new ObservableValue(false);
  readonly isCollaboratorSyncing = new ObservableValue(false);
  /** Applied since the document was opened. A restarted viewer shows the pages without them. */
  readonly changes: PageChange[] = [];
  /** Size of the file that was stored last since the document was opened. For servers that don't count page changes. */
  storedFileSize?: Promise<number | undefined>;
  /** When the list of page steps in the document's record was last requested, and when the response came. */
  recordReadAt = { start: 0, end: performance.now() };
  /** Sent by this client, but not yet confirmed by the server, by change ID. */
  readonly pendingChanges = new Map<string, (outcome: PageChangeOutcome) => void>();
  /** Called when the pages on the screen have changed, to update whatever refers to page numbers. */
  readonly moveListeners = new Listeners<[MapPageIndex]>();
  private openQueue = () => {};
  private readonly queue = new SerialQueue(
    new Promise<void>((resolve) => {
      this.openQueue = resolve;
    }),
  );

  constructor(readonly viewer: OpenViewer) {}

  /** Runs remote changes, and work that needs the page order to stay the same, one after the other. */
  readonly runExclusive = this.queue.run;

  /** Returns a function that returns the page changes applied since this call. */
  readonly changesFromNow = () => {
    const { length } = this.changes;
    return () => this.changes.slice(length);
  };

  /** Call this when the document is displayed with its stored annotations. */
  startQueue() {
    this.openQueue();
  }
}
