import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocumentLinkType, roleText } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';

/** Notifies a user who has the document open, perhaps by its link, that their role has changed. */
export const emitRoleChange = (documentId: string, role: string, id: string | undefined) =>
  socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'UPDATE', documentId, role: role.toUpperCase(), id });

/**
 * Notifies a user who waits for access that their request was rejected. Open viewers ignore this event, because it has
 * no link type.
 */
export const emitRejection = (documentId: string, id: string) =>
  socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'DELETE', documentId, linkType: '', id });

/** Tracks that a document was shared, or that a role was changed. People without an account have no ID yet. */
export function trackShared({ _id, shareSetting }: DocumentDetail, userId: string | undefined, role: string) {
  TrackingEvent.logEvent(TRACKING_EVENT.USER_SHARED_DOCUMENT, {
    // Some lists contain the email address in place of the ID. Analytics services must not get it.
    shareTo: userId && !userId.includes('@') ? userId : 'pendingUser',
    permission: roleText[role.toUpperCase()]?.toLowerCase() ?? '',
    TavixFileId: _id ?? '',
    whoCanOpen: shareSetting?.linkType === DocumentLinkType.Anyone ? 'anyoneWithLink' : 'invited',
  });
}
