import type { BasicResponse } from '@/state/records';

export const TRY_AGAIN_MESSAGE = 'Something went wrong. Please try again!';

/** A failure whose message is written for the user, such as that of a response without an error that confirms nothing. */
export class RejectedError extends Error {
  constructor(message?: string | null) {
    super(message || TRY_AGAIN_MESSAGE);
  }
}

/** Only the status says that these changes are made. Other answers may come without one, or are the changed thing itself. */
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

/** Their messages are written for the user. Those of other mutations may be technical. */
const mutationsWithReadableMessage = new Set(['starDocument', 'shareDocument']);

export const isSuccessResponse = (answer: BasicResponse | null | undefined, change = '') =>
  answer != null && (answer.statusCode ?? (mutationsWithStatus.has(change) ? 0 : 200)) === 200;

export function assertSuccessResponse(answer: BasicResponse | null | undefined, change: string) {
  if (isSuccessResponse(answer, change)) return;
  throw new RejectedError(mutationsWithReadableMessage.has(change) ? answer?.message : undefined);
}
