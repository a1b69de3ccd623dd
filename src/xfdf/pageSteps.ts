/** Types of page changes. */
export const MANIPULATION_TYPE = {
  ROTATE_PAGE: 'ROTATE_PAGE',
  REMOVE_PAGE: 'REMOVE_PAGE',
  MOVE_PAGE: 'MOVE_PAGE',
  INSERT_BLANK_PAGE: 'INSERT_BLANK_PAGE',
  CROP_PAGE: 'CROP_PAGE',
  MERGE_PAGE: 'MERGE_PAGE',
  SPLIT_PAGE: 'SPLIT_PAGE',
} as const;

/** In bytes: 200 MB. Documents of this size or more aren't stored. */
export const MAX_SIZE_AVAILABLE_MERGE_PAGE = 200 * 1024 * 1024;

/** One change of the pages. Numbers count from 0 here; `to` is where the page stands afterwards. */
export type PageStep =
  | { kind: 'insertBlank'; indexes: number[] }
  | { kind: 'rotate'; indexes: number[] }
  | { kind: 'delete'; indexes: number[] }
  | { kind: 'move'; from: number; to: number };

/** More than anybody inserts at once. All apps would make them. */
const MAX_BLANK_PAGES = 1000;

const pageIndexesOf = (value: unknown): number[] =>
  (Array.isArray(value) ? value : [value])
    .map(Number)
    .filter((number) => Number.isInteger(number) && number > 0)
    .map((number) => number - 1);

const uniqueIndexesOf = (value: unknown) => [...new Set(pageIndexesOf(value))];

/** Steps come as text, one or a list of them, with page numbers from 1. What isn't understood is left out. */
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

/** Two people may change pages at once, so a step can name pages that aren't there. Nothing remains of such a step. */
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

/** Where a page stands after the step; nothing for a deleted one. */
export function pageIndexAfter(step: PageStep, index: number): number | undefined {
  switch (step.kind) {
    case 'insertBlank':
      return step.indexes.reduce((place, inserted) => (inserted <= place ? place + 1 : place), index);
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

/** A step as it travels, with page numbers from 1. */
export interface PageStepMessage {
  type: string;
  /** By which its maker knows it when the service tells it to everybody. */
  changeId?: string;
  option?: Record<string, unknown>;
}

/** What the service counts among a document's page changes beside the steps: its file was replaced. */
export const StoredFile = {
  /** By one with the same content, in which the steps so far are done. */
  SAME_CONTENT: 'STORE_FILE',
  NEW_CONTENT: 'NEW_CONTENT',
} as const;

/** What names pages also says which are meant: those after so many page changes. Absent where the service doesn't count. */
export interface AtPageRevision {
  pageRevision?: number;
}

/** One entry of the list that the service keeps of a document's page changes; `pageRevision` is its length with it. */
export interface PageChange extends PageStepMessage, AtPageRevision {
  roomId?: string;
  userId?: string;
  totalPages?: number;
  deletedAnnotIds?: string[];
}

/** Where a page stands by then; nothing once it is gone. */
export type MapPageIndex = (pageIndex: number) => number | undefined;

/** Where each page stands after the step; a merged file moves those behind it. */
export function mapPageIndexAfter({ type, option = {} }: PageStepMessage): MapPageIndex {
  if (type === MANIPULATION_TYPE.MERGE_PAGE) {
    const start = Number(option.positionToMerge) - 1;
    const added = Number(option.totalPages) - Number(option.totalPagesBeforeMerge);
    return (index) => (index < start ? index : index + added);
  }
  const steps = readPageSteps(JSON.stringify({ type, option }));
  return (index) =>
    steps.reduce<number | undefined>(
      (place, step) => (place === undefined ? undefined : pageIndexAfter(step, place)),
      index,
    );
}

/** Where a page stands after all of them. */
export const pageIndexAfterAll = (changes: PageStepMessage[], index: number) =>
  changes.reduce<number | undefined>(
    (place, change) => (place === undefined ? undefined : mapPageIndexAfter(change)(place)),
    index,
  );
