/** After this time, a connection that hasn't responded loses the lock. */
const LOCK_TIMEOUT_MS = 120_000;

/** Returns the id of the sync that starts, or undefined if there is nothing to write. */
type Begin = () => string | undefined;

/**
 * Lets only one app at a time write to a file in a cloud drive. The others wait in a queue. When it's their turn,
 * `begin` collects the annotations that are still missing.
 */
export class DriveWriteLock {
  private holder?: { connectionId: string; syncId: string; timer: NodeJS.Timeout };
  private readonly waiting = new Map<string, Begin>();

  /** A repeated request from the lock's holder means that it has given up the previous sync. */
  request(connectionId: string, begin: Begin) {
    this.waiting.set(connectionId, begin);
    if (this.holder?.connectionId === connectionId) this.release(this.holder.syncId);
    else this.callNext();
  }

  /** Returns false if the lock had expired, in which case another app may have written to the file. */
  release(syncId: string): boolean {
    if (this.holder?.syncId !== syncId) return false;
    clearTimeout(this.holder.timer);
    this.holder = undefined;
    this.callNext();
    return true;
  }

  removeConnection(connectionId: string) {
    this.waiting.delete(connectionId);
    if (this.holder?.connectionId === connectionId) this.release(this.holder.syncId);
  }

  private callNext() {
    for (const [connectionId, begin] of this.waiting) {
      if (this.holder) return;
      this.waiting.delete(connectionId);
      const syncId = begin();
      if (!syncId) continue;
      this.holder = { connectionId, syncId, timer: setTimeout(() => this.release(syncId), LOCK_TIMEOUT_MS).unref() };
    }
  }
}
