/** Whoever still has an answer to give after this long is taken for lost. */
const LOCK_TIMEOUT_MS = 120_000;

/** Says what is written under this turn; nothing when there is nothing to write. */
type Begin = () => string | undefined;

/** One app at a time writes a file. The others are called when it is their turn, and then told what is missing by then. */
export class DriveWriteLock {
  private holder?: { connectionId: string; syncId: string; timer: NodeJS.Timeout };
  private readonly waiting = new Map<string, Begin>();

  /** Who asks again has given up what it was writing. */
  request(connectionId: string, begin: Begin) {
    this.waiting.set(connectionId, begin);
    if (this.holder?.connectionId === connectionId) this.release(this.holder.syncId);
    else this.callNext();
  }

  /** False when somebody else may have written meanwhile. */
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
