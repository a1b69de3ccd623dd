import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import type { MapPageIndex } from '@/xfdf/pageSteps';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';

export interface LastChange extends AnnotationItem {
  /** False if it came from another user. */
  isOwn: boolean;
  at: number;
}

/** The last change of each annotation since the document was opened. */
export class LastChanges {
  private readonly changes = new Map<string, LastChange>();

  record(annotationId: string, xfdf: XfdfCommand, isOwn: boolean) {
    this.changes.set(annotationId, { annotationId, xfdf, isOwn, at: performance.now() });
  }

  /** For a change that was rejected. */
  forget(annotationId: string) {
    this.changes.delete(annotationId);
  }

  get(annotationId: string) {
    return this.changes.get(annotationId);
  }

  /** True if a newer version of the annotation is known. */
  hasNewer({ annotationId, xfdf }: AnnotationItem) {
    const known = this.get(annotationId);
    return known !== undefined && isSuperseded(xfdf, known.xfdf);
  }

  all() {
    return [...this.changes.values()];
  }

  /** Updates the page numbers in all changes. Those on a deleted page are removed. */
  movePages(mapPageIndex: MapPageIndex) {
    for (const change of this.all()) {
      const xfdf = withNewPageNumber(change.xfdf, mapPageIndex);
      if (xfdf === undefined) this.forget(change.annotationId);
      else change.xfdf = xfdf;
    }
  }
}
