import { call } from 'redux-saga/effects';
import { deepEqual } from '@/state/deepEqual';
import { FetchType } from '@/state/document/documentEnums';
import type { DocumentListRequest } from '@/state/document/documentSlice';
import type { DocsList } from '@/state/document/documentState';
import type { RootState } from '@/state/rootReducer';
import { type SagaGenerator, typedSelect } from '@/state/typedEffects';

interface PageRequest {
  payload: { input: DocumentListRequest; fetchBehavior: FetchType };
}

/** A refresh always sends a new request. Any other page isn't requested twice. */
export const isAlreadyLoading = ({ payload: earlier }: PageRequest, { payload }: PageRequest) =>
  payload.fetchBehavior !== FetchType.ReFetch && deepEqual(earlier, payload);

const isNextPage = ({ payload }: PageRequest) => payload.fetchBehavior === FetchType.FetchMore;

function listOf({ payload }: PageRequest) {
  const { query, ...list } = payload.input;
  return { ...list, searchKey: query.searchKey };
}

/** The next page of a list waits for a reload of the same list, and vice versa. Otherwise, documents would be missing. */
export const mustWaitFor = (earlier: PageRequest, request: PageRequest) =>
  request.payload.fetchBehavior !== FetchType.Fetch &&
  isNextPage(earlier) !== isNextPage(request) &&
  deepEqual(listOf(earlier), listOf(request));

type LoadedList = Pick<DocsList, 'cursor' | 'documents' | 'hasNextPage'>;

/**
 * Waits for the earlier request, if there is one, and adapts this one to what the list contains then. Returns undefined
 * if there is no next page any more.
 */
export function* takeTurn<Request extends PageRequest>(
  request: Request,
  earlier: Promise<unknown> | undefined,
  selectList: (state: RootState) => LoadedList,
): SagaGenerator<Request | undefined> {
  if (!earlier) return request;
  yield call(() => earlier);
  const { cursor, documents, hasNextPage } = yield* typedSelect(selectList);
  const { input } = request.payload;
  if (isNextPage(request) && !hasNextPage) return undefined;
  const change = isNextPage(request)
    ? { cursor }
    : { minimumQuantity: Math.max(input.query.minimumQuantity, documents.length) };
  return { ...request, payload: { ...request.payload, input: { ...input, query: { ...input.query, ...change } } } };
}
