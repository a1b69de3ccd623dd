import { delay } from 'redux-saga/effects';
import { PatienceExceeded } from '@/platform/fetchWithTimeout';
import type { BasicResponse } from '@/state/records';
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { extractError } from '../extractError';
import { assertSuccessResponse, RejectedError } from './rejection';

/** Some Api functions hand out the client's record, others only the data in it. */
type DataOf<Answer> = Answer extends { data?: infer Data } ? NonNullable<Data> : NonNullable<Answer>;

const dataOf = (answer: object | null | undefined) =>
  answer && 'data' in answer ? (answer.data as object | null | undefined) : answer;

/** Has the service change something and hands out what it answers. Fails with a Refusal unless that is "done". */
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

/** The service may have made the change all the same. */
export const isResponseLost = (error: unknown) =>
  !(error instanceof RejectedError) && extractError(error).statusCode === 0;

/** Asks again when the answer was lost on its way. */
export function* retryWhenUnanswered<Answer>(
  question: () => SagaGenerator<Answer>,
  patience = Number.POSITIVE_INFINITY,
): SagaGenerator<Answer> {
  const begun = Date.now();
  for (let attempt = 1; ; attempt += 1) {
    try {
      return yield* question();
    } catch (error) {
      const isOver = error instanceof PatienceExceeded || Date.now() - begun > patience;
      if (attempt === MAX_ATTEMPTS || isOver || !isResponseLost(error)) throw error;
    }
    yield delay(RETRY_DELAY_MS);
  }
}

/** For what somebody waits to see: after a question that ran out of time, they rather hear that there is no connection. */
export const retryBriefly = <Answer>(question: () => SagaGenerator<Answer>) => retryWhenUnanswered(question, 30_000);

/** `ask` for changes that can be made twice: goes on until an answer says what the service holds now. */
export const runMutationWithRetry = <Args extends unknown[], Answer extends object | null | undefined>(
  apiFunction: (...args: Args) => Promise<Answer>,
  ...args: Args
) => retryWhenUnanswered(() => runMutation(apiFunction, ...args));

/** For deletions: what is gone already, by a colleague or by a request whose answer was lost, is deleted as well. */
export function* retryDeletion(goneCode: string, deletion: () => SagaGenerator<unknown>): SagaGenerator<void> {
  try {
    yield* retryWhenUnanswered(deletion);
  } catch (error) {
    if (extractError(error).code !== goneCode) throw error;
  }
}

/**
 * For changes that would trouble people a second time: after a lost answer it looks whether the service has made the
 * change, and asks again only if not.
 */
export function runMutationOnce(
  change: () => SagaGenerator<unknown>,
  isMade: () => SagaGenerator<boolean>,
): SagaGenerator<void> {
  let isSent = false;
  return retryWhenUnanswered(function* lookOrAsk() {
    if (isSent && (yield* isMade())) return;
    isSent = true;
    yield* change();
  });
}
