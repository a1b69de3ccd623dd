/*
 * Sends screens and events to Firebase Analytics, and the user, log lines and errors to
 * Crashlytics. Importing this module also turns analytics collection on. Calls marked void are not
 * awaited.
 */
import { getAnalytics, logEvent, setAnalyticsCollectionEnabled } from '@react-native-firebase/analytics';
import { getCrashlytics, log, recordError, setAttributes, setUserId } from '@react-native-firebase/crashlytics';
import type { Analytics, CrashReporter } from './telemetry.types';

void setAnalyticsCollectionEnabled(getAnalytics(), true);

export const analytics: Analytics = {
  logScreen: (name) => void logEvent(getAnalytics(), 'screen_view', { screen_name: name, screen_class: name }),
  logEvent: (name, attributes) => void logEvent(getAnalytics(), name, attributes),
};

export const crashReporter: CrashReporter = {
  setUser: ({ id, email, name }) => {
    void setUserId(getCrashlytics(), id);
    void setAttributes(getCrashlytics(), { email, name });
  },
  log: (line) => log(getCrashlytics(), line),
  // Crashlytics expects an Error, so other thrown values are converted: the string 'timeout'
  // becomes an Error with that message.
  recordError: (error) => recordError(getCrashlytics(), error instanceof Error ? error : new Error(String(error))),
};
