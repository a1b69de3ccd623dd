import type { BasicResponse } from '@/state/records';

const TRY_AGAIN = 'Something went wrong. Please try again!';

/** The service answered without a failure, and still hasn't done what it was asked. */
export class Refusal extends Error {
  constructor(message?: string | null) {
    super(message || TRY_AGAIN);
  }
}

/** Answers without a status are the changed thing itself. */
export const isDone = (answer: BasicResponse | null | undefined) =>
  answer != null && (answer.statusCode ?? 200) === 200;
