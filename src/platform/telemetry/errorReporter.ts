/*
 * Chooses the error reporter for phones once, at import: Sentry if the build has a DSN, otherwise
 * the recording reporter. Both have the same interface, so callers needn't know which one they
 * got.
 */
import {
  addBreadcrumb,
  captureException,
  init,
  setExtra,
  setUser,
  TouchEventBoundary,
  wrap,
} from '@sentry/react-native';
import type { ComponentType, PropsWithChildren } from 'react';
import { readSecret } from '../settings/secrets';
import type { ErrorReporter } from './errorReporter.types';
import { recordingReporter } from './recordingReporter';
import { reporterOptions } from './reporterOptions';

/** The native iOS SDK would record the full URL of every request, signed ones included, and bypass our filters. */
const nativeOptions = { enableNative: true, enableNetworkBreadcrumbs: false };

const vendorReporter: ErrorReporter = {
  // The native options are spread last, so they win over a shared option of the same name.
  init: (dsn, settings) => init({ ...reporterOptions(dsn, settings), ...nativeOptions }),
  captureException: (error) => {
    captureException(error);
  },
  addBreadcrumb,
  setUser,
  setExtra,
  // The casts only reconcile Sentry's component type with the interface; callers keep the root's
  // own property types.
  wrap: (root) => wrap(root as ComponentType<Record<string, unknown>>) as typeof root,
  TouchEventBoundary: TouchEventBoundary as unknown as ComponentType<PropsWithChildren>,
};

export const errorReporter = readSecret('SENTRY_DSN') ? vendorReporter : recordingReporter;
