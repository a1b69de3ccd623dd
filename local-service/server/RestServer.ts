/*
 * Answers the REST calls of one service. The first route that fits the method and path takes the
 * call, which is then converted to a standard `Request`, authenticated and handed to the route's
 * handler. A test can plan a fault for a path, which may delay the call, replace its answer or cut
 * the connection. Handlers and planned faults report failures by throwing, and `perform` turns
 * these into JSON errors before it logs the call. If a speed is set for the path, it slows both
 * the request body and the answer.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline, Readable } from 'node:stream';
import type { PlannedFault } from '../control/FaultInjector';
import { fail, ServiceError } from '../database/errors';
import { abortResponse, json, originOf, sendResponse, toRequest, urlOf } from './http';
import { authenticate } from './RequestContext';
import { matches, type RestCall, type Route } from './routes';
import type { AllServices, ServiceName } from './services';
import { throttled } from './throttle';

const errorResponse = (error: unknown, httpStatus?: number) => {
  // Errors of any other class are replaced by a general one, so their messages don't reach the
  // client.
  const { message, code, statusCode } = error instanceof ServiceError ? error : new ServiceError('internal_error');
  // `httpStatus` changes only the status line. The body keeps the status code of the error itself.
  return json({ error: { message, code, statusCode } }, httpStatus ?? statusCode);
};

async function readJson<Content extends object>(request: Request): Promise<Partial<Content>> {
  // A failed parse becomes null, so broken syntax, an empty body and a plain `null` all end in the
  // same error.
  const content = await request.json().catch(() => null);
  return content && typeof content === 'object' ? content : fail('invalid_input', 'The body is no JSON object.');
}

const readForm = (request: Request) =>
  request.formData().catch(() => fail('invalid_input', 'The body is no complete form.'));

/** Returns or throws the response planned by a test, or returns null. */
function planned(plan: PlannedFault | undefined): Response | null {
  // Thrown rather than returned, so that a planned error is written like one from a handler. It
  // wins over a planned body.
  if (plan?.code || plan?.statusCode)
    throw new ServiceError(plan.code ?? 'internal_error', plan.message, plan.statusCode);
  // A plan with only `httpStatus: 503` gives `{}` with status 503.
  return plan?.body !== undefined || plan?.httpStatus ? json(plan.body ?? {}, plan.httpStatus) : null;
}

/** Serves all HTTP routes except GraphQL and static files. */
export class RestServer {
  constructor(
    private readonly service: AllServices,
    private readonly routes: Route<ServiceName>[],
  ) {}

  /** Resolves to false if no route matches. */
  async answer(message: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const { pathname } = urlOf(message);
    const route = this.routes.find((each) => matches(each, message.method ?? 'GET', pathname));
    // Leaves before `consume`, so a path without a route doesn't use up a planned fault.
    if (!route) return false;
    const { faults } = this.service;
    const speed = faults.bytesPerSecondFor(pathname);
    const plan = faults.consume(pathname);
    await faults.delay(plan);
    if (plan?.drop) {
      abortResponse(response);
      return true;
    }
    const request = toRequest(message, speed ? throttled(message, () => speed) : message);
    const answer = await this.perform(route, message, request, plan);
    // The handler has already run here, so its changes stay although the client never sees the
    // answer. With `drop`, in contrast, it isn't called.
    if (plan?.losesAnswer) abortResponse(response);
    else await this.send(answer, response, speed);
    return true;
  }

  private async perform(
    route: Route<ServiceName>,
    message: IncomingMessage,
    request: Request,
    plan?: PlannedFault,
  ): Promise<Response> {
    const { pathname, searchParams } = new URL(request.url);
    const call = await authenticate(this.service, originOf(message), {
      authorization: request.headers.get('authorization'),
      refreshToken: request.headers.get('refreshtoken'),
      xmb: request.headers.get('x-mb'),
    });
    let input: unknown;
    const given: RestCall<ServiceName> = {
      request,
      call,
      path: pathname,
      query: searchParams,
      readJson: () => readJson(request),
      readForm: () => readForm(request),
      note: (noted) => {
        input = noted;
      },
    };
    let answer: Response;
    try {
      // A planned response takes the place of the handler, which then doesn't run.
      answer = planned(plan) ?? (await route.handle(given));
    } catch (error) {
      if (!(error instanceof ServiceError)) console.error(`${message.method} ${pathname}:`, error);
      answer = errorResponse(error, plan?.httpStatus);
    }
    // 499: the client closed the connection, for example because the user cancelled an upload.
    const status = message.destroyed && !message.complete ? 499 : answer.status;
    // Logged after the handler, because `input` is only set once the handler calls `note`. It
    // stays undefined otherwise.
    if (route.kind) this.service.faults.log({ kind: route.kind, name: pathname, user: call.email, input, status });
    return answer;
  }

  private async send(answer: Response, response: ServerResponse, speed?: number) {
    if (!speed || !answer.body) return sendResponse(answer, response);
    response.statusCode = answer.status;
    answer.headers.forEach((value, name) => {
      response.setHeader(name, value);
    });
    // Ignore the error: the client has disconnected.
    pipeline(
      throttled(Readable.fromWeb(answer.body as never), () => speed),
      response,
      () => {},
    );
  }
}
