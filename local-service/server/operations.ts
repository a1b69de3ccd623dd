import type { RequestContext } from './RequestContext';
import type { ServiceName } from './services';

/** What travels beside a request or an answer: after how many changes its page numbers are meant. */
export type Extensions = { pageRevision?: number };

/** An answer that names pages. */
export class ResultAtPageRevision {
  constructor(
    readonly content: unknown,
    readonly pageRevision: number,
  ) {}
}

/** Arguments have been checked against the schema before an operation sees them, so each names the shape it reads. */
export type Operation<Name extends ServiceName> = (
  input: never,
  call: RequestContext<Name>,
  extensions: Extensions,
) => unknown;

export type LiveOperation<Name extends ServiceName = never> = {
  /** The id that the subscription is about; the caller's own unless said otherwise. */
  key?: (input: never, call: RequestContext<Name>) => string;
  /** The payload as the listening person sees it. */
  view: (payload: never, call: RequestContext<Name>) => unknown;
};

/** The operations of one subject: their part of the schema and what answers each root field, with the named parts. */
export type Operations<Name extends ServiceName = never> = {
  schema: string;
  queries?: Record<string, Operation<Name>>;
  mutations?: Record<string, Operation<Name>>;
  subscriptions?: Record<string, LiveOperation<Name>>;
};

export const done = { message: 'Success', statusCode: 200 };
