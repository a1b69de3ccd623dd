/*
 * Turns the data of an opened push message into navigation and into changes of the selected Zurava
 * and team. `routePushMessage` waits, converts the code to a number and runs one case; a code
 * without a case does nothing. Screens open through `openFromOutside`, and its result decides in
 * several cases whether the selection changes too. Changes of the Zurava go through
 * `switchZurava`, which needs the user's membership first and may therefore finish after the
 * function that called it.
 */
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import type { PushData } from '@/platform/arrivals/pushTopic.types';
import { delay } from '@/services/requestHelpers';
import { whileAppLoading } from '@/services/requests/loading';
import { dispatch, getState } from '@/services/storeAccess';
import { ShareOrgFilterTypes } from '@/sharing/sharingVocabulary';
import { setTeamSelected } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { resetFirstLoading } from '@/state/document/documentSlice';
import { RouteName } from '@/state/navigation/routeName';
import {
  NotiComment,
  NotiDocument,
  NotiFolder,
  NotificationTabFilterTypes,
  NotiOrg,
  NotiOrgTeam,
} from '@/state/notification/notificationEnums';
import { openFromOutside } from '@/ui/openFromOutside';
import { isSelectedZurava, selectTeam, selectZurava, showDocuments, withMembership } from './selectZurava';

/** The data part of a push message. */
export type PushMessageData = PushData & {
  actionType?: string;
  documentId?: string;
  annotationId?: string;
  orgUrl?: string;
  teamId?: string;
};

/** Gives the app time to come to the foreground. */
const ROUTING_DELAY_MS = 700;
/**
 * Added to the routing delay, so a document opens 1100 ms after the message is routed at the
 * earliest.
 */
const OPEN_DOCUMENT_DELAY_MS = 400;

/**
 * Without the check for a missing URL, a message without `orgUrl` would count as selected while no
 * Zurava is selected, because undefined equals undefined.
 */
const isSelected = (orgUrl?: string) =>
  Boolean(orgUrl) && getState().authentication.organizationSelect?.organization?.url === orgUrl;

type Workspace = Pick<PushMessageData, 'orgUrl' | 'teamId'>;

/**
 * Does nothing without an `orgUrl`. It returns before the switch is done if the membership has to
 * be fetched, so callers can't rely on the new selection right after the call.
 */
const switchZurava = ({ orgUrl, teamId }: Workspace) =>
  withMembership(orgUrl, (membership) => {
    // Keeps the current team and tab if the Zurava is already selected, even if the message names
    // another team.
    if (isSelectedZurava(membership)) return;
    selectZurava(membership);
    // The tab changes only if the team was found in this membership. Without a `teamId`, just the
    // Zurava is selected.
    if (selectTeam(membership, teamId)) showDocuments(DocumentFilterTypes.Team);
  });

/** Switches to the Zurava that the message is about, and shows its documents. Resolves to false if the user stays. */
async function showZurava(workspace: Workspace) {
  // True means that the caller may go on, not that a screen was opened. A message without a
  // Zurava, or about the selected one, changes nothing here.
  if (!workspace.orgUrl || isSelected(workspace.orgUrl)) return true;
  const isOpen = await openFromOutside(RouteName.DOCUMENT);
  // Switches only after the screen has opened, so a user who stays keeps the current Zurava.
  if (isOpen) switchZurava(workspace);
  return isOpen;
}

/**
 * Resolves to false without a document ID, which also keeps the upload cases from switching the
 * Zurava.
 */
async function openDocument(documentId?: string, defaultAnnotationId?: string) {
  if (!documentId) return false;
  await delay(OPEN_DOCUMENT_DELAY_MS);
  // The annotation key is left out entirely if there is no annotation, since spreading undefined
  // adds nothing.
  const params = { documentId, ...(defaultAnnotationId && { defaultAnnotationId }) };
  return openFromOutside(RouteName.DOCUMENT_LOADING, params);
}

