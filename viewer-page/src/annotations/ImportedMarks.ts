import { holdsOver } from '@/xfdf/commandReading';
import type { MarkStore } from './MarkStore';
import type { FieldValue } from './XfdfElement';
import { readCommand, writeMarks, type XfdfElement } from './XfdfElement';

/** How long an older state from the service must not undo what just happened. */
const freshMilliseconds = 5000;

interface ImportOptions {
  /** What the service had stored when the document was opened; it may be older than what arrived since. */
  isInitial?: boolean;
  onFields(fields: FieldValue[]): void;
  onSkipped(): void;
}

/** Brings in what others did. It never raises an event, so nothing echoes. */
export class ImportedMarks {
  private readonly changedAt = new Map<string, number>();
  private readonly ownCommands = new Map<string, string>();

  constructor(
    private readonly store: MarkStore,
    private readonly now: () => number = Date.now,
  ) {}

  /** The user changed the mark here; `command` is what the others get. */
  noticeOwnChange(name: string, command: string) {
    this.changedAt.set(name, this.now());
    this.ownCommands.set(name, command);
  }

  private isFresh(name: string) {
    return this.now() - (this.changedAt.get(name) ?? -Infinity) < freshMilliseconds;
  }

  import(commands: string[], { isInitial = false, onFields, onSkipped }: ImportOptions) {
    for (const command of commands) {
      const content = readCommand(command);
      if (!content) {
        onSkipped();
        continue;
      }
      const isAllowed = (name: string) => !(isInitial && this.isFresh(name)) && !this.isOvertaken(name, command);
      for (const mark of content.marks) this.take(mark, isAllowed);
      for (const name of content.deletedNames) {
        if (!(isInitial && this.isFresh(name))) this.remove(name, isInitial);
      }
      if (content.fields.length > 0) onFields(content.fields);
    }
  }

  /** Two people changed the mark at the same moment: everywhere the same one wins. */
  private isOvertaken(name: string, command: string) {
    const own = this.ownCommands.get(name);
    return own !== undefined && this.isFresh(name) && this.store.get(name) !== undefined && holdsOver(own, command);
  }

  private take(mark: XfdfElement, isAllowed: (name: string) => boolean) {
    const { name } = mark.attributes;
    if (!name || !isAllowed(name)) return;
    const known = this.store.get(name);
    // The same again, as at every return from the background: nothing may flicker.
    if (known && writeMarks('add', [this.store.forCommand(known)]) === writeMarks('add', [mark])) return;
    this.store.put(mark);
    this.changedAt.set(name, this.now());
    this.ownCommands.delete(name);
  }

  private remove(name: string, isInitial: boolean) {
    this.store.remove(name);
    if (!isInitial) this.changedAt.set(name, this.now());
  }
}
