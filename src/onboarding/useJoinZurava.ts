/*
 * Lets a user join a suggested Zurava or start a new one. The suggestions live in the store and
 * are requested when the screen opens, except on popular domains. The status of the chosen card
 * decides whether to join, accept an invitation or send a request, and success leads on to the
 * creation screen with the id of a Zurava.
 */
import { useNavigation } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import { useCallback, useEffect, useState } from 'react';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { JoinOrganizationStatus } from '@/state/organization/organizationEnums';
import { getSuggestedOrgListOfUserState, getUsersSameDomainState } from '@/state/organization/organizationSelectors';
import {
  acceptInvite,
  getMainOrganizationCanJoin,
  getOrganization,
  getSuggestedOrgListOfUser,
  joinOrg,
  type SuggestedOrganization,
  sendRequestJoinOrg,
  setUsersSameDomain,
} from '@/state/organization/organizationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import type { OnboardingParams } from './createZuravaParams';

export function useJoinZurava() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<StackNavigationProp<OnboardingParams>>();
  const { isPopularDomain } = useAppSelector(getCurrentUser);
  const suggestions = useAppSelector(getSuggestedOrgListOfUserState);
  const invited = useAppSelector(getUsersSameDomainState);

  const [hasFailed, setHasFailed] = useState(false);

  // Clearing the failure first hides the retry option while the new attempt runs. Only the request
  // for suggestions can set it again.
  const load = useCallback(() => {
    setHasFailed(false);
    dispatch(getMainOrganizationCanJoin());
    dispatch(getSuggestedOrgListOfUser({ callbackFailure: () => setHasFailed(true) }));
  }, [dispatch]);

  useEffect(() => {
    if (!isPopularDomain) load();
  }, [isPopularDomain, load]);

  // Memberships are read again after the request, because it may have been accepted at once. For a
  // request to "b", memberships "a" and "b" count as joined, "a" alone continues with "a", and an
  // empty list stays on this screen.
  const request = (orgId: string, showJoined: () => void) =>
    dispatch(
      sendRequestJoinOrg({
        orgId,
        callbackSuccess: () =>
          dispatch(
            getOrganization({
              callbackSuccess: (memberships) => {
                const ids = memberships.map(({ organization }) => organization?._id);
                const [firstId] = ids;
                // The request has already been accepted.
                if (ids.includes(orgId)) showJoined();
                else if (firstId) navigation.push(RouteName.CREATE_ZURAVA, { disableJoin: false, orgId: firstId });
                // The user has no Zurava to continue with yet. Reload the cards, which show the request.
                else dispatch(getSuggestedOrgListOfUser());
              },
            }),
          ),
      }),
    );

  // Replaces this screen, so going back doesn't return to the choice after joining. The name in
  // `joinZurava` makes the next screen start at its final step.
  const choose = ({ _id: orgId, name, status }: SuggestedOrganization) => {
    const callbackSuccess = () =>
      navigation.replace(RouteName.CREATE_ZURAVA, { joinZurava: name, disableJoin: true, orgId });
    if (status === JoinOrganizationStatus.CAN_JOIN) dispatch(joinOrg({ orgId, callbackSuccess }));
    else if (status === JoinOrganizationStatus.PENDING_INVITE) dispatch(acceptInvite({ orgId, callbackSuccess }));
    else request(orgId, callbackSuccess);
  };

  // Drops people left over from an earlier attempt, so that the new Zurava doesn't start with them
  // as invitees.
  const create = () => {
    if (invited.length > 0) dispatch(setUsersSameDomain([]));
    navigation.push(RouteName.CREATE_ZURAVA, { createNewZurava: true });
  };

  return { suggestions, loadAgain: hasFailed ? load : undefined, choose, create };
}
