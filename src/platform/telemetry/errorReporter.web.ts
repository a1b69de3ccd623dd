/*
 * Chooses the error reporter for browsers at import: Sentry if the build has a DSN, otherwise the
 * recording reporter, fed by the page's own error events. Sentry is loaded by init, and later
 * calls are chained to that one promise, so those made during loading run afterwards in their
 * order.
 */
import { Fragment } from 'react';
import { readSecret } from '../settings/secrets';
import type { ErrorReporter } from './errorReporter.types';
import { recordingReporter } from './recordingReporter';
import { reporterOptions } from './reporterOptions';

type Vendor = typeof import('@sentry/browser');

let vendor: Promise<Vendor> | undefined;

/** Calls the Sentry SDK once it has loaded. It is only loaded if the build has a DSN. */
const tell = (message: (vendor: Vendor) => unknown) => {
  // Before init there is no promise, and the call is dropped. The catch keeps a failed download
  // from causing an unhandled rejection.
  vendor?.then(message).catch(() => undefined);
};

const vendorReporter: ErrorReporter = {
  init: (dsn, settings) => {
    vendor = import('@sentry/browser');
    // Chained right after the import starts, so that Sentry is set up before it handles any later
    // call.
    tell(({ browserTracingIntegration, init }) =>
      init({ ...reporterOptions(dsn, settings), integrations: [browserTracingIntegration()] }),
    );
  },
  captureException: (error) => tell(({ captureException }) => captureException(error)),
  addBreadcrumb: (breadcrumb) => tell(({ addBreadcrumb }) => addBreadcrumb(breadcrumb)),
  setUser: (user) => tell(({ setUser }) => setUser(user)),
  setExtra: (name, value) => tell(({ setExtra }) => setExtra(name, value)),
  wrap: (root) => root,
  TouchEventBoundary: Fragment,
};

const pageReporter: ErrorReporter = {
  ...recordingReporter,
  init: () => {
    // Some events carry no error object, such as those from cross-origin scripts, so the message
    // is recorded instead.
    window.addEventListener('error', ({ error, message }) => recordingReporter.captureException(error ?? message));
    window.addEventListener('unhandledrejection', ({ reason }) => recordingReporter.captureException(reason));
  },
};

export const errorReporter = readSecret('SENTRY_DSN') ? vendorReporter : pageReporter;
