/*
 * Types the events of the live subscriptions: a caller of `useLiveSubscription` names a key, and
 * its `onData` is typed to get that field. The hook casts the payload without checking its shape,
 * so a wrong type here shows up only at runtime.
 */
import type { DocumentData, FolderData, NotificationData, PageBookmark } from '@/state/records';

/** What the server sends to each GraphQL subscription, by the subscription's field. */
export interface LiveUpdates {
  updateDocumentList: { statusCode: number; type: string; teamId?: string; document: DocumentData };
  updateDocumentInfo: { statusCode: number; type: string; document: DocumentData };
  deleteOriginalDocument: {
    statusCode: number;
    type: string;
    /**
     * Identifies the documents by ID only; no records come along.
     */
    documentList: { documentId: string; documentFolder?: string }[];
  };
  updateBookmark: { bookmarks: PageBookmark[] };
  createFolderSubscription: { folder: FolderData };
  updateFolderSubscription: { folder: FolderData; subscriptionEvent: string };
  removeOrgMember: { organization: { url: string; name: string } };
  updateOrgMemberRole: { orgId: string; role: string };
  newNotification: NotificationData;
  deleteNotification: { notificationId: string };
}
