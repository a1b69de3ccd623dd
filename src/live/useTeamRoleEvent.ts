import { useEffect } from 'react';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { getCurrentUserId, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { refreshOrganizationByUrl } from '@/state/organization/organizationSlice';
import { useAppSelector } from '@/state/storeHooks';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';

const listener = { key: SocketEvent.CHANGE_TEAM_ROLE, owner: 'teams' };

/** Reloads the teams of the selected Zurava when the user gets another role in a team. The event doesn't say which. */
export function useTeamRoleEvent() {
  const userId = useAppSelector(getCurrentUserId);
  useEffect(() => {
    // Sign-out removes all socket listeners, so add them again for the next user.
    if (!userId) return;
    const reload = () => dispatch(refreshOrganizationByUrl({ url: getOrgSelect(getState())?.organization?.url ?? '' }));
    dispatch(addSocketsOn([{ ...listener, callBack: reload }]));
    return () => {
      dispatch(removeSockets([listener]));
    };
  }, [userId]);
}
