import { dispatch } from '@/services/storeAccess';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';

const WRITE_DEBOUNCE_MS = 200;

/** Debounces annotation changes, then writes them into the comment maps together. */
export function createMergeSchedule() {
  let waiting: AnnotationItem[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  const write = () => {
    clearTimeout(timer);
    // The reducer merges into the current maps, so changes made in the meantime aren't lost.
    const annotations = waiting;
    waiting = [];
    if (annotations.length > 0) dispatch(mergeCommentsObject({ annotations }));
  };

  return {
    schedule(annotations: AnnotationItem[]) {
      waiting.push(...annotations);
      clearTimeout(timer);
      timer = setTimeout(write, WRITE_DEBOUNCE_MS);
    },
    /** Call this before the pages change, because scheduled changes have the old page numbers. */
    write,
    /** Call this when the document closes, because its comment maps are gone. */
    stop() {
      clearTimeout(timer);
      waiting = [];
    },
  };
}
