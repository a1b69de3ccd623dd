import { Listeners } from '@/platform/basics/listeners';
import type { DocumentData } from '@/state/records';
import type { UploadStackItem } from './uploadStackItem';

export interface UploadProgress {
  loaded: number;
  total: number;
}

export interface UploadEntry {
  file: UploadStackItem;
  state: 'waiting' | 'uploading' | 'succeeded' | 'failed';
  progress: UploadProgress;
  thumbnail?: string;
  failure?: string;
  /** The upload failed because the session had ended, not because of the file. */
  isSessionExpired?: boolean;
}

/**
 * `forGood`: a retry would fail, too. `signedOut`: the session had ended. `unanswered`: there was no response.
 */
export type FailureKind = 'forGood' | 'signedOut' | 'unanswered' | undefined;

export interface UploadCallbacks {
  updateProgressBar(progress: UploadProgress): void;
  uploadSuccess(document: Partial<DocumentData>): void;
  uploadFailure(message: string, kind?: FailureKind): void;
  setThumbnail(uri: string): void;
  setCancelTokenSource(source: { cancel(): void }): void;
}

/**
 * Prepares a file at once, but shows prompts, uploads and reports only after `turn` resolves. `turn` rejects if the
 * upload is cancelled first.
 */
type StartUpload = (file: UploadStackItem, callbacks: UploadCallbacks, turn: Promise<void>) => void;

interface UploadSlot {
  take(): void;
  revoke(): void;
}

const PREPARED_FILES = 5;
const PREPARED_BYTES = 20_000_000;
/** Limits re-renders: showing each progress event of a small file would take longer than its upload. */
const PROGRESS_INTERVAL_MS = 200;

/** Not retried automatically: that could create a second copy. */
const UNCERTAIN_UPLOAD_MESSAGE = 'Connection lost. Please look whether it has arrived before you try again.';

const isFinished = ({ state }: UploadEntry) => state === 'succeeded' || state === 'failed';

/** True if everything was sent, and only the response is missing. */
const isSent = ({ state, progress }: UploadEntry) => state === 'uploading' && progress.loaded >= progress.total;

/**
 * Uploads files one at a time, in the order in which they were added. Files of a user who has signed out wait, and
 * aren't shown to other users. Results are matched by entry ID, not by index: the response to a removed upload can
 * arrive when another entry has taken its index.
 */
