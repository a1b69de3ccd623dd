/*
 * Builds the executable schema from the resolvers of each subject and wraps every query, mutation
 * and subscription in the same steps. These apply a planned fault, run the operation, turn
 * failures into GraphQL errors and write a log entry. Operations therefore only return a value or
 * throw a `ServiceError`. What the HTTP server must know afterwards, such as the plan or the page
 * revision, travels through the `answered` object of the context.
 */
import { GraphQLError, GraphQLScalarType, type GraphQLSchema } from 'graphql';
import { createSchema } from 'graphql-yoga';
import { accountResolvers } from '../account/accountResolvers';
import type { PlannedFault } from '../control/FaultInjector';
import { ServiceError } from '../database/errors';
import { changeResolvers } from '../documents/changeResolvers';
import { contentResolvers } from '../documents/contentResolvers';
import { documentResolvers } from '../documents/documentResolvers';
import { folderResolvers } from '../folders/folderResolvers';
import { notificationResolvers } from '../notifications/notificationResolvers';
import { organizationResolvers } from '../organizations/organizationResolvers';
import { sharingResolvers } from '../sharing/sharingResolvers';
import { baseSchema } from './baseSchema';
import {
  type Extensions,
  type LiveOperation,
  type Operation,
  type Resolvers,
  ResultAtPageRevision,
} from './operations';
import type { RequestContext } from './RequestContext';
import type { ServiceName } from './services';

/** Context of one GraphQL request. */
export type GraphQLContext = {
  call: RequestContext<ServiceName>;
  /** Nested, because GraphQL Yoga copies the context: only changes inside this object are visible outside. */
  answered: { names: string[]; plan?: PlannedFault; extensions?: Extensions };
  /** The original request. */
  params?: { extensions?: Extensions | null };
};

/** Returns the result's content and adds its page revision to the response's `extensions`. */
function unwrapResult(answer: unknown, { answered, call }: GraphQLContext) {
  // Results without page numbers pass through unchanged.
  if (!(answer instanceof ResultAtPageRevision)) return answer;
  if (!call.service.faults.hasLimitation('bareFields')) answered.extensions = { pageRevision: answer.pageRevision };
  return answer.content;
}

/**
 * Names must be unique across these subjects within each kind of operation: `Object.assign` lets a
 * later one replace an earlier one silently.
 */
const subjects: Resolvers<ServiceName>[] = [
  accountResolvers,
  documentResolvers,
  changeResolvers,
  contentResolvers,
  folderResolvers,
  sharingResolvers,
  organizationResolvers,
  notificationResolvers,
];

function toGraphQLError(error: unknown, plan?: PlannedFault): GraphQLError {
  // Only unexpected errors are printed. A `ServiceError` is a regular refusal, which the log entry
  // covers.
  if (!(error instanceof ServiceError)) console.error(error);
  const refusal = error instanceof ServiceError ? error : new ServiceError('internal_error');
  // Yoga takes the HTTP status of its answer from `extensions.http`, so a planned status ends up
  // on the response itself.
  return new GraphQLError(refusal.message, {
    extensions: {
      code: refusal.code,
      statusCode: refusal.statusCode,
      metadata: null,
      ...(plan?.httpStatus && { http: { status: plan.httpStatus } }),
    },
  });
}

/**
 * Must run before the operation, because an error thrown here keeps the operation from making
 * changes. A plan with `losesAnswer` alone passes, so there the work is done and only the answer
 * gets lost.
 */
async function applyFault(name: string, context: GraphQLContext) {
  const { faults } = context.call.service;
  const plan = faults.consume(name);
  // Noted before anything can throw, so that a failed operation still counts as reached and isn't
  // logged again as refused by the schema.
  context.answered.names.push(name);
  if (plan) context.answered.plan = plan;
  await faults.delay(plan);
  // For `drop`, the error only stops the operation. The HTTP server sees the plan and cuts the
  // connection instead of sending it.
  if (plan?.drop || plan?.code || plan?.statusCode)
    throw new ServiceError(plan.code ?? 'internal_error', plan.message, plan.statusCode);
  // A planned status of 503 becomes an error with status code 503, whereas a status below 400 lets
  // the operation run.
  if (plan?.httpStatus && plan.httpStatus >= 400)
    throw new ServiceError('internal_error', plan.message, plan.httpStatus);
}

/**
 * Makes the resolver of one field. A request with several fields calls several of these, and each
 * consumes its own fault and writes its own log entry.
 */
