import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import type { AnnotationItem } from '@/xfdf/annotationDetail';

/** An annotation change in a file that hasn't been uploaded yet. */
export type BufferedChange = Pick<
  EmittedChange,
  'annotationType' | 'action' | 'xfdfCommand' | 'comment' | 'imageRemoteId'
> & { annotationIds: string[] };

export interface BufferedEdits {
  changes: BufferedChange[];
  fields: AnnotationItem[];
}

/** Returns the edits in the form in which the server stores those of other documents. */
export const toAnnotationItems = ({ changes, fields }: BufferedEdits): AnnotationItem[] => [
  ...changes.flatMap(({ annotationIds, xfdfCommand = '' }) =>
    annotationIds.map((annotationId) => ({ annotationId, xfdf: xfdfCommand })),
  ),
  ...new Map(fields.map((field) => [field.annotationId, field])).values(),
];
