import { dispatch } from '@/services/storeAccess';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';

const WRITE_DEBOUNCE_MS = 200;

/** Writes a burst of annotation changes into the comment maps at once, when it has ended. */
export function createMergeSchedule() {
  let waiting: AnnotationItem[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  const write = () => {
    clearTimeout(timer);
    // Folded into the maps as they are by now, so that nothing written meanwhile is lost.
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
    /** Before the pages change: what waits names them as they are until then. */
    write,
    /** The document is closed, and with it the maps. */
    stop() {
      clearTimeout(timer);
      waiting = [];
    },
  };
}
