/** How long the file's own marks wait for an import that may never begin. */
const importTimeoutMilliseconds = 1000;

/**
 * The service's marks replace those of the file. What somebody changed before they came would be put back, so until then
 * the file's marks can't be taken in hand.
 */
export class FirstImport {
  private state: 'waiting' | 'running' | 'ended' = 'waiting';
  private openedAt = Number.POSITIVE_INFINITY;

  constructor(private readonly now: () => number = Date.now) {}

  fileOpened() {
    this.openedAt = this.now();
  }

  begin() {
    if (this.state === 'waiting') this.state = 'running';
  }

  end() {
    this.state = 'ended';
  }

  hasEnded() {
    return this.state === 'ended';
  }

  canSelect() {
    return (
      this.state === 'ended' || (this.state === 'waiting' && this.now() - this.openedAt > importTimeoutMilliseconds)
    );
  }
}
