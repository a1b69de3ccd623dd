/*
 * Collects the user, extra values and recent breadcrumbs in module state and hands them to
 * `record` with each captured exception.
 */
import { Fragment } from 'react';
import type { Breadcrumb, ErrorReporter, ReportedUser } from './errorReporter.types';
import { record } from './recorder';

const MAX_BREADCRUMBS = 30;

let user: ReportedUser | null = null;
let trail: Breadcrumb[] = [];
const extra: Record<string, unknown> = {};

function describe(error: unknown) {
  if (error instanceof Error) {
    return { type: error.name, message: error.message, stack: error.stack };
  }
  // Null also takes the JSON branch and gives "null".
  return { message: typeof error === 'object' ? JSON.stringify(error)?.slice(0, 500) : String(error) };
}

/** Error reporter of builds without a Sentry DSN. Sends errors and their breadcrumbs to the telemetry endpoint. */
export const recordingReporter: ErrorReporter = {
  init: () => {},
  captureException: (error) => {
    // `record` masks into a copy at once, so later changes to `extra` don't alter a queued entry.
    record('sentry', 'exception', { ...describe(error), user: user?.id, extra, breadcrumbs: trail });
    trail = [];
  },
  addBreadcrumb: (breadcrumb) => {
    // The oldest breadcrumb drops out: a 31st pushes out the first.
    trail = [...trail, breadcrumb].slice(-MAX_BREADCRUMBS);
  },
  setUser: (next) => {
    user = next;
  },
  setExtra: (name, value) => {
    extra[name] = value;
  },
  wrap: (root) => root,
  TouchEventBoundary: Fragment,
};
