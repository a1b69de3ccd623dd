/*
 * Serves GraphQL over HTTP through Yoga and over WebSockets through graphql-ws, both with the same
 * schema. Each HTTP request is authenticated by its headers, whereas a WebSocket is authenticated
 * once, when it connects, and its caller is remembered for all later operations. Resolvers leave
 * notes in the context's `answered` object. After execution these notes decide whether the answer
 * is extended, replaced, cut off or logged as refused.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { type ExecutionResult, execute, type GraphQLSchema, subscribe } from 'graphql';
import { useServer as serveSockets } from 'graphql-ws/use/ws';
import { createYoga, isAsyncIterable, type Plugin } from 'graphql-yoga';
import { type WebSocket, WebSocketServer } from 'ws';
import { applyLimitations } from '../control/limitations';
import { abortResponse, json, originOf, sendResponse, toRequest } from './http';
import { authenticate, type RequestContext } from './RequestContext';
import { type GraphQLContext, makeSchema } from './schema';
import type { AllServices, ServiceName } from './services';
import { throttled } from './throttle';

/**
 * Built at the first call of `sharedSchema` and then reused.
 */
let schema: GraphQLSchema | undefined;
// Shared by all services in a process, because it has no state.
const sharedSchema = () => {
  schema ??= makeSchema();
  return schema;
};

/**
 * Applies the configured limitations and the resolvers' extensions to a finished result. Yoga's
 * plugin calls it for HTTP and `onNext` for WebSockets, so both must pass a context whose
 * `answered` object was filled by the resolvers.
 */
function complete(result: ExecutionResult, { answered, call }: GraphQLContext): ExecutionResult {
  const { hasLimitation } = call.service.faults;
  // The data is only rewritten if one of these two limitations is on. Otherwise the result keeps
  // its own data.
  const isWrittenPlainly = hasLimitation('emptyIsNull') || hasLimitation('isoDates');
  return {
    ...result,
    ...(isWrittenPlainly && { data: applyLimitations(result.data, hasLimitation) as ExecutionResult['data'] }),
    ...(answered.extensions && { extensions: { ...result.extensions, ...answered.extensions } }),
  };
}

const addExtensions: Plugin<GraphQLContext> = {
  onExecute: ({ args }) => ({
    onExecuteDone: ({ result, setResult }) => {
      // An async iterable is a stream of results rather than a single one, so it has no data to
      // complete here.
      if (!isAsyncIterable(result)) setResult(complete(result, args.contextValue));
    },
  }),
};

export class GraphQLServer {
  /**
   * `noServer` means that this object doesn't listen itself. Connections come in through
   * `upgrade`.
   */
  private readonly sockets = new WebSocketServer({ noServer: true, handleProtocols: () => 'graphql-transport-ws' });
  private readonly yoga = createYoga<GraphQLContext>({
    schema: sharedSchema(),
    graphiql: false,
    landingPage: false,
    maskedErrors: false,
    logging: 'error',
    cors: false,
    parserAndValidationCache: true,
    plugins: [addExtensions],
  });

  private readonly serving: { dispose(): void | Promise<void> };
  /**
   * Callers by connection, set in `onConnect`. The weak keys let an entry vanish together with its
   * closed socket.
   */
  private readonly callers = new WeakMap<WebSocket, RequestContext<ServiceName>>();

  constructor(private readonly service: AllServices) {
    this.serving = serveSockets(
      {
        schema: sharedSchema(),
        execute,
        subscribe,
        // Reject the connection rather than each operation: the app then reconnects with its current tokens, whereas an
        // error would end the subscription.
        onConnect: async ({ connectionParams = {}, extra }) => {
          const given = connectionParams as Record<string, string>;
          const call = await authenticate(service, originOf(extra.request), {
            authorization: given.authToken,
            refreshToken: given.refreshtoken,
            xmb: given['x-mb'],
          });
          // Stored for `context`, which reads it for each operation, and for `disconnect`, which
          // selects connections by it.
          this.callers.set(extra.socket, call);
          return !call.isRejected && !service.faults.isConnectionBlocked(call.session?.personId);
        },
        // Unlike over HTTP, `params` is passed by hand here, so that resolvers find the request's
        // extensions in the same place.
        context: ({ extra }, _id, params): GraphQLContext => ({
          call: this.callers.get(extra.socket) as RequestContext<ServiceName>,
          answered: { names: [] },
          params,
        }),
        onNext: (_context, _id, _request, { contextValue }, result) => complete(result, contextValue as GraphQLContext),
      },
      this.sockets,
    );
    // Compares the session objects themselves, so other sessions of the same person stay
    // connected.
    service.sessions.onEnd((session) => this.disconnect((call) => call?.session === session));
  }

  async answer(message: IncomingMessage, response: ServerResponse) {
    const { faults } = this.service;
    // The body isn't parsed yet, so the speed is chosen by searching its text for a throttled name
    // followed by a parenthesis. For a throttled `addFile`, a text containing `addFile(` gets that
    // operation's speed. Without throttled names, the message is passed on unwrapped.
    const names = faults.throttledNames();
    const body =
      names.length > 0
        ? throttled(message, (head) => faults.bytesPerSecondFor(names.find((name) => head.includes(`${name}(`)) ?? ''))
        : message;
    const { headers } = message;
    const call = await authenticate(this.service, originOf(message), {
      authorization: headers.authorization,
      refreshToken: String(headers.refreshtoken ?? ''),
      xmb: String(headers['x-mb'] ?? ''),
    });
    // Keep this reference: Yoga copies the outer object, but the copy shares `answered`, which is
    // read again below.
    const context: GraphQLContext = { call, answered: { names: [] } };
    const answer = await this.yoga.fetch(toRequest(message, body), context);
    const { plan, names: answered } = context.answered;
    // Checked after execution, because the plan is only known once a resolver has consumed it.
    if (plan?.drop || plan?.losesAnswer) return abortResponse(response);
    if (plan?.body !== undefined) return sendResponse(json(plan.body, plan.httpStatus), response);
    // No names means that no resolver was reached. The answer is cloned because a body can be read
    // only once and is still to be sent.
    if (answered.length === 0) await this.logRefused(answer.clone(), call.email);
    return sendResponse(answer, response);
  }

  /** Logs requests that failed schema validation, because they never reach an operation, which would log them. */
  private async logRefused(answer: Response, user: string | null) {
    const content = await answer.json().catch(() => null);
    const messages = content?.errors?.map(({ message }: { message: string }) => message) ?? [];
    if (messages.length === 0) return;
    console.warn(`GraphQL request refused: ${messages.join(' ')}`);
    // The error messages stand in for the input, since no operation received any.
    this.service.faults.log({ kind: 'query', name: '(refused by the schema)', user, input: messages, status: 400 });
  }

  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    // In `noServer` mode, ws leaves it to the caller to emit `connection`, the event through which
    // graphql-ws takes over the socket.
    this.sockets.handleUpgrade(request, socket, head, (connection) => {
      this.sockets.emit('connection', connection, request);
    });
  }

  private disconnect(isMeant: (call: RequestContext<ServiceName> | undefined) => boolean) {
    for (const connection of this.sockets.clients) {
      // `terminate` ends the connection at once, without a closing handshake.
      if (isMeant(this.callers.get(connection))) connection.terminate();
    }
  }

  closeConnections(personId?: string) {
    // Without an id, this matches every connection, even one that hasn't been authenticated yet.
    // With an id, such a connection is kept, because it has no caller.
    this.disconnect((call) => !personId || call?.session?.personId === personId);
  }

  async close() {
    this.closeConnections();
    await this.serving.dispose();
  }
}
