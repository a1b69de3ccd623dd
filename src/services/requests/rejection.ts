import type { BasicResponse } from '@/state/records';

export const TRY_AGAIN_MESSAGE = 'Something went wrong. Please try again!';

/** An error whose message can be shown to the user. Also thrown if a response doesn't confirm the change. */
export class RejectedError extends Error {
  constructor(message?: string | null) {
    super(message || TRY_AGAIN_MESSAGE);
  }
}

/**
 * These mutations are only successful if the response has a status of 200. Other responses may have no status, or be
 * the changed record itself.
 */
const mutationsWithStatus = new Set([
  'starDocument',
  'renameDocument',
  'shareDocument',
  'updateDocumentPermission',
  'removeDocumentPermission',
  'bulkUpdateDocumentInvitedList',
  'bulkUpdateDocumentMemberList',
  'hideInformMyDocumentModal',
  'readAllNotifications',
]);

/** Mutations whose messages can be shown to the user. Those of others may be technical. */
const mutationsWithReadableMessage = new Set(['starDocument', 'shareDocument']);

export const isSuccessResponse = (answer: BasicResponse | null | undefined, change = '') =>
  answer != null && (answer.statusCode ?? (mutationsWithStatus.has(change) ? 0 : 200)) === 200;

export function assertSuccessResponse(answer: BasicResponse | null | undefined, change: string) {
  if (isSuccessResponse(answer, change)) return;
  throw new RejectedError(mutationsWithReadableMessage.has(change) ? answer?.message : undefined);
}
