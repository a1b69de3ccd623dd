/*
 * Brings the document lists in the store up to date with live events from the server.
 * `changeTabLists` serves the tabs and `changeOpenFolder` the open folder, and both ignore events
 * whose status isn't 200. Whether a document belongs in a list depends on the selected Zurava,
 * team and user, which are read from the store when needed. New uploads either go straight to
 * their list or are collected in `uploadGroups` while the user's own upload is running.
 */
import { organizationIdOf } from '@/documents/documentRoles';
import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { dispatch, getState } from '@/services/storeAccess';
import { DocType, DocumentFilterTypes, DocumentListAction, DocumentTypes } from '@/state/document/documentEnums';
import { updateDocsList, updateDocumentDetail } from '@/state/document/documentSlice';
import { updateFolderDoc } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import type { DocumentData } from '@/state/records';
import { withUploadedThumbnail } from '@/upload/uploadThumbnail';
import { uploadGroups } from './uploadGroups';

type DocumentListEvent = LiveUpdates['updateDocumentList'];

const listOfKind: Partial<Record<string, DocType>> = {
  [DocumentTypes.Personal]: DocType.MyDocs,
  [DocumentTypes.Organization]: DocType.ZuravaDocs,
  [DocumentTypes.OrganizationTeam]: DocType.TeamDocs,
};

/**
 * Tells `addUpload` whether the list that receives a document is the one on screen. Tabs without
 * an entry match no list.
 */
const listOfTab: Partial<Record<DocumentFilterTypes, DocType>> = {
  [DocumentFilterTypes.MyDocument]: DocType.MyDocs,
  [DocumentFilterTypes.Zurava]: DocType.ZuravaDocs,
  [DocumentFilterTypes.Team]: DocType.TeamDocs,
};

/**
 * Reads the store on every call, so a check that runs later sees the workspace selected at that
 * time.
 */
const readSelectedWorkspace = () => {
  const { organizationSelect, teamSelected, currentUser } = getState().authentication;
  return { orgId: organizationSelect?.organization?._id, teamId: teamSelected?._id, userId: currentUser._id };
};

/**
 * Prefers the ID in the folder's data to the plain one. An empty ID counts as no folder.
 */
const folderOf = ({ folderData, folderId }: DocumentData) => folderData?._id || folderId || undefined;

/** Documents without a Zurava belong to the personal workspace. */
const isInSelectedWorkspace = (document: DocumentData) =>
  (organizationIdOf(document) || undefined) === readSelectedWorkspace().orgId;

/** Documents shared with the user appear in every workspace, all others only in their own. */
function isOfThisWorkspace(document: DocumentData) {
  const { documentType, clientId, ownerId } = document;
  const { orgId, userId } = readSelectedWorkspace();
  // Without a selected Zurava the answer is false, even if the document has no `clientId` either.
  // Comparing the two missing values alone would give true.
  if (documentType === DocumentTypes.Organization) {
    return Boolean(orgId) && clientId === orgId;
  }
  // A personal document of another owner counts as shared. For example, if user u1 gets a document
  // of type Personal with owner u2, the result is true whichever Zurava is selected. With owner
  // u1, the workspaces have to match.
  return (documentType === DocumentTypes.Personal && ownerId !== userId) || isInSelectedWorkspace(document);
}

/** Returns the tab list for a new document, or undefined if it doesn't belong to the selected workspace. */
function findListOfUpload({ type, teamId, document }: DocumentListEvent): DocType | undefined {
  const workspace = readSelectedWorkspace();
  switch (type) {
    case DocumentListAction.UPLOAD_PERSONAL_DOCUMENT:
      // Uses the stricter check: being owned by somebody else isn't enough to put a document into
      // this list.
      return isInSelectedWorkspace(document) ? DocType.MyDocs : undefined;
    case DocumentListAction.DOCUMENT_LIST_UPLOAD_DOCUMENT_ORGANIZATION:
      return isOfThisWorkspace(document) ? DocType.ZuravaDocs : undefined;
    case DocumentListAction.UPLOAD_DOCUMENT_TEAMS:
      // A team ID is required, because a missing one would otherwise equal the missing ID when no
      // team is selected.
      return teamId && teamId === workspace.teamId ? DocType.TeamDocs : undefined;
    default:
      return undefined;
  }
}