function answer(kind: 'query' | 'mutation', name: string, operation: Operation<ServiceName>) {
  return async (_root: unknown, input: unknown, context: GraphQLContext) => {
    const { call } = context;
    let status = 200;
    try {
      await applyFault(name, context);
      // Clients may omit the extensions or send null. Operations get an empty object in both
      // cases.
      const extensions = call.service.faults.hasLimitation('bareFields') ? {} : (context.params?.extensions ?? {});
      return unwrapResult(await operation(input as never, call, extensions), context);
    } catch (error) {
      status = error instanceof ServiceError ? error.statusCode : 500;
      throw toGraphQLError(error, context.answered.plan);
    } finally {
      // In `finally`, so that successes and failures are both logged, with the status set above.
      call.service.faults.log({ kind, name, user: call.email, input, status });
    }
  };
}

/** Rejects subscriptions to events of another user. */
function makeSubscription(name: string, operation: LiveOperation<ServiceName>) {
  // The arguments carry the user's id in different places, and the first one present counts.
  const ownId = (input: { clientId?: string; input?: { clientId?: string; userId?: string } }) =>
    input.clientId ?? input.input?.userId ?? input.input?.clientId;
  return {
    subscribe: async (_root: unknown, input: object, context: GraphQLContext) => {
      const { call } = context;
      const { faults, live } = call.service;
      let status = 200;
      try {
        await applyFault(name, context);
        const { person, session } = call;
        // Without a `key` function, events are looked up by the caller's own id, not by the one in
        // the arguments.
        const key = operation.key ? operation.key(input as never, call) : person._id;
        // A missing id is refused too, since undefined never equals the caller's id.
        if (!operation.key && ownId(input) !== person._id) throw new ServiceError('no_permission');
        return live.subscribe({ field: name, key, personId: person._id, sessionId: session?.id ?? '' });
      } catch (error) {
        status = error instanceof ServiceError ? error.statusCode : 500;
        // No plan is passed, so a planned HTTP status isn't attached to the errors of
        // subscriptions.
        throw toGraphQLError(error);
      } finally {
        faults.log({ kind: 'subscription', name, user: call.email, input, status });
      }
    },
    // Runs for each event and converts it for this subscriber. A page revision goes into
    // `answered`, from where `complete` adds it to the message.
    resolve: (payload: unknown, _input: unknown, context: GraphQLContext) =>
      unwrapResult(operation.view(payload as never, context.call), context),
  };
}

/**
 * The default covers subjects that lack queries, mutations or subscriptions.
 */
const map = <Given, Made>(table: Record<string, Given> = {}, make: (name: string, given: Given) => Made) =>
  Object.fromEntries(Object.entries(table).map(([name, given]) => [name, make(name, given)]));

/** Some backends don't have this field. */
function planOfOrganization({ type }: { type: string }, _input: unknown, { call }: GraphQLContext) {
  // Imitates the message of a failed validation, although the field does exist in this schema.
  if (call.service.faults.hasLimitation('bareFields')) throw new GraphQLError('Cannot query field "type".');
  return type;
}

const scalars = {
  JSON: new GraphQLScalarType({ name: 'JSON' }),
  Upload: new GraphQLScalarType<unknown>({
    name: 'Upload',
    // New documents are uploaded with a thumbnail. Then, the value is an object with the file and its type.
    parseValue: (value) => {
      // A plain file has no `file` property, so it is checked itself. For `{ file, type }`, the
      // inner file is checked.
      const file = (value as { file?: unknown }).file ?? value;
      if (!(file instanceof Blob)) throw new GraphQLError('A file was expected.');
      // Returns the whole value, so the operation also receives what was sent along with the file.
      return value;
    },
  }),
};

/**
 * Each call builds a new schema. The server keeps one for the whole process, while the tests make
 * their own.
 */
export function makeSchema(): GraphQLSchema {
  return createSchema<GraphQLContext>({
    typeDefs: [baseSchema, ...subjects.map(({ schema }) => schema)],
    resolvers: {
      ...scalars,
      OrganizationPayment: { type: planOfOrganization },
      Query: Object.assign(
        {},
        ...subjects.map(({ queries }) => map(queries, (name, each) => answer('query', name, each))),
      ),
      Mutation: Object.assign(
        {},
        ...subjects.map(({ mutations }) => map(mutations, (name, each) => answer('mutation', name, each))),
      ),
      Subscription: Object.assign({}, ...subjects.map(({ subscriptions }) => map(subscriptions, makeSubscription))),
    },
  });
}
