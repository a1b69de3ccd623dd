import { errorReporter } from './errorReporter';
import { telemetry } from './telemetry/telemetry';

const told = new WeakSet<object>();

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The GraphQL client wraps what the service refused anew for each who hears of it. */
function coreOf(failure: unknown) {
  const { errors } = (failure ?? {}) as { errors?: unknown };
  return Array.isArray(errors) && isObject(errors[0]) ? errors[0] : failure;
}

/**
 * The one way to report a failure. It passes through many hands, and each may report it: only the first is heard. Who
 * says it in other words names the `failure` beside them.
 */
export function reportError(error: unknown, failure = error) {
  const core = coreOf(failure);
  if (isObject(core)) {
    if (told.has(core)) return;
    told.add(core);
  }
  errorReporter.captureException(error);
  telemetry.crashReporter.recordError(error);
}
