/*
 * Takes the user from a notification to the screen it is about. The notification type selects a
 * handler, and the action type then selects the destination: a document, its access requests, or
 * the document list of a Zurava or team. Opening a screen can fail, so the notification screen is
 * left, and the Zurava for a list is switched, only after the new screen has opened. Some actions
 * deliberately lead nowhere or show that the target is not available.
 */
import { dispatch } from '@/services/storeAccess';
import { ShareOrgFilterTypes } from '@/sharing/sharingVocabulary';
import { updateUserHasJoinedOrg } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import {
  NotiComment,
  NotiDocument,
  NotiFolder,
  NotificationType,
  NotiOrg,
  NotiOrgTeam,
} from '@/state/notification/notificationEnums';
import { getTeamsById } from '@/state/organization/organizationSlice';
import type { NotificationData } from '@/state/records';
import { openFromOutside } from '@/ui/openFromOutside';
import { showNotAvailable } from './NotAvailable';
import {
  findMembership,
  isSelectedZurava,
  selectTeam,
  selectZurava,
  showDocuments,
  withMembership,
} from './selectZurava';

/** Opens a document in place of the notification screen. */
async function openDocument({ entity }: NotificationData, defaultAnnotationId?: string) {
  // Spreading undefined or an empty string adds nothing, so the parameter is absent when there is
  // no annotation to show.
  const params = { documentId: entity?.id, ...(defaultAnnotationId && { defaultAnnotationId }) };
  const isOpen = await openFromOutside(RouteName.DOCUMENT_LOADING, params);
  // If the document can't be opened, the user stays on the notification screen. The result is also
  // returned, since a caller may select a Zurava only after success.
  if (isOpen) NavigationService.leave(RouteName.NOTIFICATION);
  return isOpen;
}

function selectZuravaById(id: string | undefined, isReloaded = false) {
  const membership = findMembership(({ _id }) => _id === id);
  // Does nothing for a Zurava the user doesn't belong to. One that is already selected is skipped
  // too, unless isReloaded asks for its document list to be shown again.
  if (!membership || (isSelectedZurava(membership) && !isReloaded)) return;
  selectZurava(membership);
  dispatch(updateUserHasJoinedOrg(true));
  showDocuments(DocumentFilterTypes.MyDocument);
}

function openRequests({ entity, target }: NotificationData) {
  const params = { documentId: entity?.id, defaultTab: ShareOrgFilterTypes.Request };
  const openOfZurava = (select?: () => void) => void openFromOutside(RouteName.SHARE_DOCUMENT_ORG, params, select);
  // The type is compared in lower case, so its spelling may vary. A notification without a target
  // takes the default branch and opens the sharing screen of the document itself.
  switch (target?.type?.toLowerCase()) {
    case 'organization':
      openOfZurava(() => selectZuravaById(target.targetId));
      break;
    case 'team':
      // The screen is opened from the success callback, so the teams are requested before it
      // appears.
      dispatch(getTeamsById({ id: target.targetId ?? '', callbackSuccess: () => openOfZurava() }));
      break;
    default:
      void openFromOutside(RouteName.SHARE_DOCUMENT, params);
  }
}

/** Shows the document list, once the Zurava is selected. */
const goToList = (select: () => void) =>
  openFromOutside(RouteName.DOCUMENT).then((isOpen) => {
    if (isOpen) select();
  });

/** Opens the documents of a Zurava. Does nothing if the user isn't a member. */
function goToZurava(id: string | undefined) {
  // Checks the membership before the list is opened, so a non-member isn't moved to another
  // screen. Passing true shows My Documents even if this Zurava is already selected.
  if (findMembership(({ _id }) => _id === id)) void goToList(() => selectZuravaById(id, true));
}

const goToZuravaByUrl = (url?: string) =>
  withMembership(
    url,
    (membership) =>
      void goToList(() => {
        // A Zurava that is already selected is left as it is, including the filter of its document
        // list. This differs from goToZurava, which sets the filter again.
        if (!isSelectedZurava(membership)) selectZurava(membership);
      }),
  );

