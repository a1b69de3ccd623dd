import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import type { RequestContext } from './RequestContext';
import type { Sent } from './Sent';
import type { ServiceName } from './services';

/** GraphQL `extensions` of requests and responses: the revision that their page numbers refer to. */
export type Extensions = { pageRevision?: number };

/** Result that contains page numbers, with the revision they refer to. */
export class ResultAtPageRevision<Content = unknown> {
  constructor(
    readonly content: Content,
    readonly pageRevision: number,
  ) {}
}

/** `input` has already been validated against the schema, so each operation declares its own type for it. */
export type Operation<Name extends ServiceName> = (
  input: never,
  call: RequestContext<Name>,
  extensions: Extensions,
) => unknown;

export type LiveOperation<Name extends ServiceName = never, View = unknown> = {
  /** Returns the id that the subscription is about. Defaults to the user's id. */
  key?: (input: never, call: RequestContext<Name>) => string;
  /** Converts the payload to what the subscribed user may see. */
  view: (payload: never, call: RequestContext<Name>) => View | ResultAtPageRevision<View>;
};

export type LiveOperations<Name extends ServiceName = never> = {
  [Field in keyof LiveUpdates]?: LiveOperation<Name, Sent<LiveUpdates[Field]>>;
};

/** A part of the GraphQL schema with its resolvers. `Name` lists the services that they need. */
export type Resolvers<Name extends ServiceName = never> = {
  schema: string;
  queries?: Record<string, Operation<Name>>;
  mutations?: Record<string, Operation<Name>>;
  subscriptions?: LiveOperations<Name>;
};

export const done = { message: 'Success', statusCode: 200 };
