import { v4 as newName } from 'uuid';
import {
  type MarkedArea,
  REDACTED_TEXT_REMAINS,
  REDACTION_AREA_UNSUITABLE,
} from '@/viewer-bridge/document-view/messages';
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { Annotation, AnnotationStore } from '../annotations/AnnotationStore';
import type { EngineAnnotations } from '../annotations/EngineAnnotations';
import { boxOf } from '../annotations/geometry';
import type { History } from '../annotations/History';
import type { AppBridge } from '../bridge/AppBridge';
import { pdfFile } from '../bridge/pdfFile';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import { EngineError, type PageInfo, type RedactedArea } from '../engine/protocol';
import type { FormFields } from '../forms/FormFields';
import { Signal } from '../Signal';
import type { PageLayers } from '../view/PageLayers';
import type { PageView } from '../view/PageView';
import { overlayBoxes } from '../view/pageOverlay';
import { type Box, contains, overlaps, type Point } from '../view/pageSpace';

interface RedactionArea {
  id: string;
  page: PageInfo;
  boxes: Box[];
}

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  document: OpenDocument;
  store: AnnotationStore;
  editor: AnnotationEditor;
  engineAnnotations: EngineAnnotations;
  forms: FormFields;
  history: History;
  layers: PageLayers;
}

function toAppError(error: unknown) {
  const { kind, attachment } = error instanceof EngineError ? error : {};
  if (kind === 'area') return new Error(REDACTION_AREA_UNSUITABLE);
  if (kind === 'repeated') return new Error([REDACTED_TEXT_REMAINS, attachment].filter(Boolean).join(':'));
  return error;
}

/** Areas that the user has marked for redaction. Other users don't see them. */
export class Redaction {
  readonly areas = new Signal<RedactionArea[]>([]);
  readonly selected = new Signal<string | undefined>(undefined);
  private draft?: Pick<RedactionArea, 'page' | 'boxes'>;
  private leave?: () => void;
  /** Called when the text of the pages has changed. */
  onApplied?: () => void;

  constructor(private readonly parts: Parts) {
    parts.layers.onMount((view) => this.drawPage(view));
    this.areas.watch(() => this.draw());
    this.selected.watch(() => this.draw());
  }

  /** Shows the area that the user is selecting at the moment. */
  showDraft(page: PageInfo, boxes: Box[]) {
    this.draft = boxes.length > 0 ? { page, boxes } : undefined;
    this.draw();
  }

  add(page: PageInfo, boxes: Box[]) {
    if (boxes.length > 0) this.areas.value = [...this.areas.value, { id: newName(), page, boxes }];
  }

  /** The areas by page number, so that they can be restored when the document is reopened. */
  get markedAreas(): MarkedArea[] {
    const { document } = this.parts;
    return this.areas.value.map(({ page, boxes }) => ({ pageNumber: document.indexOfPage(page.key) + 1, boxes }));
  }

  restore(areas: MarkedArea[]) {
    for (const { pageNumber, boxes } of areas) {
      const page = this.parts.document.pages.value[pageNumber - 1];
      if (page) this.add(page, boxes);
    }
  }

  /** `pageNow` returns the current state of a page, or undefined if it was deleted. */
  updatePages(pageNow: (key: number) => PageInfo | undefined) {
    this.areas.value = this.areas.value.flatMap((area) => {
      const page = pageNow(area.page.key);
      return page ? { ...area, page } : [];
    });
  }

  remove(id: string) {
    this.selected.value = undefined;
    this.areas.value = this.areas.value.filter((area) => area.id !== id);
  }

  areaAt(pageKey: number, point: Point): RedactionArea | undefined {
    return this.areas.value.findLast(
      ({ page, boxes }) => page.key === pageKey && boxes.some((box) => contains(box, point)),
    );
  }

