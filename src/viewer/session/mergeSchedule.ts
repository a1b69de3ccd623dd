import type { AnnotationItem } from '@/xfdf/annotationDetail';
import type { OpenViewer } from './OpenViewer';

const WRITE_DEBOUNCE_MS = 200;

/** Debounces annotation changes, then writes them into the comment maps together. */
export function createMergeSchedule(viewer: OpenViewer) {
  let waiting: AnnotationItem[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  const write = () => {
    clearTimeout(timer);
    // The reducer merges into the current maps, so changes made in the meantime aren't lost.
    const annotations = waiting;
    waiting = [];
    viewer.mergeComments(annotations);
  };

  return {
    schedule(annotations: AnnotationItem[]) {
      waiting.push(...annotations);
      clearTimeout(timer);
      timer = setTimeout(write, WRITE_DEBOUNCE_MS);
    },
    /** Call this before the pages change, because scheduled changes have the old page numbers. */
    write,
  };
}
