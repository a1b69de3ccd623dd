import { isRecentChange, isSuperseded } from '@/xfdf/concurrentEdits';
import type { AnnotationStore } from './AnnotationStore';
import type { FieldValue } from './XfdfElement';
import { readCommand, writeAnnotations, type XfdfElement } from './XfdfElement';

interface ImportOptions {
  /** What the service had stored when the document was opened; it may be older than what arrived since. */
  isInitial?: boolean;
  onFields(fields: FieldValue[]): void;
  onSkipped(): void;
}

/** Brings in what others did. It never raises an event, so nothing echoes. */
export class AnnotationImporter {
  private readonly changedAt = new Map<string, number>();
  private readonly localCommands = new Map<string, string>();
  /** What became of marks since the first opening, for a file that takes the open one's place. */
  private savedChanges?: Map<string, XfdfElement | undefined>;

  constructor(
    private readonly store: AnnotationStore,
    private readonly now: () => number = Date.now,
  ) {}

  /** The user changed the mark here; `command` is what the others get. */
  recordLocalChange(name: string, command: string) {
    this.changedAt.set(name, this.now());
    this.localCommands.set(name, command);
  }

  /** The mark's last changes don't count: whatever the service has of it may come, however old. */
  forget(name: string) {
    this.changedAt.delete(name);
    this.localCommands.delete(name);
    this.savedChanges?.delete(name);
  }

  /** The open file becomes another one, and the app will import the list that it fetched at the first opening. */
  saveLocalChanges() {
    if (this.changedAt.size === 0) return;
    const names = new Set([...this.changedAt.keys(), ...(this.savedChanges?.keys() ?? [])]);
    this.savedChanges = new Map(
      [...names].map((name) => {
        const mark = this.store.get(name);
        return [name, mark && this.store.forCommand(mark)];
      }),
    );
  }

  /** The marks of the new file are known; those that changed meanwhile are as they were. */
  restoreLocalChanges() {
    for (const [name, element] of this.savedChanges ?? []) {
      if (element) this.store.put(element);
      else this.store.remove(name);
    }
  }

  /** The first list is through: the next one is new. */
  endInitialImport() {
    this.savedChanges = undefined;
  }

  private isFresh(name: string) {
    return isRecentChange(this.changedAt.get(name), this.now());
  }

  import(commands: string[], { isInitial = false, onFields, onSkipped }: ImportOptions) {
    for (const command of commands) {
      const content = readCommand(command);
      if (!content) {
        onSkipped();
        continue;
      }
      const isOld = (name: string) => isInitial && (this.isFresh(name) || this.savedChanges?.has(name) === true);
      const isAllowed = (name: string) => !isOld(name) && !this.isOverriddenHere(name, command);
      for (const mark of content.marks) this.applyRemoteAnnotation(mark, isAllowed);
      for (const name of content.deletedNames) {
        if (!isOld(name)) this.remove(name, isInitial);
      }
      if (content.fields.length > 0) onFields(content.fields);
    }
  }

  private isOverriddenHere(name: string, command: string) {
    const own = this.localCommands.get(name);
    return own !== undefined && this.isFresh(name) && isSuperseded(command, own);
  }

  private applyRemoteAnnotation(mark: XfdfElement, isAllowed: (name: string) => boolean) {
    const { name } = mark.attributes;
    if (!name || !isAllowed(name)) return;
    const known = this.store.get(name);
    // The same again, as at every return from the background: nothing may flicker.
    if (known && writeAnnotations('add', [this.store.forCommand(known)]) === writeAnnotations('add', [mark])) return;
    this.store.put(mark);
    this.changedAt.set(name, this.now());
    this.localCommands.delete(name);
  }

  private remove(name: string, isInitial: boolean) {
    this.store.remove(name);
    this.localCommands.delete(name);
    if (!isInitial) this.changedAt.set(name, this.now());
  }
}
