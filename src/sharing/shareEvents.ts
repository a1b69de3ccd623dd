import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { TRACKING_EVENT } from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';
import { DocumentLinkType, roleText } from '@/state/document/documentEnums';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { typedSelect } from '@/state/typedEffects';

/** Whoever has the document open hears that he may do more or less with it now, a guest of its link included. */
export const emitRoleChange = (documentId: string, role: string, id: string | undefined) =>
  socket.emit(SocketEvent.SHARE_PERMISSION, { type: 'UPDATE', documentId, role: role.toUpperCase(), id });

/** Counts that somebody may use the open document now, or in another role. */
export function* trackShared(shareTo: string, role: string) {
  const { _id, shareSetting } = yield* typedSelect(getDocumentDetailState);
  TrackingEvent.logEvent(TRACKING_EVENT.USER_SHARED_DOCUMENT, {
    shareTo,
    permission: roleText[role.toUpperCase()]?.toLowerCase() ?? '',
    TavixFileId: _id ?? '',
    whoCanOpen: shareSetting?.linkType === DocumentLinkType.Anyone ? 'anyoneWithLink' : 'invited',
  });
}
