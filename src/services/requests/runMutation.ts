import { delay } from 'redux-saga/effects';
import { WaitTimeoutError } from '@/platform/basics/fetchWithTimeout';
import type { BasicResponse } from '@/state/records';
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { STATUS_CODE } from '../errors/errorTables';
import { extractError } from '../errors/extractError';
import { responseStatusOf } from '../errors/responseStatus';
import { assertSuccessResponse, RejectedError } from './rejection';

/** Some API functions return the client's whole result, others only its `data`. */
type DataOf<Answer> = Answer extends { data?: infer Data } ? NonNullable<Data> : NonNullable<Answer>;

const dataOf = (answer: object | null | undefined) =>
  answer && 'data' in answer ? (answer.data as object | null | undefined) : answer;

/** Sends a mutation and returns its data. Throws a `RejectedError` unless the server confirms the change. */
export function* runMutation<Args extends unknown[], Answer extends object | null | undefined>(
  apiFunction: (...args: Args) => Promise<Answer>,
  ...args: Args
): SagaGenerator<DataOf<Answer>> {
  const data = dataOf(yield* typedCall(apiFunction, ...args));
  if (!data) throw new RejectedError();
  for (const [change, answer] of Object.entries(data as Record<string, BasicResponse | null>)) {
    assertSuccessResponse(answer, change);
  }
  return data as DataOf<Answer>;
}

const MAX_ATTEMPTS = 3;
const RETRY_DELAY_MS = 1000;

/** Returns true if no response arrived or the server failed. It may still have made the change. */
export function isResponseLost(error: unknown) {
  const status = responseStatusOf(error);
  return status === 0 || status >= STATUS_CODE.INTERNAL_ERROR;
}

/** Returns true if the same request may succeed a moment later. */
export const isTemporaryFailure = (error: unknown) =>
  isResponseLost(error) || responseStatusOf(error) === STATUS_CODE.TOO_MANY_REQUESTS;

/** Retries after temporary failures. Other errors are thrown at once. */
export function* retryTemporaryFailures<Answer>(
  question: () => SagaGenerator<Answer>,
  timeoutMs = Number.POSITIVE_INFINITY,
): SagaGenerator<Answer> {
  const begun = performance.now();
  for (let attempt = 1; ; attempt += 1) {
    try {
      return yield* question();
    } catch (error) {
      const isOver = error instanceof WaitTimeoutError || performance.now() - begun > timeoutMs;
      if (attempt === MAX_ATTEMPTS || isOver || !isTemporaryFailure(error)) throw error;
    }
    yield delay(RETRY_DELAY_MS);
  }
}

/** Retries for at most 30 seconds, for data that the user is waiting for. */
export const retryBriefly = <Answer>(question: () => SagaGenerator<Answer>) => retryTemporaryFailures(question, 30_000);

/** Like `runMutation`, but retries temporary failures. Only for mutations that can safely run twice. */
export const runMutationWithRetry = <Args extends unknown[], Answer extends object | null | undefined>(
  apiFunction: (...args: Args) => Promise<Answer>,
  ...args: Args
) => retryTemporaryFailures(() => runMutation(apiFunction, ...args));

/** Retries a deletion. `goneCode` counts as success: another user or an earlier attempt has deleted the item. */
export function* retryDeletion(goneCode: string, deletion: () => SagaGenerator<unknown>): SagaGenerator<void> {
  try {
    yield* retryTemporaryFailures(deletion);
  } catch (error) {
    if (extractError(error).code !== goneCode) throw error;
  }
}

/**
 * For mutations that must not run twice, such as those that send emails. Before a retry, `isMade` checks whether the
 * server has made the change after all.
 */
export function runMutationOnce(
  change: () => SagaGenerator<unknown>,
  isMade: () => SagaGenerator<boolean>,
): SagaGenerator<void> {
  let isSent = false;
  return retryTemporaryFailures(function* lookOrAsk() {
    if (isSent && (yield* isMade())) return;
    isSent = true;
    yield* change();
  });
}
