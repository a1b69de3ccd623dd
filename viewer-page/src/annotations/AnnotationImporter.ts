import { isRecentChange, isSuperseded } from '@/xfdf/concurrentEdits';
import type { AnnotationStore } from './AnnotationStore';
import type { FieldValue } from './XfdfElement';
import { readCommand, writeAnnotations, type XfdfElement } from './XfdfElement';

interface ImportOptions {
  /** True for the list that the server had when the document was opened. Newer changes may have arrived since. */
  isInitial?: boolean;
  onFields(fields: FieldValue[]): void;
  onSkipped(): void;
}

/** Applies commands from the server. Emits no events, which would send the changes back. */
export class AnnotationImporter {
  private readonly changedAt = new Map<string, number>();
  private readonly localCommands = new Map<string, string>();
  /**
   * Annotations that have changed since the document was opened; undefined if removed. Needed when another file
   * replaces it.
   */
  private savedChanges?: Map<string, XfdfElement | undefined>;

  constructor(
    private readonly store: AnnotationStore,
    private readonly now: () => number = Date.now,
  ) {}

  /** `command` is what other users receive. */
  recordLocalChange(name: string, command: string) {
    this.changedAt.set(name, this.now());
    this.localCommands.set(name, command);
  }

  /** Lets the next import overwrite the annotation, even with an older version. */
  forget(name: string) {
    this.changedAt.delete(name);
    this.localCommands.delete(name);
    this.savedChanges?.delete(name);
  }

  /**
   * Call this before another file replaces the open one. The app then imports the outdated list from the first opening
   * again.
   */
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

  /** Call this once the annotations of the new file are loaded. */
  restoreLocalChanges() {
    for (const [name, element] of this.savedChanges ?? []) {
      if (element) this.store.put(element);
      else this.store.remove(name);
    }
  }

  /** Call this after the initial list is imported. Later lists are up to date. */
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
    // The app imports everything again when it returns from the background. Unchanged annotations must not flicker.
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
