import { v4 as newName } from 'uuid';
import type { AppBridge } from '../bridge/AppBridge';
import type { Permissions } from '../Permissions';
import type { AnnotationImporter } from './AnnotationImporter';
import { type Annotation, type AnnotationStore, isAsInFile } from './AnnotationStore';
import { isSignature, labelOf } from './annotationKinds';
import type { FieldHistoryChange, History, HistoryChange, Step } from './History';
import { withDifference } from './History';
import { readPdfDate, writePdfDate } from './pdfDate';
import {
  childNamed,
  customData,
  flagsOf,
  isReply,
  textOf,
  withAttributes,
  withChild,
  writeAnnotations,
  writeDeletion,
  type XfdfElement,
} from './XfdfElement';

const isComment = (element: XfdfElement) =>
  isReply(element) || ['Comment', 'Sticky Note'].includes(element.attributes.subject ?? '');

const isUrl = (text: string) => /^https?:/i.test(text);

/** The hand of the user: every change goes through here into the store, the history and out to the others. */
export class AnnotationEditor {
  /** Notes that wait for their text. Nobody else knows them, and they leave no trace when they are given up. */
  private readonly pendingNotes = new Set<string>();
  /** Marks whose picture is on its way up. */
  readonly pendingStamps = new Set<string>();
  /** The app asked to keep hands off them. */
  private readonly unselectable = new Set<string>();
  private readonly guestMarks = new Set<string>();
  /** The first own change of a mark that was as the file has it. */
  onFirstChange?: (mark: Annotation) => void;
  /** False when nothing is left to take back. */
  undoFields?: (changes: FieldHistoryChange[], isRedo: boolean) => boolean;
  /** A colleague removed the page on which somebody drew or wrote. */
  onPageGone?: () => void;

  constructor(
    private readonly bridge: AppBridge,
    private readonly store: AnnotationStore,
    private readonly history: History,
    private readonly importer: AnnotationImporter,
    private readonly permissions: Permissions,
  ) {}

  find(name: string): XfdfElement | undefined {
    return this.store.get(name)?.element;
  }

  isUnfinished({ name }: { name: string }) {
    return this.pendingNotes.has(name);
  }

  isPending(name: string) {
    return this.pendingNotes.has(name) || this.pendingStamps.has(name);
  }

  setSelectable(name: string, isSelectable: boolean) {
    if (isSelectable) {
      this.unselectable.delete(name);
      this.pendingStamps.delete(name);
    } else this.unselectable.add(name);
    this.store.refresh(name);
  }

  isSelectable({ name, element }: Annotation): boolean {
    return !this.unselectable.has(name) && !this.pendingStamps.has(name) && !flagsOf(element).has('readonly');
  }

  canChange(mark: Annotation): boolean {
    const { element } = mark;
    return this.isSelectable(mark) && !flagsOf(element).has('locked') && this.canRemove(mark);
  }

  /** Whoever may change a mark may remove it. A lock holds against fingers, not against the comment panel. */
  canRemove({ name, element }: Annotation): boolean {
    // Made here before signing in.
    const author = this.guestMarks.has(name) ? this.permissions.user : element.attributes.title;
    return this.permissions.canChange(author);
  }

  canRemoveUnknown() {
    return this.permissions.canAnnotate;
  }

  /** Later than the state that it came from, also within one second: of two changes the later holds on every screen. */
  private withNewDate(element: XfdfElement, { attributes: { date } } = element) {
    const before = readPdfDate(date)?.getTime() ?? 0;
    return withAttributes(element, { date: writePdfDate(new Date(Math.max(Date.now(), before + 1000))) });
  }

  /** Gives a new mark what all of them carry: its name, its author and its dates. */
  complete(element: XfdfElement): XfdfElement {
    const date = writePdfDate(new Date());
    const { name = newName(), subject = labelOf(element) } = element.attributes;
    if (this.permissions.isGuest) this.guestMarks.add(name);
    return withAttributes(element, {
      name,
      subject,
      title: this.permissions.user,
      date,
      creationdate: date,
      flags: 'print',
    });
  }

  /** To be asked before a mark comes onto a page that was there when its drawing began. */
  isPageThere(pageKey: number) {
    const isThere = this.store.hasPage(pageKey);
    if (!isThere) this.onPageGone?.();
    return isThere;
  }

  /** Returns the mark as it was added. */
  add(unnamed: XfdfElement, pageKey: number): XfdfElement {
    const element = this.complete(unnamed);
    if (!this.isPageThere(pageKey)) return element;
    const { name } = element.attributes;
    this.store.put(element, pageKey);
    if (element.name === 'text') this.pendingNotes.add(name);
    else this.history.add({ marks: [{ name, pageKey, after: element }] });
    this.export('add', name);
    return element;
  }

  /** For marks that came onto the page before they could be told. */
  recordAddition(name: string) {
    const mark = this.store.get(name);
    if (mark) this.history.add({ marks: [{ name, pageKey: mark.pageKey, after: mark.element }] });
  }

  change(elements: XfdfElement[]) {
    const untouched = elements.flatMap(({ attributes: { name } }) => this.store.get(name) ?? []).filter(isAsInFile);
    const marks = elements.flatMap((element): HistoryChange[] => {
      const { name } = element.attributes;
      const mark = this.store.get(name);
      if (!mark || mark.element === element) return [];
      const after = this.withNewDate(element, mark.element);
      this.store.put(after, mark.pageKey);
      return [{ name, pageKey: mark.pageKey, before: mark.element, after }];
    });
    if (marks.length === 0) return;
    this.history.add({ marks });
    for (const { name } of marks) this.export('modify', name);
    for (const mark of untouched) this.onFirstChange?.(mark);
  }

