/*
 * Turns a notification into what the user notices at once: a toast, or a reload of data that is on
 * screen. The batch calls applyNotificationEffects for each notification it hasn't handled before,
 * ahead of filing it in a tab. The effects read the store when they run and do nothing where the
 * affected document or Zurava isn't the current one. refetchAccessRequests also serves the batch
 * when a request is withdrawn.
 */
import { ToastService } from '@/services/dialogs/toastService';
import { dispatch, getState } from '@/services/storeAccess';
import { fetchShareesAction } from '@/sharing/shareesSaga';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getRequestAccessListData } from '@/state/document/documentSlice';
import { isShareScreenOpen } from '@/state/navigation/shareScreens';
import { NotiDocument, NotiOrgTeam } from '@/state/notification/notificationEnums';
import { setIsNotifyRequestList } from '@/state/notification/notificationSlice';
import { getTeamsByOrgUrl } from '@/state/organization/organizationSlice';
import type { NotificationData } from '@/state/records';
import { Text } from '@/ui/components/Text';

/**
 * The id is checked first, because a missing id would otherwise equal the missing _id of an empty
 * document detail.
 */
const isOpenDocument = (documentId?: string) =>
  Boolean(documentId) && getState().document.documentDetail._id === documentId;

const showAccessRequest = ({ actor, entity }: NotificationData) =>
  ToastService.info({
    renderContent: () => (
      <Text>
        <Text bold>{actor?.name}</Text>
        {' request access to document '}
        <Text bold>{entity?.name}</Text>
      </Text>
    ),
  });

/** Does nothing if another Zurava is selected. */
function refetchTeams(zurava?: { orgId?: string; orgUrl?: string } | null) {
  const { organizationSelect } = getState().authentication;
  // Without the check for an id, a notification that lacks one would match the personal workspace,
  // where the selected id is undefined too.
  const isSelected = Boolean(zurava?.orgId) && organizationSelect?.organization?._id === zurava?.orgId;
  if (zurava?.orgUrl && isSelected) dispatch(getTeamsByOrgUrl({ url: zurava.orgUrl }));
}

/** Does nothing unless the document is open. */
export function refetchAccessRequests(documentId = '') {
  if (isOpenDocument(documentId)) dispatch(getRequestAccessListData({ documentId, isQuiet: true }));
}

/** Updates the data on the screen that a new notification affects. */
export function applyNotificationEffects(notification: NotificationData) {
  const { actionType, entity, target } = notification;
  const { authentication, document, home } = getState();
  const userId = authentication.currentUser._id;
  const documentId = entity?.id ?? '';
  switch (actionType) {
    // The toast appears on any screen. The list of requests is only reloaded for the open
    // document, and the flag also needs an open share screen.
    case NotiDocument.REQUEST_ACCESS:
      showAccessRequest(notification);
      refetchAccessRequests(documentId);
      if (isShareScreenOpen() && isOpenDocument(documentId)) dispatch(setIsNotifyRequestList(true));
      break;
    case NotiDocument.UPDATE_USER_PERMISSION:
      if (!isShareScreenOpen() || !isOpenDocument(documentId)) break;
      // Quiet, because the list is already on screen.
      dispatch(fetchShareesAction(document.documentDetail, { documentId, isQuiet: true }));
      dispatch(setIsNotifyRequestList(true));
      break;
    case NotiOrgTeam.ADD_MEMBER:
    case NotiOrgTeam.TRANSFER_OWNER:
      // Here the entity is the member and the target carries the Zurava. For REMOVE_MEMBER below
      // it's the other way round.
      if (entity?.id === userId) refetchTeams(target?.targetData);
      break;
    case NotiOrgTeam.REMOVE_MEMBER:
      if (target?.targetId === userId) refetchTeams(entity?.entityData);
      break;
    case NotiOrgTeam.DELETE_TEAM: {
      // A team that isn't listed only matters while the Team tab is on screen. In both cases
      // refetchTeams still checks that its Zurava is selected.
      const isListed = authentication.organizationSelect?.organization?.teams?.some(({ _id }) => _id === entity?.id);
      if (isListed || home.tab === DocumentFilterTypes.Team) refetchTeams(target?.targetData);
    }
  }
}
