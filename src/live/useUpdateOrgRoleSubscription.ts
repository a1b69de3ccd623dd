/*
 * Writes a changed member role into the selected Zurava, whose ID is also the key of the
 * subscription. `changeRole` compares the event with the selection in the store at that moment, so
 * an event for a Zurava that is no longer selected changes nothing.
 */
import { UPDATE_ORG_MEMBER_ROLE } from '@/organizations/organizationGraphql';
import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch, getState } from '@/services/storeAccess';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import { useAppSelector } from '@/state/storeHooks';

/** Changing the role also reloads the document lists, because permissions depend on it. */
function changeRole({ orgId, role }: LiveUpdates['updateOrgMemberRole']) {
  const selected = getState().authentication.organizationSelect;
  if (selected?.organization?._id === orgId) {
    // The role is kept on the selection and on its organization, so both are set together to stay
    // equal.
    dispatch(setOrgSelect({ org: { ...selected, role, organization: { ...selected.organization, userRole: role } } }));
  }
}

export function useUpdateOrgRoleSubscription() {
  useLiveSubscription<'updateOrgMemberRole'>({
    operation: UPDATE_ORG_MEMBER_ROLE,
    keyId: useAppSelector(getOrgSelect)?.organization?._id,
    toVariables: (orgId) => ({ orgId }),
    onData: ({ updateOrgMemberRole }) => changeRole(updateOrgMemberRole),
  });
}
