import type { BasicResponse } from '@/state/records';
import { type Steps, typedCall } from '@/state/typedEffects';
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
  for (const answer of Object.values(data) as (BasicResponse | null)[]) {
    if (!isDone(answer)) throw new Refusal(answer?.message);
  }
  return data as DataOf<Answer>;
}
