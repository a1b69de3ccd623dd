import { v4 as newName } from 'uuid';
import { isWebUrl } from '@/platform/basics/isWebUrl';
import { serviceClock } from '@/platform/basics/serviceClock';
import type { AppBridge } from '../bridge/AppBridge';
import type { Permissions } from '../Permissions';
import type { AnnotationImporter } from './AnnotationImporter';
import { type Annotation, type AnnotationStore, isAsInFile } from './AnnotationStore';
import { isSignature, labelOf } from './annotationKinds';
import type { FieldHistoryChange, History, HistoryChange, Step } from './History';
import { withReplayedEdit } from './History';
import { writePdfDate } from './pdfDate';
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

/** Applies the user's changes: updates the store, adds undo steps and emits events to the app. */
export class AnnotationEditor {
  /** New notes without text. Cancelling one leaves no undo step and emits no deletion. */
  private readonly pendingNotes = new Set<string>();
  /** Stamps whose image is still being uploaded. */
  readonly pendingStamps = new Set<string>();
  /** Annotations that the app or the viewer has made unselectable, whatever their flags say. */
  private readonly unselectable = new Set<string>();
  private readonly guestAnnotations = new Set<string>();
  /** Called when the user first changes an annotation that was still as in the file. */
  onFirstChange?: (annotation: Annotation) => void;
  /** Undoes or redoes changes of form fields. Returns false if none of them applies any more. */
  undoFields?: (changes: FieldHistoryChange[], isRedo: boolean) => boolean;
  /** Called when the user redoes an addition whose image wasn't uploaded yet. */
  restartUpload?: (element: XfdfElement, pageKey: number | undefined) => void;
  /** Called if another user has deleted the page on which the user was drawing or writing. */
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

  canChange(annotation: Annotation): boolean {
    const { element } = annotation;
    return this.isSelectable(annotation) && !flagsOf(element).has('locked') && this.canRemove(annotation);
  }

  /** Locked annotations can't be changed on the page, but the comment panel can still remove them. */
  canRemove({ name, element }: Annotation): boolean {
    // The user created it as a guest, before signing in.
    const author = this.guestAnnotations.has(name) ? this.permissions.user : element.attributes.title;
    return this.permissions.canChange(author);
  }

  canRemoveUnknown() {
    return this.permissions.canAnnotate;
  }

  /** Dates a change of a known annotation. The later of two changes wins for all users. */
  withNewDate(element: XfdfElement): XfdfElement {
    const { date, name } = element.attributes;
    // On the page, comments can be moved and coloured, but not written.
    return withAttributes(element, { date: this.importer.nextDate(name, date, element.name === 'text') });
  }

  /** Adds the name, author and dates of a new annotation. */
  complete(element: XfdfElement): XfdfElement {
    const date = writePdfDate(new Date(serviceClock.now()));
    const { name = newName(), subject = labelOf(element) } = element.attributes;
    if (this.permissions.isGuest) this.guestAnnotations.add(name);
    return withAttributes(element, {
      name,
      subject,
      title: this.permissions.user,
      date,
      creationdate: date,
      flags: 'print',
    });
  }

  /** Check this before adding an annotation: another user may have deleted the page since the user began to draw. */
  isPageThere(pageKey: number) {
    const isThere = this.store.hasPage(pageKey);
    if (!isThere) this.onPageGone?.();
    return isThere;
  }

  /** Returns the annotation with its name, author and dates, even if its page is gone. */
  add(unnamed: XfdfElement, pageKey: number): XfdfElement {
    const element = this.complete(unnamed);
    if (!this.isPageThere(pageKey)) return element;
    const { name } = element.attributes;
    this.store.put(element, pageKey);
    if (element.name === 'text') this.pendingNotes.add(name);
    else this.recordAddition(name);
    this.export('add', name);
    return element;
  }

  /** Adds the undo step of a new annotation, also if its image has to be uploaded before it can be emitted. */
  recordAddition(name: string) {
    const annotation = this.store.get(name);
    if (annotation)
      this.history.add({ annotations: [{ name, pageKey: annotation.pageKey, after: annotation.element }] });
  }

  change(elements: XfdfElement[]) {
    const untouched = elements.flatMap(({ attributes: { name } }) => this.store.get(name) ?? []).filter(isAsInFile);
    const changes = elements.flatMap((element): HistoryChange[] => {
      const { name } = element.attributes;
      const annotation = this.store.get(name);
      if (!annotation || annotation.element === element) return [];
      const { element: after } = this.store.put(this.withNewDate(element), annotation.pageKey);
      return [{ name, pageKey: annotation.pageKey, before: annotation.element, after }];
    });
    if (changes.length === 0) return;
    this.history.add({ annotations: changes });
    for (const { name } of changes) this.export('modify', name);
    for (const annotation of untouched) this.onFirstChange?.(annotation);
  }

  /**
   * Creates one undo step, but emits one event per annotation. Unknown names are emitted too, so that the app deletes
   * them.
   */
  remove(names: string[], isEmitted = true) {
    const changes: HistoryChange[] = [];
    for (const name of names) {
      const annotation = this.store.get(name);
      const isPending = this.isPending(name);
      this.store.remove(name);
      this.pendingNotes.delete(name);
      this.pendingStamps.delete(name);
      if (!isEmitted || isPending) continue;
      if (annotation) changes.push({ name, pageKey: annotation.pageKey, before: annotation.element });
      this.exportDeletion(name, annotation?.element);
    }
    if (changes.length > 0) this.history.add({ annotations: changes });
  }