/** Opens the requests for a document. The user's rights there depend on the selected Zurava. */
async function openRequests({ documentId = '', orgUrl, teamId }: PushMessageData) {
  // If it can't be loaded, the share screen shows why.
  const response = await whileAppLoading(() => queryGetDocumentDetail(documentId)).catch(() => undefined);
  // A failed request leaves no document, so `isPersonal` falls back to true and the personal share
  // screen opens.
  const { isPersonal = true, belongsTo } = response?.data?.document ?? {};
  const params = { documentId, defaultTab: ShareOrgFilterTypes.Request };
  if (isPersonal) await openFromOutside(RouteName.SHARE_DOCUMENT, params);
  else {
    // The URL in the message wins, and the document's location is used only if the message has
    // none. For a message with just a document ID and a document located in castell, this gives
    // castell.
    const workspace = { orgUrl: orgUrl ?? belongsTo?.location?.url ?? undefined, teamId };
    // The switch is handed over as a callback instead of being called here, so `openFromOutside`
    // controls when it runs.
    await openFromOutside(RouteName.SHARE_DOCUMENT_ORG, params, () => switchZurava(workspace));
  }
}

const openNotificationCenter = (selectedTabValue: NotificationTabFilterTypes) =>
  openFromOutside(RouteName.NOTIFICATION, { selectedTabValue });

/**
 * Opens what a push message is about. `leaveZurava` is called if the selected Zurava was deleted, or if the user was
 * removed from it.
 */
export async function routePushMessage(message: PushMessageData, leaveZurava: (url?: string) => void) {
  await delay(ROUTING_DELAY_MS);
  const { orgUrl, teamId } = message;
  // The code arrives as text, but the cases are compared strictly with numbers: '4' has to become
  // 4 to match.
  switch (Number(message.actionType)) {
    case NotiDocument.REQUEST_ACCESS:
      await openRequests(message);
      break;
    case NotiDocument.SHARE:
    case NotiDocument.ACCEPT_REQUEST_ACCESS:
    case NotiDocument.UPDATE_USER_PERMISSION:
    case NotiComment.CREATE:
    case NotiComment.DELETE:
    case NotiComment.MENTION:
    case NotiComment.REPLY:
      await openDocument(message.documentId, message.annotationId);
      break;
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION:
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION_TEAM:
      // The document comes first: if it isn't opened, the Zurava and team stay as they are.
      if (await openDocument(message.documentId)) switchZurava(message);
      break;
    case NotiOrg.REQUEST_JOIN:
      // Not awaited: if the Zurava has to be fetched, the notification screen can open before the
      // switch is done.
      switchZurava(message);
      await openNotificationCenter(NotificationTabFilterTypes.General);
      break;
    case NotiOrg.INVITE_JOIN:
    case NotiOrgTeam.TRANSFER_OWNER:
      switchZurava(message);
      await openNotificationCenter(NotificationTabFilterTypes.Invites);
      break;
    case NotiOrg.UPDATE_USER_ROLE:
    case NotiOrg.LEAVE_ORG:
    case NotiOrg.ACCEPT_REQUEST_ACCESS_ORG:
    case NotiOrg.REMOVE_DOCUMENT:
    case NotiOrg.DELETE_MULTI_DOCUMENT:
    case NotiOrg.AUTO_JOIN_ORGANIZATION:
    case NotiOrgTeam.ADD_MEMBER:
    case NotiOrgTeam.LEAVE_ORG_TEAM:
    case NotiOrgTeam.DELETE_MULTIPLE_DOCUMENTS:
    case NotiOrgTeam.DELETE_SINGLE_DOCUMENT:
    case NotiFolder.DELETE_FOLDER:
    case NotiFolder.DELETE_TEAM_FOLDER:
    case NotiFolder.CREATE_FOLDER:
    case NotiFolder.CREATE_TEAM_FOLDER:
      await showZurava(message);
      break;
    case NotiOrg.REMOVE_MEMBER:
    case NotiOrg.DELETE_ORGANIZATION:
      // A message about another Zurava must not take the user out of the current one.
      if (isSelected(orgUrl)) leaveZurava(orgUrl);
      break;
    case NotiOrgTeam.REMOVE_MEMBER:
      // Both the Zurava and the team must be the selected ones. For example, removal from another
      // team of the same Zurava leaves the selection as it is.
      if (!isSelected(orgUrl) || getState().authentication.teamSelected?._id !== teamId) break;
      dispatch(setTeamSelected(undefined));
      dispatch(resetFirstLoading());
      break;
    case NotiOrgTeam.DELETE_TEAM:
      // Passes on only the URL, so that the switch can't select the deleted team. If the user
      // stays, the team selection isn't touched.
      if (await showZurava({ orgUrl })) dispatch(setTeamSelected(undefined));
  }
}
