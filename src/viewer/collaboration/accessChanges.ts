import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { responseStatusOf } from '@/services/errors/responseStatus';
import { runAsUser } from '@/services/requests/currentUser';
import { dispatch, getState } from '@/services/storeAccess';
import { readShareView } from '@/sharing/shareView';
import { canShareByLink } from '@/sharing/sharingRules';
import { DocumentLinkType, RoleOfDocument } from '@/state/document/documentEnums';
import { showStoredDocument } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { listBookmarks } from '@/state/document/pageBookmarks';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { DocumentData } from '@/state/records';
import type { SocketRegistration } from '@/state/websocket/websocketSlice';
import { changeOutbox } from '../outbox/changeOutbox';
import { hasPermission } from '../session/permissions';
import { signedInUser } from '../session/signedInUser';
import type { ViewerSession } from '../session/ViewerSession';
import { accessEvents } from './documentRoom';
import { showStoredBookmarks } from './storedBookmarks';

/** Only reopening the document shows what the user's permissions are now. */
function showAccessChange(session: ViewerSession) {
  LocalStorageService.save(StorageKey.isRedactionMode, true);
  void session.viewer.current?.onShowReloadDocumentNotice();
  session.viewer.showReloadNotice();
}

/** True if the document was deleted or the user has lost access. */
const isAccessDenied = (error: unknown) => [403, 404].includes(responseStatusOf(error));

/** A document without a role is the user's own. */
const readRole = (role?: string) => role?.toUpperCase() || RoleOfDocument.OWNER;

function isAsBefore({ params, viewer }: ViewerSession, { roleOfDocument, shareSetting }: Partial<DocumentData> = {}) {
  const role = readRole(roleOfDocument);
  const before = viewer.document.shareSetting?.permission;
  // The link says what guests may do.
  return (
    role === readRole(params.roleOfDocument) && (role !== RoleOfDocument.GUEST || shareSetting?.permission === before)
  );
}

/** Shows what was changed on another device or by another user. */
function showStored(
  { pages, viewer: { documentId } }: ViewerSession,
  document: DocumentDetail,
  havePagesChanged: boolean,
) {
  dispatch(showStoredDocument({ ...document, _id: documentId }));
  const { bookmarks, pageRevision } = document;
  // If pages have changed since the request, its bookmarks may have old page numbers, so read them again.
  showStoredBookmarks(pages, havePagesChanged ? undefined : { bookmarks: listBookmarks(bookmarks), pageRevision });
}

/**
 * Reads the document's record again, since changes made outside its room or while offline are not received. Also checks
 * the user's access: everybody who may share the document can announce changes that never happened. If the server
 * doesn't say, the announcement counts.
 */
export async function refreshDocument(session: ViewerSession, isAccessLost = false) {
  const { documentId, openedBy } = session.viewer;
  /** Resolves to undefined if the user's access is as before. */
  const readAccess = async () => {
    const changesSince = session.pages.changesFromNow();
    try {
      const { data } = await queryGetDocumentDetail(documentId);
      if (!data) return isAccessLost ? { canAnnotate: true } : undefined;
      if (!isAsBefore(session, data.document)) return { canAnnotate: hasPermission(data.document, 'annotate') };
      showStored(session, data.document, changesSince().length > 0);
      return undefined;
    } catch (error) {
      const isDenied = isAccessDenied(error);
      return isDenied || isAccessLost ? { canAnnotate: !isDenied } : undefined;
    }
  };
  // Without the user who has opened the document, the server rejects the request, whatever that user may do.
  const access = await runAsUser(openedBy, readAccess).catch(() => undefined);
  if (!access || !session.viewer.current) return;
  const isShown = session.hasAccessChanged.get();
  session.hasAccessChanged.set(true);
  // Before the viewer ends the current edit, so that its text is kept, too.
  if (!access.canAnnotate) changeOutbox.rejectHeld(documentId);
  if (!isShown) showAccessChange(session);
}

interface AccessPayload {
  userId?: string;
  linkType?: string;
  type?: string;
  members?: string[];
  userIds?: string[];
}

/** Subscribes to changes of the user's access. Returns the unsubscribe function. */
export function subscribeToAccessChanges(session: ViewerSession) {
  const userId = signedInUser()._id ?? '';
  const isInvitedOnly = () => session.viewer.document.shareSetting?.linkType === DocumentLinkType.Invited;
  const isMe = (payload: AccessPayload) => payload.userId === userId;
  const when =
    (isLost: (payload: AccessPayload) => boolean): SocketRegistration['callBack'] =>
    (payload: AccessPayload) => {
      if (isLost(payload)) void refreshDocument(session, true);
    };

  const events = accessEvents(session.viewer.documentId);
  return session.listen([
    { key: events.role, callBack: when(isMe) },
    {
      key: events.removal,
      callBack: when((payload) => payload.linkType === DocumentLinkType.Invited && isMe(payload)),
    },
    { key: events.orgRemoval, callBack: when(isMe) },
    { key: events.teamRole, callBack: when(isMe) },
    { key: events.teamRemoval, callBack: when((payload) => isMe(payload) && isInvitedOnly()) },
    {
      key: events.documentDeletion,
      callBack: when((payload) => payload.type === 'DELETE' && isMe(payload)),
    },
    { key: events.teamDeletion, callBack: when(({ members }) => !!members?.includes(userId)) },
    {
      key: events.shareSetting,
      callBack({ userIds }: AccessPayload) {
        // Users who may share keep their access, but may be looking at the setting.
        const seesSetting = canShareByLink(readShareView(getState(), session.viewer.document));
        if (seesSetting || !userIds?.includes(userId)) void refreshDocument(session, !seesSetting);
      },
    },
  ]);
}
