import type { BasicResponse } from '@/state/records';

const TRY_AGAIN = 'Something went wrong. Please try again!';

/** The service answered without a failure, and still hasn't done what it was asked. */
export class RejectedError extends Error {
  constructor(message?: string | null) {
    super(message || TRY_AGAIN);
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

export const isSuccessResponse = (answer: BasicResponse | null | undefined, change = '') =>
  answer != null && (answer.statusCode ?? (mutationsWithStatus.has(change) ? 0 : 200)) === 200;
