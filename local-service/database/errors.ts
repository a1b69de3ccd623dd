/** Error codes that the app knows, with their HTTP status. */
const serviceErrors = {
  unauthorized: [401, 'Please sign in.'],
  token_expired: [401, 'Your account session is expired. Login again to continue your work.'],
  token_invalid: [401, 'Token is invalid.'],
  user_not_found: [404, 'User not found.'],
  forbidden_resource: [403, 'You need permission for this.'],
  no_permission: [403, "You don't have permission to do this action."],
  document_not_found: [404, 'Document not found.'],
  document_has_been_deleted: [404, 'This document has been deleted.'],
  not_found: [404, 'Not found.'],
  invalid_input: [400, 'Invalid input'],
  bad_request: [400, 'Bad request.'],
  pages_changed: [409, 'Somebody else changed the pages at the same moment. Please try again.'],
  page_deleted: [409, 'This page has been deleted.'],
  annotation_deleted: [409, 'This annotation has been deleted.'],
  unprocessable_error: [422, 'This could not be processed.'],
  already_have_permission: [400, 'You already have this permission.'],
  request_access_already_sent: [400, 'Your request has already been sent.'],
  request_access_document_not_found: [404, 'Request access not found.'],
  organization_not_found: [404, 'This Zurava does not exist.'],
  organization_domain_existed: [400, 'A Zurava with this domain exists already.'],
  already_request_to_join_org: [400, 'You have already asked to join this Zurava.'],
  organization_team_not_found: [404, 'This team does not exist.'],
  file_not_exists: [404, 'This file does not exist.'],
  invalid_file_type: [400, 'This type of file is not supported.'],
  too_many_requests: [429, 'too_many_requests'],
  internal_error: [500, 'Something went wrong.'],
} as const satisfies Record<string, readonly [number, string]>;

/**
 * Derived from the table, so a new entry there is all that `fail` needs to accept its code.
 */
type ServiceErrorCode = keyof typeof serviceErrors;

/**
 * Carries a code and an HTTP status besides the message. Explicit arguments come first, then the
 * table, then a general message with status 500.
 */
export class ServiceError extends Error {
  readonly statusCode: number;

  constructor(
    readonly code: string,
    message?: string,
    statusCode?: number,
  ) {
    // The constructor takes any string, so despite the cast there may be no entry, hence the `?.`
    // below.
    const known = serviceErrors[code as ServiceErrorCode];
    super(message ?? known?.[1] ?? 'Something went wrong.');
    // For example, `invalid_input` with a message of its own keeps the status 400, while a code
    // outside the table gets 500 unless a status is given.
    this.statusCode = statusCode ?? known?.[0] ?? 500;
  }
}

/**
 * The return type `never` lets callers write `map.get(id) ?? fail('not_found')` and go on with a
 * value that can't be undefined.
 */
export function fail(code: ServiceErrorCode, message?: string): never {
  throw new ServiceError(code, message);
}
