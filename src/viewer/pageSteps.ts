import { Crashlog } from '@/services/crashlog';
import { MANIPULATION_TYPE } from '@/services/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import type { AnnotationMap } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';

/** One change of the pages, as it goes to everybody who has the document open. Pages count from 1. */
export interface ManipulationChangedPayload {
  type: string;
  roomId: string;
  option: {
    insertPages?: number[];
    rotatePages?: number[];
    angle?: number;
    pagesRemove?: number[];
    pagesToMove?: number;
    insertBeforePage?: number;
    numberOfPageToMerge?: number;
    positionToMerge?: number;
    totalPagesBeforeMerge?: number;
    totalPages?: number;
    isSaveLimit?: boolean;
  };
  totalPages?: number;
  deletedAnnotIds?: string[];
}

/** Lets the comment panels' records follow their pages. */
export function repageComments(change: (map: AnnotationMap) => AnnotationMap) {
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const maps = { commentsObject: {} as AnnotationMap, normalAnnotationsObject: {} as AnnotationMap };
  for (const record of Object.values(change({ ...commentsObject, ...normalAnnotationsObject }))) {
    const name = record.annotationType === AnnotationNodeName.Comment ? 'commentsObject' : 'normalAnnotationsObject';
    maps[name][record.annotationId] = record;
  }
  dispatch(setCommentObjects(maps));
}

export const repageForInsertedPages = (pages: number[]) =>
  repageComments((map) =>
    PDFCore.addBlankPageFromAnnotationDetails(
      map,
      pages.map((page) => page - 1),
    ),
  );

/** From the last page on, since each deletion renumbers those behind it. */
export const repageForDeletedPages = (pages: number[]) =>
  repageComments((map) =>
    [...pages]
      .sort((a, b) => b - a)
      .reduce((changed, page) => PDFCore.deletePageFromAnnotationDetails(changed, page - 1), map),
  );

export const repageForMovedPage = (page: number, insertBeforePage: number) =>
  repageComments((map) =>
    PDFCore.movePageFromAnnotationDetails(
      map,
      page - 1,
      insertBeforePage < page ? insertBeforePage - 1 : insertBeforePage,
    ),
  );

/** A collaborator's step. Rotated and merged pages leave the records where they are. */
export function applyManipulationStepToComments({ type, option }: Partial<ManipulationChangedPayload>) {
  try {
    if (type === MANIPULATION_TYPE.INSERT_BLANK_PAGE) repageForInsertedPages(option?.insertPages ?? []);
    if (type === MANIPULATION_TYPE.REMOVE_PAGE) repageForDeletedPages(option?.pagesRemove ?? []);
    if (type === MANIPULATION_TYPE.MOVE_PAGE && option?.pagesToMove && option.insertBeforePage) {
      repageForMovedPage(option.pagesToMove, option.insertBeforePage);
    }
  } catch (error) {
    Crashlog.reportError(error);
  }
}