  /** The eraser changes some annotations and removes others, all in one undo step. */
  changeAndRemove(changed: XfdfElement[], removed: string[]) {
    this.history.beginGroup();
    this.change(changed);
    if (removed.length > 0) this.remove(removed);
    this.history.endGroup();
  }

  /** Removes an annotation without an undo step, since it may repeat redacted text, and without an event. */
  removeForGood(name: string) {
    this.store.remove(name);
    this.pendingNotes.delete(name);
    this.pendingStamps.delete(name);
  }

  private recordDeletion(name: string, element: XfdfElement | undefined) {
    const command = writeDeletion(name, this.importer.nextDate(name, element?.attributes.date));
    this.importer.recordLocalChange(name, command);
    return command;
  }

  private exportDeletion(name: string, element: XfdfElement | undefined) {
    const xfdfCommand = this.recordDeletion(name, element);
    const annotationType = element && isComment(element) ? 'Comment' : 'Removal';
    this.bridge.emit('onExportAnnotationCommand', { action: 'delete', xfdfCommand, annotationType });
  }

  export(action: 'add' | 'modify', name: string) {
    const annotation = this.store.get(name);
    if (!annotation) return;
    const element = this.store.forCommand(annotation);
    const { remoteId } = customData(element);
    if (element.name === 'stamp' && this.bridge.platform === 'android') {
      // The app recognizes signatures by the last tool.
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

  /** Adds an undo step for a change from the comment panel, which sends the command to other users itself. */
  recordCommand(name: string, element: XfdfElement | undefined, command: string) {
    const annotation = this.store.get(name);
    // For undo, a new note exists only once it has text.
    const before = this.pendingNotes.delete(name) ? undefined : annotation?.element;
    if (element) this.store.put(element);
    else this.store.remove(name);
    this.importer.recordLocalChange(name, command);
    const changed = this.store.get(name);
    const { pageKey } = changed ?? annotation ?? {};
    if (before || changed) this.history.add({ annotations: [{ name, pageKey, before, after: changed?.element }] });
  }

  undo() {
    this.history.undo((step) => this.replay(step, true));
  }

  redo() {
    this.history.redo((step) => this.replay(step, false));
  }

  /** Returns undefined if the step no longer applies, for example because another user has removed its annotations. */
  private replay({ annotations, fields = [] }: Step, isUndo: boolean): Step | undefined {
    const results = (isUndo ? [...annotations].reverse() : annotations).map((change) =>
      this.replayChange(change, isUndo),
    );
    const areFieldsBack = fields.length > 0 && this.undoFields?.(fields, !isUndo) === true;
    if (!areFieldsBack && results.every((changes) => !changes)) return undefined;
    const replayed = results.flatMap((changes) => changes ?? []);
    return { annotations: isUndo ? replayed.reverse() : replayed, fields: areFieldsBack ? fields : [] };
  }

  /**
   * Returns the change as it can be replayed in the other direction, nothing if another user has changed the same
   * since, and undefined if it doesn't apply.
   */
  private replayChange(change: HistoryChange, isUndo: boolean): HistoryChange[] | undefined {
    const { name, pageKey } = change;
    const [from, to] = isUndo ? [change.after, change.before] : [change.before, change.after];
    const annotation = this.store.get(name);
    if (from ? !annotation || !(this.isSelectable(annotation) || this.pendingStamps.has(name)) : annotation)
      return undefined;
    if (!to) {
      if (!annotation) return undefined;
      const isUploadCancelled = this.removeOnReplay(annotation, isUndo);
      // Keeps what other users have changed since, for the way back.
      return [{ ...change, [isUndo ? 'after' : 'before']: annotation.element, isUploadCancelled }];
    }
    if (!this.store.hasPage(pageKey)) return undefined;
    if (change.isUploadCancelled) {
      this.restartUpload?.(this.withNewDate(to), pageKey);
      return [{ ...change, isUploadCancelled: false }];
    }
    const next = from && annotation ? withReplayedEdit(annotation.element, from, to) : to;
    if (next === annotation?.element) return [];
    const changed = this.store.put(this.withNewDate(next), pageKey);
    const action = from ? 'modify' : 'add';
    const xfdf = writeAnnotations(action, [this.withoutPicture(this.store.forCommand(changed))]);
    this.importer.recordLocalChange(name, xfdf);
    const step = { annotationId: name, xfdf, action, isDeleteAnnot: false, isUndo };
    this.bridge.emit('handleDataUndoRedoCenter', step);
    return [change];
  }

  /** Returns true if this cancelled the upload of an image. */
  private removeOnReplay(annotation: Annotation, isUndo: boolean): boolean {
    const { name } = annotation;
    const element = this.store.forCommand(annotation);
    const isUploadCancelled = this.pendingStamps.delete(name);
    this.store.remove(name);
    if (isUndo && !isComment(element)) {
      this.exportDeletion(name, element);
      return isUploadCancelled;
    }
    const deletion = this.recordDeletion(name, element);
    const xfdf = isUndo ? writeAnnotations('add', [element]) : deletion;
    const step = { annotationId: name, xfdf, action: 'delete', isDeleteAnnot: isUndo, isUndo };
    this.bridge.emit('handleDataUndoRedoCenter', step);
    return false;
  }

  /** Other clients load an uploaded image by its id, so commands don't contain its data. */
  private withoutPicture(element: XfdfElement): XfdfElement {
    const picture = childNamed(element, 'imagedata');
    const isUploaded = Boolean(customData(element).remoteId) && picture && !isWebUrl(textOf(picture));
    return isUploaded ? withChild(element, 'imagedata', undefined) : element;
  }
}
