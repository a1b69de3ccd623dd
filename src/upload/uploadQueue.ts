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
}

export interface UploadCallbacks {
  updateProgressBar(progress: UploadProgress): void;
  uploadSuccess(document: Partial<DocumentData>): void;
  uploadFailure(message: string): void;
  setThumbnail(uri: string): void;
  setCancelTokenSource(source: { cancel(): void }): void;
}

/**
 * Prepares a file at once, but asks, sends and reports only when `turn` comes. It fails for a file that is removed
 * before.
 */
type StartUpload = (file: UploadStackItem, callbacks: UploadCallbacks, turn: Promise<void>) => void;

interface Start {
  take(): void;
  lose(): void;
}

const PREPARED_FILES = 5;
const PREPARED_BYTES = 20_000_000;
/** Drawing every step of a small file would take longer than sending it. */
const STEPS_TOLD_EVERY_MS = 200;

const isFinished = ({ state }: UploadEntry) => state === 'succeeded' || state === 'failed';

/**
 * Sends files one at a time, in the order they came. An outcome belongs to the id of its entry, never to a position:
 * the answer of a removed upload arrives late, when another entry has long moved into its place.
 */
export class UploadQueue {
  private entries: readonly UploadEntry[] = [];
  private readonly listeners = new Set<() => void>();
  private readonly cancellations = new Map<string, () => void>();
  private readonly starts = new Map<string, Start>();
  private owner?: string;
  private tellingTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly startUpload: StartUpload,
    /** Called with every entry that leaves the queue, so that its local copies can go. */
    private readonly entryLeft: (entry: UploadEntry) => void = () => {},
  ) {}

  readonly getEntries = () => this.entries;

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  readonly add = (files: UploadStackItem[]) => {
    const added = files.map((file): UploadEntry => {
      const size = file.size || 1;
      // What never reached the device stands there only to say so.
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
    this.giveUp(id);
    this.entryLeft(entry);
    this.startNext();
  };

  /** Empties the queue of what is done; files that came in the meantime stay. */
  readonly clearFinished = () => {
    const left = this.entries.filter(isFinished);
    this.replace(this.entries.filter((entry) => !isFinished(entry)));
    left.forEach(this.entryLeft);
  };

  /** Whatever somebody else has chosen goes. */
  belongTo(owner?: string) {
    if (owner === this.owner) return;
    this.owner = owner;
    const left = this.entries;
    this.replace([]);
    for (const { file } of left) this.giveUp(file.id);
    left.forEach(this.entryLeft);
  }

  private startNext() {
    if (!this.entries.some(({ state }) => state === 'uploading')) {
      const next = this.entries.find(({ state }) => state === 'waiting');
      if (!next) {
        this.tell();
        return;
      }
      this.update(next.file.id, { state: 'uploading' });
      this.start(next.file).take();
    }
    this.prepareFollowing();
  }

  /** Preparing a small file takes longer than sending it, mostly waiting; of large ones only the next fits the memory. */
  private prepareFollowing() {
    let room = PREPARED_BYTES;
    for (const { file } of this.entries.filter(({ state }) => state === 'waiting').slice(0, PREPARED_FILES)) {
      if (room > 0) this.start(file);
      room -= file.size ?? PREPARED_BYTES;
    }
  }

  private start(file: UploadStackItem): Start {
    const { id } = file;
    const earlier = this.starts.get(id);
    if (earlier) return earlier;
    const start: Start = { take: () => {}, lose: () => {} };
    const turn = new Promise<void>((resolve, reject) => Object.assign(start, { take: resolve, lose: reject }));
    turn.catch(() => {});
    this.starts.set(id, start);
    const finish = (outcome: Partial<UploadEntry>) => {
      this.cancellations.delete(id);
      this.starts.delete(id);
      if (!this.find(id)) return;
      this.update(id, outcome);
      this.startNext();
    };
    const callbacks: UploadCallbacks = {
      updateProgressBar: ({ loaded, total }) => this.update(id, { progress: { loaded, total } }),
      setThumbnail: (thumbnail) => this.update(id, { thumbnail }),
      setCancelTokenSource: (source) => {
        // Removed while it was still being prepared: nothing of it may be sent.
        if (!this.find(id)) source.cancel();
        else this.cancellations.set(id, () => source.cancel());
      },
      uploadSuccess: () => finish({ state: 'succeeded' }),
      uploadFailure: (failure) => finish({ state: 'failed', failure }),
    };
    this.startUpload(file, callbacks, turn);
    return start;
  }

  private giveUp(id: string) {
    this.cancellations.get(id)?.();
    this.cancellations.delete(id);
    this.starts.get(id)?.lose();
    this.starts.delete(id);
  }

  private find(id: string) {
    return this.entries.find(({ file }) => file.id === id);
  }

  private update(id: string, change: Partial<UploadEntry>) {
    this.entries = this.entries.map((entry) => (entry.file.id === id ? { ...entry, ...change } : entry));
    this.tellingTimer ??= setTimeout(this.tell, STEPS_TOLD_EVERY_MS);
  }

  private replace(entries: readonly UploadEntry[]) {
    this.entries = entries;
    this.tell();
  }

  private readonly tell = () => {
    clearTimeout(this.tellingTimer);
    this.tellingTimer = undefined;
    for (const listener of this.listeners) listener();
  };
}
