export const MANIPULATION_TYPE = {
  ROTATE_PAGE: 'ROTATE_PAGE',
  REMOVE_PAGE: 'REMOVE_PAGE',
  MOVE_PAGE: 'MOVE_PAGE',
  INSERT_BLANK_PAGE: 'INSERT_BLANK_PAGE',
  CROP_PAGE: 'CROP_PAGE',
  MERGE_PAGE: 'MERGE_PAGE',
  SPLIT_PAGE: 'SPLIT_PAGE',
} as const;

/** A page change. Indexes start at 0. `to` is the page's index after the move. */
export type PageStep =
  | { kind: 'insertBlank'; indexes: number[] }
  | { kind: 'rotate'; indexes: number[] }
  | { kind: 'delete'; indexes: number[] }
  | { kind: 'move'; from: number; to: number };

/** Limits a single step, because every client would apply it. */
const MAX_BLANK_PAGES = 1000;

const pageIndexesOf = (value: unknown): number[] =>
  (Array.isArray(value) ? value : [value])
    .map(Number)
    .filter((number) => Number.isInteger(number) && number > 0)
    .map((number) => number - 1);

const uniqueIndexesOf = (value: unknown) => [...new Set(pageIndexesOf(value))];

/** Parses one step or a list of them. In the text, page numbers start at 1. Unknown steps are ignored. */
export function readPageSteps(text: string | undefined): PageStep[] {
  let content: unknown;
  try {
    content = JSON.parse(text || '[]');
  } catch {
    return [];
  }
  return (Array.isArray(content) ? content : [content]).flatMap((entry): PageStep[] => {
    const { type, option = {} } = (entry ?? {}) as { type?: string; option?: Record<string, unknown> };
    switch (type) {
      case MANIPULATION_TYPE.INSERT_BLANK_PAGE: {
        const indexes = pageIndexesOf(option.insertPages).sort((a, b) => a - b);
        return indexes.length > MAX_BLANK_PAGES ? [] : [{ kind: 'insertBlank', indexes }];
      }
      case MANIPULATION_TYPE.ROTATE_PAGE:
        return [{ kind: 'rotate', indexes: uniqueIndexesOf(option.rotatePages) }];
      case MANIPULATION_TYPE.REMOVE_PAGE:
        return [{ kind: 'delete', indexes: uniqueIndexesOf(option.pagesRemove) }];
      case MANIPULATION_TYPE.MOVE_PAGE: {
        const [from] = pageIndexesOf(option.pagesToMove);
        const [to] = pageIndexesOf(option.insertBeforePage);
        return from === undefined || to === undefined ? [] : [{ kind: 'move', from, to }];
      }
      default:
        return [];
    }
  });
}

/**
 * Another user may have changed the pages at the same time. Returns the step without missing pages, or undefined if
 * nothing is left of it.
 */
export function validStep(step: PageStep, pageCount: number): PageStep | undefined {
  const exists = (index: number) => index >= 0 && index < pageCount;
  switch (step.kind) {
    case 'move':
      return exists(step.from) && exists(step.to) && step.from !== step.to ? step : undefined;
    case 'insertBlank': {
      let count = pageCount;
      const indexes = step.indexes.filter((index) => index <= count && ++count);
      return indexes.length > 0 ? { ...step, indexes } : undefined;
    }
    default: {
      const indexes = step.indexes.filter(exists);
      const isWholeFile = step.kind === 'delete' && indexes.length >= pageCount;
      return indexes.length > 0 && !isWholeFile ? { ...step, indexes } : undefined;
    }
  }
}

/** Returns the page's index after the step, or undefined if it was deleted. */
export function pageIndexAfter(step: PageStep, index: number): number | undefined {
  switch (step.kind) {
    case 'insertBlank':
      return step.indexes.reduce((pageIndex, inserted) => (inserted <= pageIndex ? pageIndex + 1 : pageIndex), index);
    case 'delete':
      return step.indexes.includes(index)
        ? undefined
        : index - step.indexes.filter((deleted) => deleted < index).length;
    case 'move': {
      const { from, to } = step;
      if (index === from) return to;
      if (from < index && index <= to) return index - 1;
      return to <= index && index < from ? index + 1 : index;
    }
    case 'rotate':
      return index;
  }
}

/** A step as it is sent. Page numbers start at 1. */
export interface PageStepMessage {
  type: string;
  /** Lets a client recognise its own change when the server sends it to everyone. */
  changeId?: string;
  option?: Record<string, unknown>;
}

/** Changes of the document's file. The server counts them like page steps. */
export const StoredFile = {
  /** The new file has the same content, and includes all previous steps. */
  SAME_CONTENT: 'STORE_FILE',
  NEW_CONTENT: 'NEW_CONTENT',
} as const;

/**
 * Revision to which page numbers refer: the number of page changes so far. Undefined if the server doesn't count them.
 */
export interface AtPageRevision {
  pageRevision?: number;
}

/** Part of a page whose content was removed. */
export interface RedactedArea extends AtPageRevision {
  pageIndex: number;
  /** Left, bottom, right and top of each rectangle, in page coordinates. */
  boxes: [number, number, number, number][];
}

/** An entry in the server's list of page changes. `pageRevision` is the length of the list including this entry. */
export interface PageChange extends PageStepMessage, AtPageRevision {
  roomId?: string;
  userId?: string;
  totalPages?: number;
  deletedAnnotIds?: string[];
  redactedAreas?: RedactedArea[];
}

/** Returns the page's new index, or undefined if it was deleted. */
export type MapPageIndex = (pageIndex: number) => number | undefined;

/** Returns a function that maps page indexes to those after the step. A merged file moves the pages behind it. */
export function mapPageIndexAfter({ type, option = {} }: PageStepMessage): MapPageIndex {
  if (type === MANIPULATION_TYPE.MERGE_PAGE) {
    const start = Number(option.positionToMerge) - 1;
    const added = Number(option.totalPages) - Number(option.totalPagesBeforeMerge);
    return (index) => (index < start ? index : index + added);
  }
  const steps = readPageSteps(JSON.stringify({ type, option }));
  return (index) =>
    steps.reduce<number | undefined>(
      (pageIndex, step) => (pageIndex === undefined ? undefined : pageIndexAfter(step, pageIndex)),
      index,
    );
}

/** Returns the page's index after all changes, or undefined if it was deleted. */
export const pageIndexAfterAll = (changes: PageStepMessage[], index: number) =>
  changes.reduce<number | undefined>(
    (pageIndex, change) => (pageIndex === undefined ? undefined : mapPageIndexAfter(change)(pageIndex)),
    index,
  );
