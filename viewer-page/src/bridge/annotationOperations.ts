import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { AnnotationImporter } from '../annotations/AnnotationImporter';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { EngineAnnotations } from '../annotations/EngineAnnotations';
import {
  customData,
  isHidden,
  withCustomData,
  withFlag,
  writeAnnotations,
  type XfdfElement,
} from '../annotations/XfdfElement';
import type { FormFields } from '../forms/FormFields';
import type { AnnotationSelection } from '../selection/AnnotationSelection';
import type { Operations } from './AppBridge';

interface Parts {
  store: AnnotationStore;
  editor: AnnotationEditor;
  importer: AnnotationImporter;
  engineAnnotations: EngineAnnotations;
  forms: FormFields;
  annotationSelection: AnnotationSelection;
}

export function annotationOperations(parts: Parts): Operations {
  const { store, editor, importer, engineAnnotations, forms, annotationSelection } = parts;

  /** Doesn't fail if the annotation is missing: it may be deleted before its upload ends. */
  const changeQuietly = (name: string, change: (element: XfdfElement) => XfdfElement) => {
    const mark = store.get(name);
    if (mark) store.put(change(mark.element), mark.pageKey);
  };

  const deleteIfAllowed: Operations['deleteAnnotationsWithOptions'] = (places, isExported) =>
    engineAnnotations.runExclusive(() => {
      const names = places.map(({ id }) => id);
      const isRefused = names.some((name) => {
        const mark = store.get(name);
        return !editor.isPending(name) && !(mark ? editor.canRemove(mark) : editor.canRemoveUnknown());
      });
      if (isRefused) throw new Error('This annotation cannot be removed');
      editor.remove(names, isExported);
    });

  return {
    exportAnnotations: ({ annotList }) =>
      engineAnnotations.runExclusive(() => {
        const marks = annotList.flatMap(({ id }) => store.get(id) ?? []);
        return writeAnnotations(
          'modify',
          marks.map((mark) => store.forCommand(mark)),
        );
      }),
    getAnnotationListOnPage: (pageNumber) =>
      engineAnnotations.runExclusive(() => {
        const marks = store.all().filter((mark) => store.pageIndexOf(mark) === pageNumber - 1);
        return marks.map(({ name }) => ({ id: name, pageNumber }));
      }),

    deleteAnnotations: (places) => deleteIfAllowed(places, true),
    deleteAnnotationsWithOptions: deleteIfAllowed,
    resetAnnotations: (names) =>
      engineAnnotations.runExclusive(() => {
        for (const name of names) {
          importer.forget(name);
          store.reset(name);
        }
        forms.reset(names);
      }),
    selectAnnotation: (id) =>
      engineAnnotations.runExclusive(() => {
        if (!id) return annotationSelection.select(undefined);
        const mark = store.get(id);
        if (!mark) throw new Error('This annotation is gone');
        annotationSelection.reveal(mark);
        annotationSelection.select(isHidden(mark.element) ? undefined : id);
      }),
    setFlagsForAnnotations: (changes) =>
      engineAnnotations.runExclusive(() => {
        for (const { id, flag, flagValue } of changes) {
          changeQuietly(id, (element) => withFlag(element, flag, flagValue));
        }
      }),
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
