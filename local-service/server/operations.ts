import type { Call } from './Call';

/** Arguments have been checked against the schema before an operation sees them, so each names the shape it reads. */
export type Operation = (input: never, call: Call) => unknown;

export type LiveOperation = {
  /** The id that the subscription is about; the caller's own unless said otherwise. */
  key?(input: never, call: Call): string;
  /** The payload as the listening person sees it. */
  view(payload: never, call: Call): unknown;
};

/** The operations of one subject: their part of the schema and what answers each root field. */
export type Operations = {
  schema: string;
  queries?: Record<string, Operation>;
  mutations?: Record<string, Operation>;
  subscriptions?: Record<string, LiveOperation>;
};

export const done = { message: 'Success', statusCode: 200 };
