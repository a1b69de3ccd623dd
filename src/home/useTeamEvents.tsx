/*
 * Listens for team updates and deletions while the Teams tab is shown and a user is signed in. An
 * event that concerns the user closes an open folder, switches the tab, reloads the list and
 * queues a notice. Confirming the notice refreshes the organization, so that its team list is up
 * to date again. Switching the tab also ends the listening, until the Teams tab is opened the next
 * time.
 */
import { useEffect, useEffectEvent } from 'react';
import { openFolderId } from '@/documents/documentListRequest';
import { useDocumentList } from '@/documents/useDocumentList';
import { useNoticeAfterReading } from '@/live/useNoticeAfterReading';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { SOCKET_TYPE, SocketEvent } from '@/services/socket/socketEvent';
import { getState } from '@/services/storeAccess';
import { getCurrentUserId, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { refreshOrganizationByUrl } from '@/state/organization/organizationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

/**
 * The type decides which fields matter: userId when a member goes, targetOrgId and teamId when a
 * team is deleted. The name is needed for the notice.
 */
interface TeamEvent {
  type?: string;
  userId?: string;
  targetOrgId?: string;
  teamId?: string;
  teamName: string;
}

/**
 * Marks the listeners of this hook. Adding and removing must use the same owner and keys, or the
 * cleanup won't match what was added.
 */
const OWNER = 'teamsTab';
const events = [SocketEvent.UPDATE_TEAM, SocketEvent.DELETE_TEAM];

const hasLeftTeam = ({ type }: TeamEvent) => type === SOCKET_TYPE.REMOVE_MEMBER || type === SOCKET_TYPE.LEAVE_TEAM;

/**
 * For a team called Design this reads "You were removed from Design team." or "Design team was
 * deleted."
 */
const describe = (event: TeamEvent) => (
  <Text center gray>
    {hasLeftTeam(event) && 'You were removed from '}
    <Text bold>{event.teamName}</Text>
    {hasLeftTeam(event) ? ' team.' : ' team was deleted.'}
  </Text>
);

/** Switches to My Documents if the user loses access to a team while the Teams tab is open. */
export function useTeamEvents() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const { onRefresh } = useDocumentList();
  const showLater = useNoticeAfterReading();

  // A member who goes concerns just that member, so others keep their tab. A deleted team counts
  // if it belongs to the selected organization and is in its list; without a list the event is
  // ignored. Other types are let through.
  const concernsMe = (event: TeamEvent) => {
    if (hasLeftTeam(event)) return event.userId === userId;
    if (event.type !== SOCKET_TYPE.DELETE_TEAM) return true;
    const isListed = organization?.teams?.some((team) => team._id === event.teamId);
    return event.targetOrgId === organization?._id && isListed;
  };

  // An effect event sees the latest user, organization and refresh function without being a
  // dependency, so the listeners needn't be replaced when those change.
  const follow = useEffectEvent((event: TeamEvent) => {
    if (!concernsMe(event)) return;
    // A folder of the team can't be reloaded any more.
    if (openFolderId(getState())) NavigationService.popToTop();
    dispatch(setTab(DocumentFilterTypes.MyDocument));
    onRefresh();
    // The dialog is passed on as a callback, so the tab and the list change at once while the
    // notice can wait.
    showLater(() =>
      ConfirmModalService.show({
        image: ImageAssets.TOAST_WARNING,
        title: 'Oops, your access permission has been expired',
        renderContent: () => describe(event),
        labelButtonYes: 'Ok',
        onPressYes: () => dispatch(refreshOrganizationByUrl({ url: organization?.url ?? '' })),
      }),
    );
  });

  const isTeamShown = useAppSelector(getTab) === DocumentFilterTypes.Team;
  useEffect(() => {
    // Sign-out removes all socket listeners, so add them again for the next user.
    if (!isTeamShown || !userId) return;
    // Each entry wraps follow in its own function, so both socket events end in the same handler.
    dispatch(addSocketsOn(events.map((key) => ({ key, owner: OWNER, callBack: (event) => follow(event) }))));
    return () => {
      // Runs when the tab changes, the user changes or the provider unmounts. Without it,
      // returning to the tab would add the listeners again.
      dispatch(removeSockets(events.map((key) => ({ key, owner: OWNER }))));
    };
  }, [isTeamShown, userId, dispatch]);
}