function applyStarChange(document: DocumentData) {
  // `addUpload` may have put this document into a group instead of its list, so the group is
  // flushed before the list is updated.
  uploadGroups.flushBefore([document._id]);
  const docType = listOfKind[document.documentType ?? ''];
  // Other kinds of documents have no list in `listOfKind`, so just Starred changes for them.
  if (docType) {
    dispatch(updateDocsList({ type: 'update', params: document, docType, behavior: 'update' }));
  }
  showInStarred(document);
}

function showInStarred(document: DocumentData) {
  const { userId } = readSelectedWorkspace();
  const isStarred = Boolean(userId && document.listUserStar?.includes(userId));
  // Removing a star applies in every workspace, but a star is added only if the document belongs
  // to this one. For example, a document of Zurava B that is starred while A is selected doesn't
  // appear in A's list.
  if (!isStarred || isOfThisWorkspace(document)) {
    const type = isStarred ? 'add' : 'delete';
    dispatch(updateDocsList({ type, params: document, docType: DocType.StarredDocs, behavior: 'star' }));
  }
}

function addUpload(event: DocumentListEvent) {
  const docType = findListOfUpload(event);
  if (!docType) {
    return;
  }
  const document = { ...withUploadedThumbnail(event.document), newUpload: true };
  const state = getState();
  // Grouping applies only while an upload is running and the target list is on screen. With My
  // Documents open, a new personal document is grouped, while one for the selected team is added
  // at once.
  if (state.documentUpload.uploading && listOfTab[getTab(state)] === docType) {
    // The callback works out the list again when it is called. If the user has switched workspaces
    // by then, it gives undefined instead of the old list.
    uploadGroups.add(document, () => findListOfUpload(event));
  } else {
    dispatch(updateDocsList({ type: 'add', params: document, docType, behavior: 'add' }));
  }
}

const isInOpenFolder = (document: DocumentData) => {
  const folder = folderOf(document);
  // A document without a folder must not match when no folder is selected, where both IDs would be
  // missing.
  return Boolean(folder) && folder === getState().folder.folderSelected._id;
};

/** Applies an event to the document tabs. */
export function changeTabLists(event: DocumentListEvent) {
  const { statusCode, type, document } = event;
  if (statusCode !== 200) return;
  const isStar = type === DocumentListAction.DOCLIST_STAR;
  // Links also open documents of other Zuravas.
  if (isStar) dispatch(updateDocumentDetail({ _id: document._id, listUserStar: document.listUserStar }));
  // Comes after the detail update above, so an open document of another Zurava still gets its
  // stars while the lists stay unchanged.
  if (document.documentType === DocumentTypes.Organization && !isOfThisWorkspace(document)) return;
  if (isStar) {
    applyStarChange(document);
  } else if (type === DocumentListAction.SHARE_DOCUMENT) {
    dispatch(updateDocsList({ type: 'add', params: document, docType: DocType.SharedDocs, behavior: 'add' }));
  } else {
    // Moving a starred document removes it from Starred, so add it again.
    showInStarred(document);
    // Documents in a folder aren't added to the tab lists. `changeOpenFolder` adds them if their
    // folder is open.
    if (!folderOf(document)) addUpload(event);
  }
}

/**
 * The same three actions for which `findListOfUpload` can return a list.
 */
const UPLOAD_EVENTS: string[] = [
  DocumentListAction.UPLOAD_PERSONAL_DOCUMENT,
  DocumentListAction.DOCUMENT_LIST_UPLOAD_DOCUMENT_ORGANIZATION,
  DocumentListAction.UPLOAD_DOCUMENT_TEAMS,
];

/** Applies an event to the documents of the open folder. */
export function changeOpenFolder({ statusCode, type, document }: DocumentListEvent) {
  if (statusCode !== 200 || !isInOpenFolder(document)) {
    return;
  }
  if (type === DocumentListAction.DOCLIST_STAR) {
    // Replaces the star data within the folder's list; the document stays in the folder whether it
    // is starred or not.
    dispatch(updateFolderDoc({ type: 'update', document }));
  } else if (UPLOAD_EVENTS.includes(type)) {
    dispatch(updateFolderDoc({ type: 'add', document: { ...withUploadedThumbnail(document), newUpload: true } }));
  }
}
