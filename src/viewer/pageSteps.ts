import { Crashlog } from '@/services/crashlog';
import { MANIPULATION_TYPE } from '@/services/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { takePageStep } from '@/state/document/documentSlice';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import type { AnnotationMap, XfdfCommand } from '@/xfdf/annotationDetail';
import { type PlaceOf, pagePlacesAfter } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { openedDocument } from './ViewerSession';

interface PageStepOption {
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
}

/** One change of the pages, as it goes to everybody who has the document open. Pages count from 1. */
export interface ManipulationChangedPayload {
  type: string;
  roomId: string;
  option: PageStepOption;
  totalPages?: number;
  deletedAnnotIds?: string[];
  changeId?: string;
}

/** Lets the comment panels' records follow their pages. */
function repageComments(change: (map: AnnotationMap) => AnnotationMap) {
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const maps: Record<'commentsObject' | 'normalAnnotationsObject', AnnotationMap> = {
    commentsObject: {},
    normalAnnotationsObject: {},
  };
  for (const record of Object.values(change({ ...commentsObject, ...normalAnnotationsObject }))) {
    const name = record.annotationType === AnnotationNodeName.Comment ? 'commentsObject' : 'normalAnnotationsObject';
    maps[name][record.annotationId] = record;
  }
  dispatch(setCommentObjects(maps));
}

const repageForInsertedPages = (pages: number[]) =>
  repageComments((map) =>
    PDFCore.addBlankPageFromAnnotationDetails(
      map,
      pages.map((page) => page - 1),
    ),
  );

/** From the last page on, since each deletion renumbers those behind it. */
const repageForDeletedPages = (pages: number[]) =>
  repageComments((map) =>
    [...pages]
      .sort((a, b) => b - a)
      .reduce((changed, page) => PDFCore.deletePageFromAnnotationDetails(changed, page - 1), map),
  );

const repageForMovedPage = (page: number, insertBeforePage: number) =>
  repageComments((map) =>
    PDFCore.movePageFromAnnotationDetails(
      map,
      page - 1,
      insertBeforePage < page ? insertBeforePage - 1 : insertBeforePage,
    ),
  );

const repageForMergedFile = ({ totalPagesBeforeMerge = 0, totalPages = 0, positionToMerge = 1 }: PageStepOption) =>
  repageComments((map) =>
    PDFCore.fileAddedFromAnnotationDetails(map, totalPagesBeforeMerge, totalPages, positionToMerge - 1),
  );

export const placesAfter = ({ type, option }: ManipulationChangedPayload): PlaceOf =>
  pagePlacesAfter({ type, option: { ...option } });

/** The command with its page's new number; nothing where the page is gone. */
export function withPage(xfdf: XfdfCommand, placeOf: PlaceOf): XfdfCommand | undefined {
  const page = Number.parseInt(PDFCore.getAttributeFromXfdf(xfdf, 'page'), 10);
  const place = Number.isNaN(page) ? page : placeOf(page);
  if (place === undefined) return undefined;
  return Object.is(place, page) ? xfdf : PDFCore.setAttributeForCommentNode(xfdf, 'page', String(place));
}

/** Every step since the app started. */
const taken: ManipulationChangedPayload[] = [];

/** For what goes out later: tells where a page of now stands by then, or nothing once it is gone. */
export function followPages(): PlaceOf {
  const { _id: documentId } = openedDocument();
  const start = taken.length;
  return (pageIndex) =>
    taken
      .slice(start)
      .filter(({ roomId }) => roomId === documentId)
      .reduce<number | undefined>(
        (place, step) => (place === undefined ? undefined : placesAfter(step)(place)),
        pageIndex,
      );
}

/** Lets everything that is kept for the open document follow its pages. Rotated pages leave it where it is. */
export function applyManipulationStepToComments(step: ManipulationChangedPayload) {
  const { type, option, roomId, changeId } = step;
  taken.push(step);
  try {
    dispatch(takePageStep({ documentId: roomId, step: { type, changeId, option: { ...option } } }));
    if (type === MANIPULATION_TYPE.INSERT_BLANK_PAGE) repageForInsertedPages(option.insertPages ?? []);
    if (type === MANIPULATION_TYPE.REMOVE_PAGE) repageForDeletedPages(option.pagesRemove ?? []);
    if (type === MANIPULATION_TYPE.MOVE_PAGE && option.pagesToMove && option.insertBeforePage) {
      repageForMovedPage(option.pagesToMove, option.insertBeforePage);
    }
    if (type === MANIPULATION_TYPE.MERGE_PAGE) repageForMergedFile(option);
  } catch (error) {
    Crashlog.reportError(error);
  }
}
