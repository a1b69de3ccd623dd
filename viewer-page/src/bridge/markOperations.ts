/*
 * Lets the app list, export, change, select and delete marks by their names. The store holds the
 * marks, and changes replace an element in it under the same page key. Handlers that export, list,
 * delete, reset, select or flag run through `engineMarks.inTurn`, while those for custom data and
 * selectability act at once. Deleting and selecting can throw, but changes to flags and custom
 * data pass over unknown names.
 */
import type { EngineMarks } from '../annotations/EngineMarks';
import type { ImportedMarks } from '../annotations/ImportedMarks';
import type { MarkEditor } from '../annotations/MarkEditor';
import type { MarkStore } from '../annotations/MarkStore';
import {
  customData,
  isHidden,
  withCustomData,
  withFlag,
  writeMarks,
  type XfdfElement,
} from '../annotations/XfdfElement';
import type { FormFields } from '../forms/FormFields';
import type { MarkSelection } from '../selection/MarkSelection';
import type { Operations } from './AppBridge';

interface Parts {
  store: MarkStore;
  editor: MarkEditor;
  imported: ImportedMarks;
  engineMarks: EngineMarks;
  forms: FormFields;
  markSelection: MarkSelection;
}

/** What the app asks about marks, and what it does with them itself. */
export function markOperations(parts: Parts): Operations {
  const { store, editor, imported, engineMarks, forms, markSelection } = parts;

  /** These never fail: a mark may be gone before its upload ends. */
  const changeQuietly = (name: string, change: (element: XfdfElement) => XfdfElement) => {
    const mark = store.get(name);
    if (mark) store.put(change(mark.element), mark.pageKey);
  };

  // Checks all names before removing any, so one refusal leaves every mark in place.
  const deleteMarks: Operations['deleteAnnotationsWithOptions'] = (places, isExported) =>
    engineMarks.inTurn(() => {
      const names = places.map(({ id }) => id);
      const isRefused = names.some((name) => {
        const mark = store.get(name);
        // A secret name needs no further permission. Other names need `mayRemove` if the store has
        // the mark, or `mayRemoveUnknown` if it doesn't.
        return !editor.isSecret(name) && !(mark ? editor.mayRemove(mark) : editor.mayRemoveUnknown());
      });
      if (isRefused) throw new Error('This annotation cannot be removed');
      editor.remove(names, isExported);
    });

  return {
    exportAnnotations: ({ annotList }) =>
      engineMarks.inTurn(() => {
        // An id without a mark gives an empty array, which `flatMap` drops, so only marks still in
        // the store are exported.
        const marks = annotList.flatMap(({ id }) => store.get(id) ?? []);
        return writeMarks(
          'modify',
          marks.map((mark) => store.forCommand(mark)),
        );
      }),
    getAnnotationListOnPage: (pageNumber) =>
      engineMarks.inTurn(() => {
        // The app counts pages from 1 and the store from 0, so page 3 matches index 2.
        const marks = store.all().filter((mark) => store.pageIndexOf(mark) === pageNumber - 1);
        return marks.map(({ name }) => ({ id: name, pageNumber }));
      }),

    deleteAnnotations: (places) => deleteMarks(places, true),
    deleteAnnotationsWithOptions: deleteMarks,
    resetAnnotations: (names) =>
      engineMarks.inTurn(() => {
        for (const name of names) {
          imported.forget(name);
          store.reset(name);
        }
        forms.reset(names);
      }),
    selectAnnotation: (id) =>
      engineMarks.inTurn(() => {
        // An empty id clears the selection.
        if (!id) return markSelection.select(undefined);
        const mark = store.get(id);
        if (!mark) throw new Error('This annotation is gone');
        markSelection.reveal(mark);
        // A hidden mark is revealed but not selected, and an earlier selection doesn't stay
        // either.
        markSelection.select(isHidden(mark.element) ? undefined : id);
      }),
    setFlagsForAnnotations: (changes) =>
      engineMarks.inTurn(() => {
        for (const { id, flag, flagValue } of changes) {
          changeQuietly(id, (element) => withFlag(element, flag, flagValue));
        }
      }),
    getCustomDataForAnnotation(id, _page, key) {
      const mark = store.get(id);
      const value = mark && customData(mark.element)[key];
      // The app gets a string in each case: text as it is, other values as JSON, and an empty
      // string for a missing mark, key or null. So 0 gives `0`, and `{a: 1}` gives `{"a":1}`.
      return value === undefined || value === null ? '' : typeof value === 'string' ? value : JSON.stringify(value);
    },
    setAnnotationCustomData: (id, _page, data) => changeQuietly(id, (element) => withCustomData(element, data)),
    // Keys are removed by setting them to undefined: `['a', 'b']` becomes `{a: undefined, b:
    // undefined}`.
    deleteAnnotationCustomData: (id, _page, keys) =>
      changeQuietly(id, (element) => withCustomData(element, Object.fromEntries(keys.map((key) => [key, undefined])))),
    setAnnotationSelectable: (id, isSelectable) => editor.setSelectable(id, isSelectable),
  };
}
