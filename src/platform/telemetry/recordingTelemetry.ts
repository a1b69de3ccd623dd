import { record } from './recorder';
import type { Telemetry } from './telemetry.types';

const MAX_LIST_LENGTH = 5;
/** An object with more fields is a map by ID, of which only the size is logged. */
const MAX_FIELD_COUNT = 60;
const MAX_DEPTH = 3;

/** Truncates deeply nested values, such as whole document lists, to keep the log readable. */
function shorten(value: unknown, depth = 0): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (depth === MAX_DEPTH) {
    return Array.isArray(value) ? `${value.length} entries` : '…';
  }
  if (Array.isArray(value)) {
    return value.length > MAX_LIST_LENGTH ? `${value.length} entries` : value.map((entry) => shorten(entry, depth + 1));
  }
  const fields = Object.entries(value);
  if (fields.length > MAX_FIELD_COUNT) return `${fields.length} entries`;
  return Object.fromEntries(fields.map(([name, entry]) => [name, shorten(entry, depth + 1)]));
}

/** Telemetry of builds without a vendor. Everything is sent to our own telemetry endpoint. */
export const recordingTelemetry: Telemetry = {
  crashReporter: {
    setUser: (person) => record('crashlytics', 'user', person),
    log: (line) => record('crashlytics', 'log', { line }),
    recordError: (error) =>
      record('crashlytics', 'error', { message: error instanceof Error ? error.message : String(error) }),
  },
  analytics: {
    logScreen: (name) => record('firebase', 'screen_view', { screen_name: name, screen_class: name }),
    logEvent: (name, attributes) => record('firebase', name, attributes),
  },
  engagement: {
    changeUser: (person) => record('braze', 'changeUser', person),
    logEvent: (name, attributes) => record('braze', name, attributes),
    getLaunchLink: async () => undefined,
  },
  advertising: {
    initialize: () => record('facebook', 'initialize'),
    setTracking: (isEnabled) => record('facebook', 'advertiserTracking', { isEnabled }),
  },
  sessionReplay: {
    init: (application) => record('logrocket', 'init', { application }),
    identify: (person) => record('logrocket', 'identify', person),
    tagPage: (screenName) => record('logrocket', 'page', { screenName }),
    track: (name, attributes) => record('logrocket', name, attributes),
    getSessionURL: () => undefined,
    createMiddleware:
      ({ stateSanitizer, actionSanitizer }) =>
      (store) =>
      (next) =>
      (action) => {
        const result = next(action);
        const { type, payload } = action as { type: string; payload?: unknown };
        // Shorten the payload first, so that long lists don't have to be searched for secrets.
        const told = actionSanitizer({ type, payload: shorten(payload) });
        record('logrocket', 'action', { ...told, state: stateSanitizer(store.getState()) });
        return result;
      },
  },
};
