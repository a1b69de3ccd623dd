/*
 * Takes annotation commands from the app and either imports them or records them in the editor.
 * Work on annotations runs inside `engineAnnotations.runExclusive`, and unreadable commands are
 * reported through the bridge instead of failing the call. The first import is bracketed by
 * `firstImport.begin` and `end`, and the app can ask whether it has ended.
 */
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationImporter } from '../annotations/AnnotationImporter';
import type { EngineAnnotations } from '../annotations/EngineAnnotations';
import type { FirstImport } from '../annotations/FirstImport';
import type { History } from '../annotations/History';
import { readCommand } from '../annotations/XfdfElement';
import type { FormFields } from '../forms/FormFields';
import type { StampPlacer } from '../stamps/StampPlacer';
import type { AppBridge, Operations } from './AppBridge';

interface Parts {
  bridge: AppBridge;
  editor: AnnotationEditor;
  history: History;
  importer: AnnotationImporter;
  firstImport: FirstImport;
  engineAnnotations: EngineAnnotations;
  forms: FormFields;
  stampPlacer: StampPlacer;
}

interface UndoRedoValue {
  annotationId: string;
  xfdf: string;
  action: string;
}

/**
 * Gives undefined for text that isn't JSON or has no string `xfdf`. A missing id or action becomes
 * an empty string: `{"xfdf":"a"}` gives `a` with both others empty.
 */
function readUndoRedoValue(text: string): UndoRedoValue | undefined {
  try {
    const value: unknown = JSON.parse(text);
    const { annotationId, xfdf, action } = (value ?? {}) as Partial<UndoRedoValue>;
    return typeof xfdf === 'string' ? { annotationId: annotationId ?? '', xfdf, action: action ?? '' } : undefined;
  } catch {
    return undefined;
  }
}

/** Applies changes of annotations and form fields that come from the server, other users or the comment panel. */
export function commandOperations(parts: Parts): Operations {
  const { bridge, editor, history, importer, firstImport, engineAnnotations, forms, stampPlacer } = parts;
  const onSkipped = () => bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'command skipped' });
  // The result of `applyValues` is dropped, so the import doesn't wait for the field values.
  const take = (commands: string[]) =>
    importer.import(commands, { onFields: (values) => void forms.applyValues(values), onSkipped });
  // Makes one record for each annotation in the command. A deleted annotation is recorded with
  // `undefined` in place of its element.
  const record = (command: string, name?: string) => {
    const content = readCommand(command);
    if (!content) return onSkipped();
    for (const element of content.annotations) editor.recordCommand(element.attributes.name, element, command);
    for (const deleted of content.deletedNames) editor.recordCommand(deleted, undefined, command);
    // A command that lists no annotations would leave no record, so the caller's name is used for
    // one. With 0 changed and 0 deleted, name `a1` gives a single record for `a1`.
    if (name && content.annotations.length + content.deletedNames.length === 0) {
      editor.recordCommand(name, undefined, command);
    }
  };

  return {
    importAnnotationCommand(commands, _isInitialLoad, isLastBatch = true, isFirstImport = false) {
      // The first import begins outside the exclusive section, but ends inside it, after the last
      // batch has been taken.
      if (isFirstImport) firstImport.begin();
      return engineAnnotations.runExclusive(() => {
        take(commands);
        if (isLastBatch) firstImport.end();
      });
    },
    importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties(values) {
      // Must be read before `begin`, so that it tells the state before this call. Stamps are
      // migrated only if the first import had not ended by then.
      const isFirst = !firstImport.hasEnded();
      firstImport.begin();
      return engineAnnotations.runExclusive(() => {
        // An unreadable value becomes an empty command, so the list keeps one command per value.
        const commands = values.map((value) => readUndoRedoValue(value)?.xfdf ?? '');
        take(commands);
        firstImport.end();
        if (isFirst) stampPlacer.migrate();
      });
    },
    isFinishImportXfdfFirstTime: () => firstImport.hasEnded(),
    importSingleUndoableAnnotationCommand: (command) => engineAnnotations.runExclusive(() => record(command)),
    saveUndoRedoValue: (values, isImported) =>
      engineAnnotations.runExclusive(() => {
        // The changes of one call are undone in one step.
        if (!isImported) history.beginGroup();
        // An unreadable value is reported and passed over, and the values after it are still
        // handled.
        for (const value of values.map(readUndoRedoValue)) {
          if (!value) onSkipped();
          else if (isImported) take([value.xfdf]);
          else record(value.xfdf, value.annotationId);
        }
        if (!isImported) history.endGroup();
      }),
    beginGroupingUndo: () => history.beginGroup(),
    endGroupingUndo: () => history.endGroup(),
  };
}
