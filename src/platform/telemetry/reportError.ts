import { errorReporter } from './errorReporter';
import { telemetry } from './telemetry';

const told = new WeakSet<object>();

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The GraphQL client wraps the same server error in a new object for every caller. Returns the inner error. */
function coreOf(failure: unknown) {
  const { errors } = (failure ?? {}) as { errors?: unknown };
  return Array.isArray(errors) && isObject(errors[0]) ? errors[0] : failure;
}

/**
 * Reports an error to the error and crash reporters. An error is only reported once, even if several layers report it.
 * A caller that reports a new error in its place passes the original as `failure`.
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
