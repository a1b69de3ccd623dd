import type { EngineMarks } from '../annotations/EngineMarks';
import type { History } from '../annotations/History';
import type { ImportedMarks } from '../annotations/ImportedMarks';
import type { MarkEditor } from '../annotations/MarkEditor';
import type { MarkStore } from '../annotations/MarkStore';
import {
  customData,
  type FieldValue,
  isHidden,
  readCommand,
  withCustomData,
  withFlag,
  writeMarks,
  type XfdfElement,
} from '../annotations/XfdfElement';
import type { MarkSelection } from '../selection/MarkSelection';
import type { AppBridge, Operations } from './AppBridge';

interface Parts {
  bridge: AppBridge;
  store: MarkStore;
  editor: MarkEditor;
  history: History;
  imported: ImportedMarks;
  engineMarks: EngineMarks;
  setFields(fields: FieldValue[]): void;
  resetFields(names: string[]): void;
  markSelection: MarkSelection;
  /** Android road: the service's marks are all here. */
  onFirstImport(): void;
  firstImport: { begin(): void; end(): void; hasEnded(): boolean };
}

interface UndoRedoValue {
  annotationId: string;
  xfdf: string;
  action: string;
}

function readUndoRedoValue(text: string): UndoRedoValue | undefined {
  try {
    const value: unknown = JSON.parse(text);
    const { annotationId, xfdf, action } = (value ?? {}) as Partial<UndoRedoValue>;
    return typeof xfdf === 'string' ? { annotationId: annotationId ?? '', xfdf, action: action ?? '' } : undefined;
  } catch {
    return undefined;
  }
}

export function markOperations(parts: Parts): Operations {
  const { bridge, store, editor, history, imported, engineMarks, setFields, resetFields, firstImport, markSelection } =
    parts;
  const onSkipped = () => bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'command skipped' });
  const takeIn = async (commands: string[], isInitial: boolean) => {
    await engineMarks.known();
    imported.import(commands, { isInitial, onFields: setFields, onSkipped });
  };

  /** These never fail: a mark may be gone before its upload ends. */
  const changeQuietly = (name: string, change: (element: XfdfElement) => XfdfElement) => {
    const mark = store.get(name);
    if (mark) store.put(change(mark.element), mark.pageKey);
  };

  const record = (command: string, name?: string) => {
    const content = readCommand(command);
    if (!content) return onSkipped();
    for (const mark of content.marks) editor.recordCommand(mark.attributes.name, mark);
    for (const deleted of content.deletedNames) editor.recordCommand(deleted, undefined);
    if (name && content.marks.length + content.deletedNames.length === 0) editor.recordCommand(name, undefined);
  };

  const deleteMarks: Operations['deleteAnnotationsWithOptions'] = async (places, isExported) => {
    await engineMarks.known();
    const names = places.map(({ id }) => id);
    const isRefused = names.some((name) => {
      const mark = store.get(name);
      return !editor.isSecret(name) && !(mark ? editor.mayRemove(mark) : editor.mayRemoveUnknown());
    });
    if (isRefused) throw new Error('This annotation cannot be removed');
    editor.remove(names, isExported);
  };

  return {
    async importAnnotationCommand(commands, isInitialLoad, isLastBatch = true, isFirstImport = false) {
      if (isFirstImport) firstImport.begin();
      const isInitial = isInitialLoad && isFirstImport;
      await takeIn(commands, isInitial);
      if (!isLastBatch) return;
      firstImport.end();
      if (isInitial) imported.endOldList();
    },
    async importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties(values) {
      const isFirst = !firstImport.hasEnded();
      firstImport.begin();
      await takeIn(
        values.map((value) => readUndoRedoValue(value)?.xfdf ?? ''),
        true,
      );
      firstImport.end();
      imported.endOldList();
      if (isFirst) parts.onFirstImport();
    },
    isFinishImportXfdfFirstTime: () => firstImport.hasEnded(),
    async importSingleUndoableAnnotationCommand(command) {
      await engineMarks.known();
      record(command);
    },
    async saveUndoRedoValue(values, isImported) {
      await engineMarks.known();
      for (const value of values.map(readUndoRedoValue)) {
        if (!value) onSkipped();
        else if (isImported) imported.import([value.xfdf], { onFields: setFields, onSkipped });
        else record(value.xfdf, value.annotationId);
      }
    },
    beginGroupingUndo: () => history.beginGroup(),
    endGroupingUndo: () => history.endGroup(),

    async exportAnnotations({ annotList }) {
      await engineMarks.known();
      return writeMarks(
        'modify',
        annotList.flatMap(({ id }) => {
          const mark = store.get(id);
          return mark ? [store.forCommand(mark)] : [];
        }),
      );
    },
    async getAnnotationListOnPage(pageNumber) {
      await engineMarks.known();
      return store.all().flatMap((mark) => {
        const isThere = store.pageIndexOf(mark) === pageNumber - 1;
        return isThere ? [{ id: mark.name, pageNumber }] : [];
      });
    },

    deleteAnnotations: (places) => deleteMarks(places, true),
    deleteAnnotationsWithOptions: deleteMarks,
    async resetAnnotations(names) {
      await engineMarks.known();
      for (const name of names) {
        imported.forget(name);
        store.reset(name);
      }
      resetFields(names);
    },
    async selectAnnotation(id) {
      await engineMarks.known();
      if (!id) return markSelection.select(undefined);
      const mark = store.get(id);
      if (!mark) throw new Error('This annotation is gone');
      markSelection.reveal(mark);
      markSelection.select(isHidden(mark.element) ? undefined : id);
    },
    async setFlagsForAnnotations(changes) {
      await engineMarks.known();
      for (const { id, flag, flagValue } of changes) changeQuietly(id, (element) => withFlag(element, flag, flagValue));
    },
    getCustomDataForAnnotation(id, _page, key) {
      const mark = store.get(id);
      const value = mark && customData(mark.element)[key];
      return value === undefined || value === null ? '' : typeof value === 'string' ? value : JSON.stringify(value);
    },
    setAnnotationCustomData: (id, _page, data) => changeQuietly(id, (element) => withCustomData(element, data)),
    deleteAnnotationCustomData: (id, _page, keys) =>
      changeQuietly(id, (element) => withCustomData(element, Object.fromEntries(keys.map((key) => [key, undefined])))),
    setAnnotationSelectable: (id, isSelectable) => editor.setSelectable(id, isSelectable),
  };
}