  /**
   * Returns false if there are areas that aren't redacted yet. The app then asks the user, and `leave` runs if they are
   * discarded.
   */
  confirmLeave(leave: () => void): boolean {
    if (this.areas.value.length === 0) return true;
    this.leave = leave;
    this.parts.bridge.emit('onShowConfirmApplyRedactPopUp', { redactionMode: 'inprogressRedactionMode' });
    return false;
  }

  async confirmApply() {
    if (this.areas.value.length === 0 || !(await this.parts.document.confirmSignatureLoss())) return;
    this.selected.value = undefined;
    this.parts.bridge.emit('onShowConfirmApplyRedactPopUp', { redactionMode: 'applyRedactionMode' });
  }

  keepEditing() {
    this.leave = undefined;
  }

  discard() {
    this.clear();
    const { leave } = this;
    this.leave = undefined;
    leave?.();
  }

  clear() {
    this.selected.value = undefined;
    this.areas.value = [];
  }

  /** Includes replies, because they may repeat redacted text. */
  private annotationsUnder(areas: RedactedArea[]): Annotation[] {
    const annotations = this.parts.store.all();
    const isCovered = ({ pageKey, element }: Annotation) =>
      areas.some((area) => area.pageKey === pageKey && area.boxes.some((box) => overlaps(box, boxOf(element))));
    const covered = this.parts.store.withReplies(annotations.filter(isCovered).map(({ name }) => name));
    return annotations.filter(({ name }) => covered.has(name));
  }

  apply(): Promise<void> {
    return this.parts.engineAnnotations.runExclusive(() => this.redactAreas());
  }

  private async redactAreas() {
    const { bridge, engine, document, store, editor, engineAnnotations, forms, history } = this.parts;
    if (this.areas.value.length === 0) return;
    const areas = this.areas.value.map(({ page, boxes }) => ({ pageKey: page.key, boxes }));
    bridge.emit('onDismissLoading', { onDismissLoadingStatus: false });
    try {
      const gone = this.annotationsUnder(areas);
      const { written, replaced } = await engineAnnotations.collect(new Set(gone.map(({ name }) => name)));
      const { bytes, clearedFields } = await engine.redact(areas, written, replaced);
      // Their originals in the file may have been in a redacted area.
      for (const { name } of replaced) store.markReplaced(name);
      const redactedAreas = areas.map(({ pageKey, boxes }) => ({ pageIndex: document.indexOfPage(pageKey), boxes }));
      document.appliedChanges.push({ kind: 'redact', areas: redactedAreas });
      const { pageRevision } = bridge;
      // No events: if the file can't be stored, other users keep these annotations. Undo would bring redacted text back.
      for (const { name } of gone) editor.removeForGood(name);
      history.clear();
      this.clear();
      this.onApplied?.();
      const fields = forms.clearRedactedFields(clearedFields);
      // Emit this after the response, for which the app waits. `pageRevision` belongs to the file, since pages may have
      // changed by then.
      setTimeout(() =>
        bridge.emit('onShowConfirmApplyRedactPopUp', {
          redactionMode: 'saveRedactionDocument',
          isFromPageTool: false,
          path: pdfFile(bytes),
          pageRevision,
          deletedAnnotIds: gone.map(({ name }) => name),
          clearedFields: fields,
          redactedAreas,
        }),
      );
    } catch (error) {
      bridge.emit('onDismissLoading', { onDismissLoadingStatus: true });
      throw toAppError(error);
    }
  }

  private draw() {
    for (const view of this.parts.layers.views()) this.drawPage(view);
  }

  private drawPage(view: PageView) {
    const draft = this.draft ? [{ ...this.draft, id: '' }] : [];
    const areas = [...this.areas.value, ...draft].filter(({ page }) => page.key === view.page.key);
    const boxes = areas.flatMap(({ id, boxes }) =>
      boxes.map((box) => ({ box, className: id === this.selected.value ? 'is-selected' : '' })),
    );
    overlayBoxes(view, 'redaction-areas', boxes);
  }
}
