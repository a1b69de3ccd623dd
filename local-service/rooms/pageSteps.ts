import type { AnnotationMap } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import type { ManipulationStep, StoredDocument } from '../world/records';

type Options = {
  insertPages?: number[];
  pagesRemove?: number[];
  pagesToMove?: number;
  insertBeforePage?: number;
  totalPages?: number;
  totalPagesBeforeMerge?: number;
  positionToMerge?: number;
};

const highestFirst = (pages: number[]) => [...pages].sort((a, b) => b - a);

/** Steps count pages from 1, the toolkit from 0. */
function repage(map: AnnotationMap, type: string, option: Options): AnnotationMap {
  const { insertPages = [], pagesRemove = [], pagesToMove, insertBeforePage } = option;
  switch (type) {
    case 'INSERT_BLANK_PAGE':
      return PDFCore.addBlankPageFromAnnotationDetails(
        map,
        insertPages.map((page) => page - 1),
      );
    case 'REMOVE_PAGE':
      return highestFirst(pagesRemove).reduce(
        (current, page) => PDFCore.deletePageFromAnnotationDetails(current, page - 1),
        map,
      );
    case 'MOVE_PAGE': {
      if (!pagesToMove || !insertBeforePage) return map;
      const target = insertBeforePage < pagesToMove ? insertBeforePage - 1 : insertBeforePage;
      return PDFCore.movePageFromAnnotationDetails(map, pagesToMove - 1, target);
    }
    case 'MERGE_PAGE':
      return PDFCore.fileAddedFromAnnotationDetails(
        map,
        option.totalPagesBeforeMerge ?? 0,
        option.totalPages ?? 0,
        (option.positionToMerge ?? 0) - 1,
      );
    default:
      return map;
  }
}

/** The stored commands follow their pages, by the same rules as the open viewers; marks on removed pages go with them. */
export function applyPageStep(document: StoredDocument, step: ManipulationStep) {
  const marks = [...document.annotations.values()].filter(({ xfdf }) => !PDFCore.isDeleteXfdfCommand(xfdf));
  const pages = PDFCore.getAnnotationPageMappingFromXfdfCommandList(marks.map(({ xfdf }) => xfdf));
  const map: AnnotationMap = Object.fromEntries(
    marks.flatMap(({ annotationId, xfdf }) =>
      pages[annotationId] === undefined
        ? []
        : [[annotationId, { annotationId, xfdf, pageNumber: pages[annotationId], replyLists: {} }]],
    ),
  );
  for (const { annotationId, pageNumber, xfdf } of Object.values(repage(map, step.type, step.option))) {
    const stored = document.annotations.get(annotationId);
    if (!stored || !xfdf) continue;
    if (pageNumber === undefined) document.annotations.delete(annotationId);
    else document.annotations.set(annotationId, { ...stored, xfdf });
  }
  // A merge is announced after its file was stored, so the file has those pages already.
  if (step.type !== 'MERGE_PAGE') document.steps.push(step);
}
