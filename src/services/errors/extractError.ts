import type { ExtractedError } from '@/state/records';
import { Crashlog } from './crashlog';

interface FailureFields {
  message?: string;
  code?: string | number;
  statusCode?: number;
}

interface Failure extends FailureFields {
  /** Errors collected by the GraphQL client. Other libraries use the same field for strings. */
  errors?: readonly { message?: string; extensions?: FailureFields }[];
  response?: { data?: FailureFields & { error?: FailureFields } };
}

function readFailure(failure: Failure): FailureFields {
  const first = Array.isArray(failure.errors) ? failure.errors[0] : undefined;
  if (first?.extensions) {
    return { ...first.extensions, message: first.message };
  }
  if (failure.response) {
    const { data } = failure.response;
    const inner = data?.error;
    return {
      message: inner?.message || data?.message,
      code: inner?.code || data?.code || 0,
      statusCode: inner?.statusCode || data?.statusCode,
    };
  }
  return failure;
}

/** Reports any kind of error and converts it to the app's common format. */
export function extractError(failure: unknown): ExtractedError {
  Crashlog.reportError(failure);
  const { message, code, statusCode } = readFailure((failure ?? {}) as Failure);
  return { message: message || '', code: String(code ?? ''), statusCode: statusCode || 0 };
}
