import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import type { Service } from '../Service';
import { Refusal } from '../world/refusal';
import { type Call, identifyCall } from './Call';
import { json, originOf, sendResponse, toRequest } from './http';
import { matches, type Route } from './routes';
import { throttled } from './throttle';

const refusalResponse = (error: unknown, httpStatus?: number) => {
  const { message, code, statusCode } = error instanceof Refusal ? error : new Refusal('internal_error');
  return json({ error: { message, code, statusCode } }, httpStatus ?? statusCode);
};

/** Everything over plain HTTP that has a path of its own. */
export class RestServer {
  constructor(
    private readonly service: Service,
    private readonly routes: Route[],
  ) {}

  /** False when no route takes the call. */
  async answer(message: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const { pathname, searchParams } = new URL(message.url ?? '/', originOf(message));
    const route = this.routes.find((each) => matches(each, message.method ?? 'GET', pathname));
    if (!route) return false;
    const { fate } = this.service;
    const speed = fate.speedFor(pathname);
    const plan = fate.take(pathname);
    const { headers } = message;
    const call = await identifyCall(this.service, originOf(message), {
      authorization: headers.authorization,
      refreshToken: String(headers.refreshtoken ?? ''),
      xmb: String(headers['x-mb'] ?? ''),
    });
    const request = toRequest(message, speed ? throttled(message, () => speed) : message);
    const noted: { input?: unknown } = {};
    let answer: Response;
    try {
      await fate.delay(plan);
      if (plan?.drop) {
        response.destroy();
        return true;
      }
      if (plan?.code || plan?.statusCode) {
        throw new Refusal(plan.code ?? 'internal_error', plan.message, plan.statusCode);
      }
      answer =
        plan?.body !== undefined || plan?.httpStatus
          ? json(plan.body ?? {}, plan.httpStatus)
          : await route.answer({
              request,
              call,
              path: pathname,
              query: searchParams,
              note: (input) => (noted.input = input),
            });
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(`${message.method} ${pathname}:`, error);
      answer = refusalResponse(error, plan?.httpStatus);
    }
    this.log(route, pathname, call, noted.input, answer.status);
    await this.send(answer, response, speed);
    return true;
  }

  private log(route: Route, name: string, call: Call, input: unknown, status: number) {
    if (route.kind) this.service.fate.log({ kind: route.kind, name, user: call.email, input, status });
  }

  private async send(answer: Response, response: ServerResponse, speed?: number) {
    if (!speed || !answer.body) return sendResponse(answer, response);
    response.statusCode = answer.status;
    answer.headers.forEach((value, name) => {
      response.setHeader(name, value);
    });
    throttled(Readable.fromWeb(answer.body as never), () => speed).pipe(response);
  }
}
