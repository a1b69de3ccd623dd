/*
 * Builds the operations with which the app reads, exports, changes, selects and deletes
 * annotations by name. Most run their body through `engineAnnotations.runExclusive`; those for
 * custom data and selectability go straight to the store or editor. An error thrown here reaches
 * the app as the message of a failed call, whereas changes to flags and custom data skip missing
 * annotations.
 */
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
    const annotation = store.get(name);
    if (annotation) store.put(change(annotation.element), annotation.pageKey);
  };

  // Deletes all the given annotations or none: every name is checked before the first removal.
  const deleteIfAllowed: Operations['deleteAnnotationsWithOptions'] = (annotations, isExported) =>
    engineAnnotations.runExclusive(() => {
      const names = annotations.map(({ id }) => id);
      const isRefused = names.some((name) => {
        const annotation = store.get(name);
        // Pending annotations need no permission. For a name that the store doesn't know, the
        // editor decides without an annotation.
        return !editor.isPending(name) && !(annotation ? editor.canRemove(annotation) : editor.canRemoveUnknown());
      });
      if (isRefused) throw new Error('This annotation cannot be removed');
      editor.remove(names, isExported);
    });

  return {
    exportAnnotations: ({ annotList }) =>
      engineAnnotations.runExclusive(() => {
        // Names missing from the store are left out, so the export can hold fewer annotations than
        // requested.
        const annotations = annotList.flatMap(({ id }) => store.get(id) ?? []);
        return writeAnnotations(
          'modify',
          annotations.map((annotation) => store.forCommand(annotation)),
        );
      }),
    getAnnotationListOnPage: (pageNumber) =>
      engineAnnotations.runExclusive(() => {
        // The app counts pages from 1, the store from 0.
        const annotations = store.all().filter((annotation) => store.pageIndexOf(annotation) === pageNumber - 1);
        return annotations.map(({ name }) => ({ id: name, pageNumber }));
      }),

    deleteAnnotations: (annotations) => deleteIfAllowed(annotations, true),
    deleteAnnotationsWithOptions: deleteIfAllowed,
    resetAnnotations: (names) =>
      engineAnnotations.runExclusive(() => {
        for (const name of names) {
          // The importer and the store are both reset for each name before the form fields, which
          // take the whole list at once.
          importer.forget(name);
          store.reset(name);
        }
        forms.reset(names);
      }),
    selectAnnotation: (id) =>
      engineAnnotations.runExclusive(() => {
        // An empty id clears the selection.
        if (!id) return annotationSelection.select(undefined);
        const annotation = store.get(id);
        if (!annotation) throw new Error('This annotation is gone');
        annotationSelection.reveal(annotation);
        // A hidden annotation can't stay selected, so asking for one clears the selection after
        // `reveal`.
        annotationSelection.select(isHidden(annotation.element) ? undefined : id);
      }),
    setFlagsForAnnotations: (changes) =>
      engineAnnotations.runExclusive(() => {
        for (const { id, flag, flagValue } of changes) {
          // The element is read from the store for each change, so several flags for the same
          // annotation add up.
          changeQuietly(id, (element) => withFlag(element, flag, flagValue));
        }
      }),
    getCustomDataForAnnotation(id, _page, key) {
      const annotation = store.get(id);
      const value = annotation && customData(annotation.element)[key];
      // A missing annotation, a missing key and null all give an empty string. Strings are
      // returned unquoted and other values as JSON, so the number 5 and the string "5" look the
      // same to the app, while false and 0 are kept as text.
      return value === undefined || value === null ? '' : typeof value === 'string' ? value : JSON.stringify(value);
    },
    setAnnotationCustomData: (id, _page, data) => changeQuietly(id, (element) => withCustomData(element, data)),
    // Deletion is a change to undefined: the keys a and b become an object in which both are
    // present without a value.
    deleteAnnotationCustomData: (id, _page, keys) =>
      changeQuietly(id, (element) => withCustomData(element, Object.fromEntries(keys.map((key) => [key, undefined])))),
    setAnnotationSelectable: (id, isSelectable) => editor.setSelectable(id, isSelectable),
  };
}
