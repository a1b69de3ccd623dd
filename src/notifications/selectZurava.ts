/*
 * Finds the user's membership in a Zurava and changes the selected Zurava, team and documents tab
 * in the store. `withMembership` is the way in from a URL: it passes a membership to its callback,
 * which can then compare and select it. State is read at the time of each call, so a late callback
 * sees the current selection.
 */
import { dispatch, getState } from '@/services/storeAccess';
import { setModeSelectTeam, setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { getOrganizationByUrl } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';

/**
 * Guarantees an organization, so functions that take this type needn't check for one.
 */
type Membership = OrgSelect & { organization: OrganizationData };

/**
 * Skips entries without an organization, and returns undefined if none matches.
 */
export const findMembership = (isWanted: (organization: OrganizationData) => boolean) =>
  getState().organization.organizations.find(
    (membership): membership is Membership => !!membership.organization && isWanted(membership.organization),
  );

/** Fetches the Zurava if it isn't in the user's list. If the server denies access, an error screen opens. */
export function withMembership(url: string | undefined, use: (membership: Membership) => void) {
  if (!url) return;
  const known = findMembership((organization) => organization.url === url);
  const onOrganizationLoaded = ({ organization, role }: OrgSelect) => organization && use({ organization, role });
  // A known membership is used at once, before this function returns. Otherwise `use` runs later,
  // and not at all if the loaded result has no organization.
  if (known) use(known);
  else dispatch(getOrganizationByUrl({ url, callbackSuccess: onOrganizationLoaded }));
}

export const isSelectedZurava = ({ organization }: Membership) =>
  getState().authentication.organizationSelect?.organization?._id === organization._id;

export const selectZurava = (org?: OrgSelect) => dispatch(setOrgSelect({ org }));

/** Returns false if the user isn't in the team. */
export function selectTeam({ organization }: Membership, teamId?: string) {
  // If there is no match, or the Zurava has no team list, the selected team isn't changed.
  const team = organization.teams?.find(({ _id }) => _id === teamId);
  if (team) dispatch(setTeamSelected(team));
  return !!team;
}

export function showDocuments(tab: DocumentFilterTypes) {
  // Team mode is derived from the tab, so the two can't disagree after this call: the Team tab
  // turns it on, and another tab turns it off.
  dispatch(setModeSelectTeam(tab === DocumentFilterTypes.Team));
  dispatch(setTab(tab));
}