  /** One step, one event a mark. Unknown names are told too, so that the app can get rid of them. */
  remove(names: string[], isEmitted = true) {
    const marks: HistoryChange[] = [];
    for (const name of names) {
      const mark = this.store.get(name);
      const isPending = this.isPending(name);
      this.store.remove(name);
      this.pendingNotes.delete(name);
      this.pendingStamps.delete(name);
      if (!isEmitted || isPending) continue;
      if (mark) marks.push({ name, pageKey: mark.pageKey, before: mark.element });
      this.exportDeletion(name, mark?.element);
    }
    if (marks.length > 0) this.history.add({ marks });
  }

  /** Rubbing changes some marks and removes others; it is one step all the same. */
  changeAndRemove(changed: XfdfElement[], removed: string[]) {
    this.history.beginGroup();
    this.change(changed);
    if (removed.length > 0) this.remove(removed);
    this.history.endGroup();
  }

  /** No way back: the mark told of something that was blacked out. `isEmitted`: nobody else tells the others. */
  removeForGood(name: string, isEmitted: boolean) {
    this.store.remove(name);
    if (isEmitted && !this.isPending(name)) this.exportDeletion(name, undefined);
    this.pendingNotes.delete(name);
    this.pendingStamps.delete(name);
  }

  private exportDeletion(name: string, element: XfdfElement | undefined) {
    const xfdfCommand = writeDeletion(name);
    this.importer.recordLocalChange(name, xfdfCommand);
    const annotationType = element && isComment(element) ? 'Comment' : 'Removal';
    this.bridge.emit('onExportAnnotationCommand', { action: 'delete', xfdfCommand, annotationType });
  }

  export(action: 'add' | 'modify', name: string) {
    const mark = this.store.get(name);
    if (!mark) return;
    const element = this.store.forCommand(mark);
    const { remoteId } = customData(element);
    if (element.name === 'stamp' && this.bridge.platform === 'android') {
      // The app tells signatures from other stamps by the last tool.
      const tool = isSignature(element) ? 'AnnotationCreateSignature' : 'AnnotationCreateStamp';
      this.bridge.emit('onToolChanged', { previousTool: tool, tool });
    }
    const xfdfCommand = writeAnnotations(action, [element]);
    this.importer.recordLocalChange(name, xfdfCommand);
    this.bridge.emit('onExportAnnotationCommand', {
      action,
      xfdfCommand,
      annotationType: labelOf(element),
      ...(typeof remoteId === 'string' && { imageRemoteId: remoteId }),
    });
  }

  /** The comment panel changed a mark or a reply and tells the others itself; here it becomes a step. */
  recordCommand(name: string, after: XfdfElement | undefined) {
    const mark = this.store.get(name);
    // A note begins to exist when it gets its text.
    const before = this.pendingNotes.delete(name) ? undefined : mark?.element;
    if (after) this.store.put(after);
    else this.store.remove(name);
    const pageKey = this.store.get(name)?.pageKey ?? mark?.pageKey;
    if (before || after) this.history.add({ marks: [{ name, pageKey, before, after }] });
  }

  undo() {
    for (let step = this.history.takeUndo(); step; step = this.history.takeUndo()) {
      if (this.replay(step, true)) return;
    }
  }

  redo() {
    for (let step = this.history.takeRedo(); step; step = this.history.takeRedo()) {
      if (this.replay(step, false)) return;
    }
  }

  /** False when none of the step's marks is there any more, nor a value that it set. */
  private replay({ marks, fields = [] }: Step, isUndo: boolean): boolean {
    const changes = marks.map(({ before, after, ...change }) =>
      isUndo ? { ...change, before: after, after: before } : { ...change, before, after },
    );
    const results = (isUndo ? changes.reverse() : changes).map((change) => this.replayChange(change, isUndo));
    const areFieldsBack = fields.length > 0 && this.undoFields?.(fields, !isUndo);
    return areFieldsBack || results.includes(true);
  }

  private replayChange({ name, pageKey, before, after }: HistoryChange, isUndo: boolean): boolean {
    const mark = this.store.get(name);
    if (before ? !mark || !this.isSelectable(mark) : mark) return false;
    if (!after) {
      if (mark) this.removeOnReplay(mark, isUndo);
      return true;
    }
    if (!this.store.hasPage(pageKey)) return false;
    const next = this.withNewDate(
      before && mark ? withDifference(mark.element, before, after) : after,
      mark?.element ?? after,
    );
    const changed = this.store.put(next, pageKey);
    const action = before ? 'modify' : 'add';
    const xfdf = writeAnnotations(action, [this.withoutPicture(this.store.forCommand(changed))]);
    this.importer.recordLocalChange(name, xfdf);
    this.bridge.emit('handleDataUndoRedoCenter', { annotationId: name, xfdf, action, isDeleteAnnot: false });
    return true;
  }

  private removeOnReplay(mark: Annotation, isUndo: boolean) {
    const { name } = mark;
    const element = this.store.forCommand(mark);
    this.store.remove(name);
    if (isUndo && !isComment(element)) {
      this.exportDeletion(name, element);
      return;
    }
    const xfdf = isUndo ? writeAnnotations('add', [element]) : writeDeletion(name);
    this.importer.recordLocalChange(name, writeDeletion(name));
    this.bridge.emit('handleDataUndoRedoCenter', { annotationId: name, xfdf, action: 'delete', isDeleteAnnot: isUndo });
  }

  /** An uploaded picture travels as its address only. */
  private withoutPicture(element: XfdfElement): XfdfElement {
    const picture = childNamed(element, 'imagedata');
    const isUploaded = Boolean(customData(element).remoteId) && picture && !isUrl(textOf(picture));
    return isUploaded ? withChild(element, 'imagedata', undefined) : element;
  }
}