export class UploadQueue {
  /** Entries of all users. */
  private entries: readonly UploadEntry[] = [];
  /** Entries of the current user. */
  private shown: readonly UploadEntry[] = [];
  private ownerId = '';
  private readonly listeners = new Listeners();
  private readonly cancellations = new Map<string, () => void>();
  private readonly slots = new Map<string, UploadSlot>();
  private notifyTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly startUpload: StartUpload,
    /** Called when an entry leaves the queue, so that its local copies can be deleted. */
    private readonly entryLeft: (entry: UploadEntry) => void = () => {},
  ) {}

  readonly getEntries = () => this.shown;

  /** Files that are still to be uploaded, of all users. */
  readonly getWaitingFiles = () => this.entries.filter((entry) => !isFinished(entry));

  readonly subscribe = this.listeners.add;

  readonly add = (files: UploadStackItem[]) => {
    const added = files.map((file): UploadEntry => {
      const size = file.size || 1;
      // A file that couldn't be read is only listed to show its error.
      const state = file.errorMessage ? 'failed' : 'waiting';
      return {
        file,
        state,
        failure: file.errorMessage,
        progress: { loaded: 0, total: size },
        thumbnail: file.thumbnail?.uri,
      };
    });
    this.replace([...this.entries, ...added]);
    this.startNext();
  };

  readonly remove = (id: string) => {
    const entry = this.find(id);
    if (!entry || isFinished(entry)) return;
    this.replace(this.entries.filter((other) => other !== entry));
    this.cancelUpload(id);
    this.entryLeft(entry);
    this.startNext();
  };

  /** Removes the current user's finished entries. */
  readonly clearFinished = () => {
    const left = this.shown.filter(isFinished);
    this.replace(this.entries.filter((entry) => !left.includes(entry)));
    left.forEach(this.entryLeft);
  };

  /** Call this when the current user changes. */
  readonly switchUser = (ownerId = '') => {
    if (ownerId === this.ownerId) return;
    this.keep(
      this.entries.map((entry) =>
        entry.isSessionExpired ? { ...entry, state: 'waiting', failure: undefined, isSessionExpired: false } : entry,
      ),
    );
    this.clearFinished();
    const interrupted = this.shown.filter((entry) => !isSent(entry));
    for (const { file } of interrupted) this.cancelUpload(file.id);
    this.ownerId = ownerId;
    this.replace(
      this.entries.map((entry) =>
        interrupted.includes(entry)
          ? { ...entry, state: 'waiting', progress: { loaded: 0, total: entry.progress.total } }
          : entry,
      ),
    );
    this.startNext();
  };

  private startNext() {
    if (!this.shown.some(({ state }) => state === 'uploading')) {
      const next = this.shown.find(({ state }) => state === 'waiting');
      if (!next) {
        this.notifyListeners();
        return;
      }
      this.update(next.file.id, { state: 'uploading' });
      this.start(next.file).take();
    }
    this.prepareNextFiles();
  }

  /**
   * Small files are prepared ahead, because that takes longer than the upload. Of large files, only the next one fits
   * into memory.
   */
  private prepareNextFiles() {
    let room = PREPARED_BYTES;
    for (const { file } of this.shown.filter(({ state }) => state === 'waiting').slice(0, PREPARED_FILES)) {
      if (room > 0) this.start(file);
      room -= file.size ?? PREPARED_BYTES;
    }
  }

  private start(file: UploadStackItem): UploadSlot {
    const { id } = file;
    const earlier = this.slots.get(id);
    if (earlier) return earlier;
    const start: UploadSlot = { take: () => {}, revoke: () => {} };
    const turn = new Promise<void>((resolve, reject) => Object.assign(start, { take: resolve, revoke: reject }));
    turn.catch(() => {});
    this.slots.set(id, start);
    // True if the entry was removed or restarted.
    const isCancelled = () => this.slots.get(id) !== start;
    const finish = (outcome: Partial<UploadEntry>) => {
      if (isCancelled()) return;
      this.cancellations.delete(id);
      this.slots.delete(id);
      this.update(id, outcome);
      this.startNext();
    };
    const callbacks: UploadCallbacks = {
      updateProgressBar: ({ loaded, total }) => {
        if (!isCancelled()) this.update(id, { progress: { loaded, total } });
      },
      setThumbnail: (thumbnail) => this.update(id, { thumbnail }),
      setCancelTokenSource: (source) => {
        if (isCancelled()) source.cancel();
        else this.cancellations.set(id, () => source.cancel());
      },
      uploadSuccess: () => finish({ state: 'succeeded' }),
      uploadFailure: (message, kind) => {
        const entry = this.find(id);
        const failure = kind === 'unanswered' && entry && isSent(entry) ? UNCERTAIN_UPLOAD_MESSAGE : message;
        finish({ state: 'failed', failure, isSessionExpired: kind === 'signedOut' });
      },
    };
    this.startUpload(file, callbacks, turn);
    return start;
  }

  private cancelUpload(id: string) {
    this.cancellations.get(id)?.();
    this.cancellations.delete(id);
    this.slots.get(id)?.revoke();
    this.slots.delete(id);
  }

  private find(id: string) {
    return this.entries.find(({ file }) => file.id === id);
  }

  private update(id: string, change: Partial<UploadEntry>) {
    this.keep(this.entries.map((entry) => (entry.file.id === id ? { ...entry, ...change } : entry)));
    this.notifyTimer ??= setTimeout(this.notifyListeners, PROGRESS_INTERVAL_MS);
  }

  private replace(entries: readonly UploadEntry[]) {
    this.keep(entries);
    this.notifyListeners();
  }

  private keep(entries: readonly UploadEntry[]) {
    this.entries = entries;
    this.shown = entries.filter(({ file }) => file.ownerId === this.ownerId);
  }

  private readonly notifyListeners = () => {
    clearTimeout(this.notifyTimer);
    this.notifyTimer = undefined;
    this.listeners.emit();
  };
}
