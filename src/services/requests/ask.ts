import { delay } from 'redux-saga/effects';
import type { BasicResponse } from '@/state/records';
import { type Steps, typedCall } from '@/state/typedEffects';
import { extractError } from '../extractError';
import { isDone, Refusal } from './refusal';

/** Some Api functions hand out the client's record, others only the data in it. */
type DataOf<Answer> = Answer extends { data?: infer Data } ? NonNullable<Data> : NonNullable<Answer>;

const dataOf = (answer: object | null | undefined) =>
  answer && 'data' in answer ? (answer.data as object | null | undefined) : answer;

/** Has the service change something and hands out what it answers. Fails with a Refusal unless that is "done". */
export function* ask<Args extends unknown[], Answer extends object | null | undefined>(
  apiFunction: (...args: Args) => Promise<Answer>,
  ...args: Args
): Steps<DataOf<Answer>> {
  const data = dataOf(yield* typedCall(apiFunction, ...args));
  if (!data) throw new Refusal();
  for (const [change, answer] of Object.entries(data as Record<string, BasicResponse | null>)) {
    if (!isDone(answer, change)) throw new Refusal(answer?.message);
  }
  return data as DataOf<Answer>;
}

const ATTEMPTS = 3;
const PAUSE = 1000;

/** The service may have made the change all the same. */
export const isAnswerLost = (error: unknown) => !(error instanceof Refusal) && extractError(error).statusCode === 0;

/** Asks again when the answer was lost on its way. */
export function* untilAnswered<Answer>(
  question: () => Steps<Answer>,
  patience = Number.POSITIVE_INFINITY,
): Steps<Answer> {
  const begun = Date.now();
  for (let attempt = 1; ; attempt += 1) {
    try {
      return yield* question();
    } catch (error) {
      if (attempt === ATTEMPTS || !isAnswerLost(error) || Date.now() - begun > patience) throw error;
    }
    yield delay(PAUSE);
  }
}

/** For what somebody waits to see: after a question that ran out of time, they rather hear that there is no connection. */
export const untilSeen = <Answer>(question: () => Steps<Answer>) => untilAnswered(question, 30_000);

/** `ask` for changes that can be made twice: goes on until an answer says what the service holds now. */
export const insist = <Args extends unknown[], Answer extends object | null | undefined>(
  apiFunction: (...args: Args) => Promise<Answer>,
  ...args: Args
) => untilAnswered(() => ask(apiFunction, ...args));

/** For deletions: what is gone already, by a colleague or by a request whose answer was lost, is deleted as well. */
export function* untilGone(goneCode: string, deletion: () => Steps<unknown>): Steps<void> {
  try {
    yield* untilAnswered(deletion);
  } catch (error) {
    if (extractError(error).code !== goneCode) throw error;
  }
}

/**
 * For changes that would trouble people a second time: after a lost answer it looks whether the service has made the
 * change, and asks again only if not.
 */
export function askOnce(change: () => Steps<unknown>, isMade: () => Steps<boolean>): Steps<void> {
  let isSent = false;
  return untilAnswered(function* lookOrAsk() {
    if (isSent && (yield* isMade())) return;
    isSent = true;
    yield* change();
  });
}