const goToTeam = (url?: string, teamId?: string) =>
  withMembership(
    url,
    (membership) =>
      void goToList(() => {
        // The Zurava comes first, then the team within it, and finally the tab that shows the
        // team's documents.
        selectZurava(membership);
        selectTeam(membership, teamId);
        // Without teams, there is no Team tab.
        const hasTeams = Boolean(membership.organization.teams?.length);
        showDocuments(hasTeams ? DocumentFilterTypes.Team : DocumentFilterTypes.MyDocument);
      }),
  );

function openDocumentNotification(notification: NotificationData) {
  switch (notification.actionType) {
    // The document is gone, so there is nothing to open.
    case NotiDocument.DELETE:
      break;
    case NotiDocument.REQUEST_ACCESS:
      openRequests(notification);
      break;
    case NotiComment.CREATE:
    case NotiComment.MENTION:
    case NotiComment.REPLY:
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION_TEAM:
      // Passes the annotation along, so that the document can open at the comment. Without one, it
      // opens as in the default case.
      void openDocument(notification, notification.entity?.entityData?.annotationId);
      break;
    default:
      void openDocument(notification);
  }
}

function openOrganizationNotification(notification: NotificationData) {
  const { actionType, entity, target } = notification;
  const targetUrl = target?.targetData?.orgUrl;
  switch (actionType) {
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION: {
      // Looked up by id before the document opens, and compared with the selection only
      // afterwards. If the document doesn't open, the selection stays as it was.
      const membership = findMembership(({ _id }) => _id === target?.targetId);
      void openDocument(notification).then((isOpen) => {
        if (isOpen && !(membership && isSelectedZurava(membership))) selectZurava(membership);
      });
      break;
    }
    case NotiOrg.REMOVE_DOCUMENT:
    case NotiOrg.DELETE_MULTI_DOCUMENT:
      goToZuravaByUrl(targetUrl);
      break;
    case NotiOrg.INVITE_JOIN:
      // Only closes the notification screen and opens no other one.
      NavigationService.leave(RouteName.NOTIFICATION);
      break;
    case NotiOrgTeam.ADD_MEMBER:
    case NotiOrgTeam.TRANSFER_OWNER:
    case NotiOrg.AUTO_JOIN_ORGANIZATION:
      // For these actions the target is the team: it supplies both the address of the Zurava and
      // the team id.
      goToTeam(targetUrl, target?.targetId);
      break;
    case NotiOrgTeam.LEAVE_ORG_TEAM:
      // Here the team is the entity, not the target, so both values come from there.
      goToTeam(entity?.entityData?.orgUrl, entity?.id);
      break;
    case NotiOrg.REQUEST_JOIN:
    case NotiOrg.INVITE_JOIN_SAME_UNPOPULAR_DOMAIN:
      // These notifications carry the id of the Zurava instead of its URL.
      goToZurava(entity?.entityData?.orgId);
      break;
    // An action that isn't listed in this switch has no effect.
    case NotiOrg.FIRST_MEMBER_INVITE_COLLABORATOR:
      showNotAvailable();
  }
}

function openFolderNotification({ actionType, target }: NotificationData) {
  const url = target?.targetData?.orgUrl;
  switch (actionType) {
    // These actions open no list when they belong to a folder, although some of them lead to a
    // team in an organization notification.
    case NotiOrgTeam.ADD_MEMBER:
    case NotiOrgTeam.TRANSFER_OWNER:
    case NotiOrgTeam.LEAVE_ORG_TEAM:
    case NotiOrgTeam.DELETE_TEAM:
      showNotAvailable();
      break;
    case NotiFolder.DELETE_FOLDER:
    case NotiFolder.CREATE_FOLDER:
      // A deleted folder can't be opened and a new one isn't opened directly. In both cases the
      // document list of its Zurava is shown.
      goToZuravaByUrl(url);
      break;
    case NotiFolder.DELETE_TEAM_FOLDER:
    case NotiFolder.CREATE_TEAM_FOLDER:
      // For a team folder, the target id is passed on as the team to select.
      goToTeam(url, target?.targetId);
  }
}

export function openNotification(notification: NotificationData) {
  switch (notification.notificationType) {
    case NotificationType.Organization:
      openOrganizationNotification(notification);
      break;
    case NotificationType.Folder:
      openFolderNotification(notification);
      break;
    // A missing or unknown type is handled as a document notification, which by default opens the
    // document of the entity.
    default:
      openDocumentNotification(notification);
  }
}
