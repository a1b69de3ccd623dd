/*
 * Sends the user's identity, errors and events to two reporters, `errorReporter` and the
 * `crashReporter` of the telemetry. Each reporter gets the identity through its own object, while
 * `Crashlog.trackEvents` passes an event to both. Where the identity comes from `readIdentity`,
 * nothing is set unless id, email and name are all known.
 */
import { PublicKey, SecureKey } from '@/platform/settings/configuration';
import { errorReporter } from '@/platform/telemetry/errorReporter';
import { reportError } from '@/platform/telemetry/reportError';
import { telemetry } from '@/platform/telemetry/telemetry';
import type { UserData } from '@/state/records';
import { LogRocketService } from '../tracking/sessionReplay';
import { type Identity, readIdentity } from './reportedIdentity';

interface CrashLogEvent {
  eventName: string;
  eventInfo: string;
}

export const CRASH_LOG_EVENT = {
  SEARCH_USER: 'search_user',
  LOADING_DOCUMENT_ERROR: 'loading_document_error',
  UPDATE_PERMISSION: 'update_permission',
  REMOVE_USER_FROM_DOCUMENT: 'remove_user_from_document',
  REQUEST_PERMISSION: 'request_permission',
  BULK_UPDATE: 'bulk_update',
  OPEN_DOCUMENT: 'open_document',
  ACCEPT_PERMISSION: 'accept_permission',
  REJECT_PERMISSION: 'reject_permission',
  RELOAD_DOCUMENT_SILENT: 'reload_document_silent',
  IMPORT_ANNOTATION_FIRST_TIME: 'import_annotation_first_time',
  RELOAD_DOCUMENT_VIEW_EVENT_REDACTION: 'reload_document_view_event_redaction',
  PRESSING_BACK_EXIT_VIEWER: 'pressing_back_exit_viewer',
  IMPORT_SIGNATURE_FIRST_TIME: 'import_signature_first_time',
  FINISH_ADD_NEW_IMAGE_STAMP_URL: 'finish_add_new_image_stamp_url',
  GET_NEW_ANNOTATIONS: 'get_new_annotations',
} as const;

/** The error reporter. Report errors with `Crashlog` instead of calling it directly. */
export const RNSentry = errorReporter;

export const Sentry = {
  initSentry() {
    errorReporter.init(SecureKey('SENTRY_DSN'), {
      environment: PublicKey().ENV,
      describedUrl: PublicKey().GRAPHQL_URL,
      // A function, so that the URL is looked up when the reporter asks for it instead of being
      // fixed at initialization.
      getSessionUrl: () => LogRocketService.getSessionURL(),
    });
    // The empty identity makes `readIdentity` take all three fields from local storage.
    Sentry.configureScope({});
  },

  // Given fields win over stored ones: with only `userId` given, email and name come from storage.
  // An empty string isn't replaced by the stored value and makes the identity incomplete, so
  // passing one leaves the previous user set instead of clearing it.
  configureScope(given: Identity) {
    const identity = readIdentity(given);
    if (!identity) return;
    errorReporter.setUser({ id: identity.userId, email: identity.userEmail, username: identity.userName });
    const sessionURL = LogRocketService.getSessionURL();
    if (sessionURL) errorReporter.setExtra('sessionURL', sessionURL);
  },
};

const { crashReporter } = telemetry;

export const Crashlytics = {
  initUser() {
    const identity = readIdentity({});
    if (identity) {
      crashReporter.setUser({ id: identity.userId, email: identity.userEmail, name: identity.userName });
    }
  },
  // Takes the account's data as it is, without the completeness check of `initUser`: a user
  // without a name is still set, with an empty one.
  logIn: ({ _id, email, name = '' }: Pick<UserData, '_id' | 'email' | 'name'>) =>
    crashReporter.setUser({ id: _id, email, name }),
  logOut: () => crashReporter.setUser({ id: '', email: '', name: '' }),
  trackEvents: ({ eventName, eventInfo }: CrashLogEvent) => crashReporter.log(`${eventName}: ${eventInfo}`),
};

/** Reports errors, and events that help to explain later errors. */
export const Crashlog = {
  reportError: (error: unknown) => reportError(error),
  trackEvents({ eventName, eventInfo }: CrashLogEvent) {
    Crashlytics.trackEvents({ eventName, eventInfo });
    errorReporter.addBreadcrumb({ category: eventName, message: eventInfo });
  },
};
