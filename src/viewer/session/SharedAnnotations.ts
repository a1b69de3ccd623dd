import { LastChanges } from './LastChanges';
import { createMergeSchedule } from './mergeSchedule';
import type { OpenViewer } from './OpenViewer';
import type { SharedPages } from './SharedPages';

/** How the annotations on the screen relate to those on the server. */
export class SharedAnnotations {
  readonly viewer: OpenViewer;
  /** True once the stored annotations have been imported into the viewer. */
  areImported = false;
  /** True if changes may have been missed while the user was elsewhere. */
  isReloadPending = false;
  readonly lastChanges = new LastChanges();
  /**
   * Annotations with a change that was undone before it could be sent. After a reconnect, the stored version is shown
   * again: another user may have changed it meanwhile.
   */
  readonly withdrawnIds = new Set<string>();
  /** Changes that are sent once their image is uploaded, by annotation ID. */
  readonly pendingImageUploads = new Map<string, Promise<void>>();
  /** Writes annotation changes into the lists of the comment panels. */
  readonly merges: ReturnType<typeof createMergeSchedule>;

  constructor(readonly pages: SharedPages) {
    this.viewer = pages.viewer;
    this.merges = createMergeSchedule(this.viewer);
    pages.moveListeners.add((mapPageIndex) => {
      this.merges.write();
      this.lastChanges.movePages(mapPageIndex);
    });
  }
}
