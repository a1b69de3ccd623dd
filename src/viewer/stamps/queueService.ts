export const QueueTaskTag = {
  /** Belongs to the open document and is discarded when it closes. */
  VIEWER: 'VIEWER',
  /** The user's own stamps and signatures. They are uploaded even if the document is closed. */
  OWN_IMAGE: 'OWN_IMAGE',
} as const;
export type QueueTaskTag = (typeof QueueTaskTag)[keyof typeof QueueTaskTag];

export interface QueueTask {
  tag: QueueTaskTag;
  /** Must call `done` when finished, even after an error, because the next task waits for it. */
  handler(done: () => void): void;
}

/** Runs one task at a time: the highest priority first, then the oldest. */
export class QueueService {
  static readonly HIGH_PRIORITY = 1000;
  static readonly DEFAULT_PRIORITY = 500;
  static readonly LOW_PRIORITY = 0;
  /** Shared by the whole app. */
  static readonly defaultInstance = new QueueService();

  private waiting: { task: QueueTask; priority: number }[] = [];
  private isRunning = false;
  private isPaused = false;

  addTask(task: QueueTask, priority: number = QueueService.DEFAULT_PRIORITY) {
    const index = this.waiting.findIndex((other) => other.priority < priority);
    this.waiting.splice(index < 0 ? this.waiting.length : index, 0, { task, priority });
    this.startNextSoon();
  }

  /** The running task continues. Promises of removed tasks never settle. */
  removeTasksWithTag(tag: QueueTaskTag) {
    this.waiting = this.waiting.filter(({ task }) => task.tag !== tag);
  }

  pause() {
    this.isPaused = true;
  }

  resume() {
    this.isPaused = false;
    this.startNextSoon();
  }

  private startNextSoon() {
    setTimeout(() => this.startNext());
  }

  private startNext() {
    if (this.isRunning || this.isPaused) return;
    const next = this.waiting.shift();
    if (!next) return;
    this.isRunning = true;
    let isDone = false;
    next.task.handler(() => {
      if (isDone) return;
      isDone = true;
      this.isRunning = false;
      this.startNextSoon();
    });
  }
}
