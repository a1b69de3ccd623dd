import { changeDateAfter, minorChangeDateAfter } from '@/xfdf/annotationElement';
import { getDateFromXfdf } from '@/xfdf/commandReading';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import type { AnnotationStore } from './AnnotationStore';
import { readPdfDate } from './pdfDate';
import type { FieldValue } from './XfdfElement';
import { readCommand, writeAnnotations, type XfdfElement } from './XfdfElement';

interface ImportOptions {
  onFields(fields: FieldValue[]): void;
  onSkipped(): void;
}

/**
 * Applies commands from the server, unless a newer version of the annotation is known. Emits no events, which would
 * send the changes back.
 */
export class AnnotationImporter {
  /** The newest command of each annotation, local or remote. Also of deleted ones. */
  private readonly versions = new Map<string, string>();
  /** The annotations in `versions` when another file replaced the open one; undefined if deleted. */
  private savedChanges = new Map<string, XfdfElement | undefined>();

  constructor(private readonly store: AnnotationStore) {}

  /** `command` is what other users receive. */
  recordLocalChange(name: string, command: string) {
    this.versions.set(name, command);
  }

  /** Returns the date for the next local change. `dateInFile` is for annotations that nobody has changed yet. */
  nextDate(name: string, dateInFile?: string, isMinor = false): string {
    const version = this.versions.get(name);
    const before = version === undefined ? readPdfDate(dateInFile) : getDateFromXfdf(version);
    return isMinor ? minorChangeDateAfter(before) : changeDateAfter(before);
  }

  /** Lets the next import overwrite the annotation, even with an older version. */
  forget(name: string) {
    this.versions.delete(name);
    this.savedChanges.delete(name);
  }

  /** Call this before another file replaces the open one. That file may lack the latest changes. */
  saveLocalChanges() {
    this.savedChanges = new Map(
      [...this.versions.keys()].map((name) => {
        const annotation = this.store.get(name);
        return [name, annotation && this.store.forCommand(annotation)];
      }),
    );
  }

  /** Call this once the annotations of the new file are loaded. */
  restoreLocalChanges() {
    for (const [name, element] of this.savedChanges) {
      if (element) this.store.put(element);
      else this.store.remove(name);
    }
  }

  import(commands: string[], { onFields, onSkipped }: ImportOptions) {
    for (const command of commands) {
      const content = readCommand(command);
      if (!content) {
        onSkipped();
        continue;
      }
      for (const element of content.annotations) {
        const { name } = element.attributes;
        if (name && this.accept(name, command)) this.show(element);
      }
      for (const name of content.deletedNames) if (this.accept(name, command)) this.store.remove(name);
      if (content.fields.length > 0) onFields(content.fields);
    }
  }

  private accept(name: string, command: string): boolean {
    const known = this.versions.get(name);
    if (known !== undefined && isSuperseded(command, known)) return false;
    this.versions.set(name, command);
    return true;
  }

  private show(element: XfdfElement) {
    const known = this.store.get(element.attributes.name);
    // The app imports everything again when it returns from the background. Unchanged annotations must not flicker.
    if (known && writeAnnotations('add', [this.store.forCommand(known)]) === writeAnnotations('add', [element])) return;
    this.store.put(element);
  }
}
