import { call } from 'redux-saga/effects';
import type { FlagSetter } from '@/services/requests/loading';
import { withLoading } from '@/services/requests/sagaDecorators';
import { type Trigger, takeLatestPerItemInSession } from '@/state/authentication/sessionEffects';
import { deepEqual } from '@/state/deepEqual';
import { FetchType } from '@/state/document/documentEnums';
import type { DocumentListRequest } from '@/state/document/documentSlice';
import type { DocsList } from '@/state/document/documentState';
import type { RootState } from '@/state/rootReducer';
import { type SagaGenerator, typedSelect } from '@/state/typedEffects';

interface PageRequest {
  type: string;
  payload: { input: DocumentListRequest; fetchBehavior: FetchType; isQuiet?: boolean };
}

/** A refresh always sends a new request. Any other page isn't requested twice. */
const isAlreadyLoading = ({ payload: earlier }: PageRequest, { payload }: PageRequest) =>
  payload.fetchBehavior !== FetchType.ReFetch && deepEqual(earlier, payload);

const isNextPage = ({ payload }: PageRequest) => payload.fetchBehavior === FetchType.FetchMore;

function describeList({ payload }: PageRequest) {
  const { query, ...list } = payload.input;
  return { ...list, searchKey: query.searchKey };
}

/** The next page of a list waits for a reload of that list, and vice versa. Otherwise, documents would be missing. */
const mustWaitFor = (earlier: PageRequest, request: PageRequest) =>
  request.payload.fetchBehavior !== FetchType.Fetch &&
  isNextPage(earlier) !== isNextPage(request) &&
  deepEqual(describeList(earlier), describeList(request));

interface PagedLists<Request> {
  /** Requests for different lists don't affect each other. */
  listOf: (request: Request) => string;
  selectList: (state: RootState, request: Request) => Pick<DocsList, 'cursor' | 'documents' | 'hasNextPage'>;
  /** Set while a page is loading, unless the request is quiet. */
  flagOf: (request: Request) => FlagSetter;
  load: (request: Request) => Generator;
}

/** Loads pages of document lists. */
export function takePagesInSession<Request extends PageRequest>(
  trigger: Trigger<Request>,
  { listOf, selectList, flagOf, load }: PagedLists<Request>,
) {
  /** Adapts a request that had to wait to what the list contains now. Returns undefined if there is no next page. */
  function* adapt(request: Request): SagaGenerator<Request | undefined> {
    const { cursor, documents, hasNextPage } = yield* typedSelect((state) => selectList(state, request));
    const { input } = request.payload;
    if (isNextPage(request) && !hasNextPage) return undefined;
    const change = isNextPage(request)
      ? { cursor }
      : { minimumQuantity: Math.max(input.query.minimumQuantity, documents.length) };
    return { ...request, payload: { ...request.payload, input: { ...input, query: { ...input.query, ...change } } } };
  }
  function* loadInTurn(request: Request, earlier?: Promise<unknown>) {
    if (earlier) yield call(() => earlier);
    const due = earlier ? yield* adapt(request) : request;
    if (due) yield call(load, due);
  }
  const loadPage = (request: Request, earlier?: Promise<unknown>) =>
    (request.payload.isQuiet ? loadInTurn : withLoading(flagOf(request), loadInTurn))(request, earlier);
  return takeLatestPerItemInSession(trigger, listOf, loadPage, isAlreadyLoading, mustWaitFor);
}
