import type { PushData } from '@/platform/arrivals/pushTopic.types';
import { confirmLeavingDocument } from '@/services/dialogs/confirmLeavingDocument';
import { delay } from '@/services/requestHelpers';
import { dispatch, getState } from '@/services/storeAccess';
import { ShareOrgFilterTypes } from '@/sharing/sharingVocabulary';
import { setTeamSelected } from '@/state/authentication/authenticationSlice';
import { resetFirstLoading } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import {
  NotiComment,
  NotiDocument,
  NotiFolder,
  NotificationTabFilterTypes,
  NotiOrg,
  NotiOrgTeam,
} from '@/state/notification/notificationEnums';
import { closePortals } from '@/ui/dialogs/PortalHost';
import { isSelectedZurava, selectTeam, selectZurava, withMembership } from './selectZurava';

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
const OPEN_DOCUMENT_DELAY_MS = 400;

const openOrReplace = (screen: RouteName) =>
  NavigationService.checkMatchScreen(screen) ? NavigationService.replace : NavigationService.navigate;

const switchZurava = ({ orgUrl, teamId }: PushMessageData) =>
  withMembership(orgUrl, (membership) => {
    if (isSelectedZurava(membership)) return;
    selectZurava(membership);
    selectTeam(membership, teamId);
  });

async function openDocument(open: typeof NavigationService.navigate, documentId = '', defaultAnnotationId?: string) {
  if (!documentId) return;
  await delay(OPEN_DOCUMENT_DELAY_MS);
  const params = { documentId, ...(defaultAnnotationId && { defaultAnnotationId }) };
  confirmLeavingDocument(() => {
    closePortals();
    open(RouteName.DOCUMENT_LOADING, params);
  });
}

function openNotificationCenter(selectedTabValue: NotificationTabFilterTypes) {
  closePortals();
  NavigationService.navigate(RouteName.NOTIFICATION, { selectedTabValue });
}

const isSelected = (orgUrl?: string) =>
  Boolean(orgUrl) && getState().authentication.organizationSelect?.organization?.url === orgUrl;

/**
 * Opens what a push message is about. `leaveZurava` is called if the selected Zurava was deleted, or if the user was
 * removed from it.
 */
export async function routePushMessage(message: PushMessageData, leaveZurava: (url?: string) => void) {
  await delay(ROUTING_DELAY_MS);
  const { documentId, annotationId, orgUrl, teamId } = message;
  switch (Number(message.actionType)) {
    case NotiDocument.REQUEST_ACCESS:
      closePortals();
      openOrReplace(RouteName.SHARE_DOCUMENT)(RouteName.SHARE_DOCUMENT, {
        documentId,
        defaultTab: ShareOrgFilterTypes.Request,
      });
      break;
    case NotiDocument.SHARE:
    case NotiDocument.ACCEPT_REQUEST_ACCESS:
    case NotiDocument.UPDATE_USER_PERMISSION:
    case NotiComment.CREATE:
    case NotiComment.DELETE:
    case NotiComment.MENTION:
    case NotiComment.REPLY:
      await openDocument(openOrReplace(RouteName.VIEWER), documentId, annotationId);
      break;
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION:
    case NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION_TEAM:
      switchZurava(message);
      await openDocument(NavigationService.navigate, documentId);
      break;
    case NotiOrg.REQUEST_JOIN:
      switchZurava(message);
      openNotificationCenter(NotificationTabFilterTypes.Request);
      break;
    case NotiOrg.INVITE_JOIN:
    case NotiOrgTeam.TRANSFER_OWNER:
      switchZurava(message);
      openNotificationCenter(NotificationTabFilterTypes.Invites);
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
      switchZurava(message);
      break;
    case NotiOrg.REMOVE_MEMBER:
    case NotiOrg.DELETE_ORGANIZATION:
      if (isSelected(orgUrl)) leaveZurava(orgUrl);
      break;
    case NotiOrgTeam.REMOVE_MEMBER:
      if (!isSelected(orgUrl) || getState().authentication.teamSelected?._id !== teamId) break;
      dispatch(setTeamSelected(undefined));
      dispatch(resetFirstLoading());
      break;
    case NotiOrgTeam.DELETE_TEAM:
      switchZurava(message);
      dispatch(setTeamSelected(undefined));
  }
}
