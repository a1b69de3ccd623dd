/** After this time without an import, the user can select the annotations of the file. */
const importTimeoutMilliseconds = 1000;

/**
 * The server's annotations replace those of the file, and would overwrite changes that the user made before they
 * arrived. So the user can't select annotations until the first import has ended.
 */
export class FirstImport {
  private state: 'waiting' | 'running' | 'ended' = 'waiting';
  private openedAt = Number.POSITIVE_INFINITY;

  constructor(private readonly now: () => number = () => performance.now()) {}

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
