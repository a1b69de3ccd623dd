import { v4 as newName } from 'uuid';
import type { EngineMarks } from '../annotations/EngineMarks';
import { boxOf } from '../annotations/geometry';
import type { History } from '../annotations/History';
import type { MarkEditor } from '../annotations/MarkEditor';
import type { Mark, MarkStore } from '../annotations/MarkStore';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import type { PageFacts } from '../engine/protocol';
import type { FormFields } from '../forms/FormFields';
import { Signal } from '../Signal';
import { turnedSize } from '../view/layout';
import type { PageLayers } from '../view/PageLayers';
import { applyToBox, type Box, contains, overlaps, type Point, seenFromPage } from '../view/pageSpace';

interface RedactionMark {
  id: string;
  page: PageFacts;
  boxes: Box[];
}

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  store: MarkStore;
  editor: MarkEditor;
  engineMarks: EngineMarks;
  forms: FormFields;
  history: History;
  layers: PageLayers;
}

/** What is to be blacked out. The marks live here until they are applied; nobody else gets them. */
export class Redaction {
  readonly marks = new Signal<RedactionMark[]>([]);
  readonly selected = new Signal<string | undefined>(undefined);
  private readonly drawn = new Set<number>();
  private draft?: Pick<RedactionMark, 'page' | 'boxes'>;
  private leave?: () => void;
  /** The pages hold other words now. */
  onApplied?: () => void;

  constructor(private readonly parts: Parts) {
    parts.layers.onMount(({ page }) => this.drawPage(page.key));
    this.marks.watch(() => this.draw());
    this.selected.watch(() => this.draw());
  }

  /** What the finger covers while it moves. */
  showDraft(page: PageFacts, boxes: Box[]) {
    this.draft = boxes.length > 0 ? { page, boxes } : undefined;
    this.drawPage(page.key);
  }

  add(page: PageFacts, boxes: Box[]) {
    if (boxes.length > 0) this.marks.value = [...this.marks.value, { id: newName(), page, boxes }];
  }

  remove(id: string) {
    this.selected.value = undefined;
    this.marks.value = this.marks.value.filter((mark) => mark.id !== id);
  }

  markAt(pageKey: number, point: Point): RedactionMark | undefined {
    return this.marks.value.findLast(
      ({ page, boxes }) => page.key === pageKey && boxes.some((box) => contains(box, point)),
    );
  }

  /** Whoever leaves with marks that aren't applied is asked first; `leave` runs once they are dropped. */
  mayLeave(leave: () => void): boolean {
    if (this.marks.value.length === 0) return true;
    this.leave = leave;
    this.parts.bridge.emit('onShowConfirmApplyRedactPopUp', { redactionMode: 'inprogressRedactionMode' });
    return false;
  }

  askToApply() {
    if (this.marks.value.length === 0) return;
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
    this.marks.value = [];
  }

  async apply() {
    const { bridge, engine, store, editor, engineMarks, forms, history } = this.parts;
    if (this.marks.value.length === 0) return;
    const areas = this.marks.value.map(({ page, boxes }) => ({ pageKey: page.key, boxes }));
    bridge.emit('onDismissLoading', { onDismissLoadingStatus: false });
    const emptied = await forms.emptyUnder(areas);
    try {
      const isCovered = (mark: Mark) =>
        areas.some(
          ({ pageKey, boxes }) => pageKey === mark.pageKey && boxes.some((box) => overlaps(box, boxOf(mark.element))),
        );
      const covered = store.all().filter(isCovered);
      // What answers a covered mark repeats it.
      const names = new Set(covered.map(({ name }) => name));
      const gone = store
        .all()
        .filter(({ name, element }) => names.has(name) || names.has(element.attributes.inreplyto));
      const { marks, replaced } = await engineMarks.collect(new Set(gone.map(({ name }) => name)));
      const removed = gone.flatMap(({ name, pageKey, inFile }) =>
        inFile && pageKey !== undefined ? [{ pageKey, name }] : [],
      );
      const bytes = await engine.redact(areas, marks, [...replaced, ...removed]);
      // Undoing would bring words back.
      for (const { name } of gone) editor.removeForGood(name);
      history.clear();
      this.clear();
      this.onApplied?.();
      forms.announce(emptied);
      const path = { kind: 'file' as const, name: 'document.pdf', mimeType: 'application/pdf', bytes };
      // After the answer to the call, which the app waits for.
      setTimeout(() =>
        bridge.emit('onShowConfirmApplyRedactPopUp', {
          redactionMode: 'saveRedactionDocument',
          isFromPageTool: false,
          path,
        }),
      );
    } catch (error) {
      forms.refill(emptied);
      bridge.emit('onDismissLoading', { onDismissLoadingStatus: true });
      throw error;
    }
  }

  private draw() {
    const keys = new Set([...this.drawn, ...this.marks.value.map(({ page }) => page.key)]);
    for (const key of keys) this.drawPage(key);
  }

  private drawPage(pageKey: number) {
    const holder = this.parts.layers.elementOf(pageKey);
    if (!holder) return;
    holder.querySelector('.redaction-marks')?.remove();
    const draft = this.draft?.page.key === pageKey ? [{ ...this.draft, id: undefined }] : [];
    const marks = [...this.marks.value.filter(({ page }) => page.key === pageKey), ...draft];
    if (marks.length === 0) return;
    this.drawn.add(pageKey);
    const layer = document.createElement('div');
    layer.className = 'redaction-marks';
    for (const { id, page, boxes } of marks) {
      const { width, height } = turnedSize(page);
      for (const box of boxes) {
        const [left, top, right, bottom] = applyToBox(seenFromPage(page), box);
        const element = document.createElement('div');
        if (id && id === this.selected.value) element.className = 'is-selected';
        element.style.cssText = `left:${(left / width) * 100}%;top:${(top / height) * 100}%;width:${((right - left) / width) * 100}%;height:${((bottom - top) / height) * 100}%`;
        layer.append(element);
      }
    }
    holder.append(layer);
  }
}
