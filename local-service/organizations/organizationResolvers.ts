/*
 * Answers the GraphQL operations with which people find, open, create and join Zuravas, and shapes
 * two subscriptions about membership. The handlers take the caller from the request context and
 * change the records in place, so the checks of a mutation have to come before its first change.
 * What the app may offer to a person who isn't a member is decided in `joinStatus`. The
 * suggestions show its result, and the mutations for requesting and joining ask it again, so an
 * outdated suggestion can't let anyone in. Accepting an invitation looks up the invitation itself
 * instead.
 */
import type { FoundUser } from '@/state/records';
import { domainOf, isEmail, isPopularDomain } from '../account/popularDomains';
import { identity } from '../account/userView';
import { teamRole } from '../database/access';
import { fail } from '../database/errors';
import { newOrganization } from '../database/newRecords';
import type { Organization, Person } from '../database/records';
import { aboutOrganization, aboutPerson, notify } from '../notifications/notify';
import { done, type Resolvers } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';
import { checkInvitationToken, invite } from './invitations';
import { addMember, managersOf } from './membership';
import { organizationSchema } from './organizationSchema';
import { findByUrl, isUrlKey, newOrganizationUrl } from './organizationUrl';
import { isMainOrganization, organizationView, suggestedOrganizationView, teamView } from './organizationView';

/**
 * Returns the Zurava if the caller is a member, and remembers it as last used: the app doesn't report a switch in any
 * other way.
 */
function enter(call: RequestContext, organization: Organization | undefined) {
  if (!organization) return fail('not_found');
  // The checks come before the assignment below, so a refused visit doesn't change which Zurava
  // counts as last used.
  if (!organization.members.has(call.person._id)) fail('no_permission');
  call.person.lastAccessedOrgUrl = organization.url;
  return { orgData: organizationView(call, organization) };
}

/**
 * Throws if the id is unknown, so callers can use the result without a check.
 */
const findOrganization = ({ database }: RequestContext, orgId: string) =>
  database.organizations.get(orgId) ?? fail('organization_not_found');

/**
 * Returns null if there is nothing to offer. The order of the checks matters: an invitation counts
 * before the mail domain is compared, so an invited person from another domain gets PENDING_INVITE
 * even if the Zurava is INVITE_ONLY.
 */
function joinStatus(person: Person, organization: Organization): string | null {
  if (organization.members.has(person._id)) return null;
  // Invitations are looked up by the address in lower case, so they have to be stored that way
  // too.
  if (organization.invitations.has(person.email.toLowerCase())) return 'PENDING_INVITE';
  if (!isMainOrganization(person, organization) || organization.domainVisibility === 'INVITE_ONLY') return null;
  // An open request hides both answers below, which keeps a person from asking twice.
  if (organization.joinRequests.has(person._id)) return 'REQUESTED';
  return organization.domainVisibility === 'VISIBLE_AUTO_APPROVE' ? 'CAN_JOIN' : 'CAN_REQUEST';
}

/**
 * Makes the caller the first member, as an administrator. For a popular mail domain, the stored
 * domain is empty, which `isMainOrganization` never matches, so strangers with the same mail
 * provider don't get the Zurava suggested.
 */
function makeOrganization(
  call: RequestContext,
  name: string,
  domainVisibility: Organization['domainVisibility'],
): Organization {
  const { person, database } = call;
  return newOrganization(database, {
    name,
    url: newOrganizationUrl(database, name),
    domain: isPopularDomain(person.email) ? '' : domainOf(person.email),
    domainVisibility,
    members: new Map([[person._id, 'organization_admin']]),
  });
}

/**
 * The schema also requires a role for each member, but MEMBER is its only value, so the role isn't
 * read here.
 */
type NewOrganization = {
  name: string;
  settings?: { domainVisibility?: Organization['domainVisibility'] };
  members?: { email: string }[];
};

export const organizationResolvers: Resolvers<'live' | 'push' | 'mail' | 'signedTokens' | 'cloudAccounts'> = {
  schema: organizationSchema,
  queries: {
    orgsOfUser: (_input, call) =>
      [...call.database.organizations.values()]
        .filter(({ members }) => members.has(call.person._id))
        .map((organization) => {
          // The role is taken from the finished view, so the two can't disagree.
          const view = organizationView(call, organization);
          return { organization: view, role: view.userRole };
        }),

    // A malformed key is refused as invalid input before the search, while a well-formed key that
    // nobody uses ends as not_found in `enter`.
    getOrganizationByUrl: ({ url }: { url: string }, call) =>
      isUrlKey(url) ? enter(call, findByUrl(call.database, url)) : fail('invalid_input'),

    getOrganizationById: ({ orgId }: { orgId: string }, call) => enter(call, call.database.organizations.get(orgId)),

    team: ({ teamId }: { teamId: string }, call) => {
      // `teamView` doesn't check access, so a caller without a role in the team has to be turned
      // away here.
      const team = call.database.teams.get(teamId);
      if (!team) return fail('not_found');
      return teamRole(call.person, team) ? teamView(call, team) : fail('no_permission');
    },

    verifyNewUserInvitationToken: ({ token }: { token: string }, call) => checkInvitationToken(call, token),

    // Returns the first Zurava of the caller's own mail domain that has a join status. Those the
    // caller already belongs to have none, so the search goes on past them.
    getMainOrganizationCanJoin: (_input, { person, database }) => {
      for (const organization of database.organizations.values()) {
        const status = isMainOrganization(person, organization) && joinStatus(person, organization);
        const { _id, name, avatarRemoteId } = organization;
        if (status) return { _id, name, avatarRemoteId, joinStatus: status };
      }
      return null;
    },

    // Unlike the query above, this also lists Zuravas of other domains if they have invited the
    // caller. The empty array makes `flatMap` leave out those without a status.
    getSuggestedOrgListOfUser: (_input, call) =>
      [...call.database.organizations.values()].flatMap((organization) => {
        const status = joinStatus(call.person, organization);
        return status ? suggestedOrganizationView(call, organization, status) : [];
      }),

    // For a popular mail domain the list is empty, because a shared domain says nothing about who
    // works together there.
    getUsersSameDomain: (_input, { person, database }) =>
      isPopularDomain(person.email)
        ? []
        : [...database.people.values()]
            .filter(({ _id, email }) => _id !== person._id && domainOf(email) === domainOf(person.email))
            .map((colleague): Sent<FoundUser> => ({ ...identity(colleague), status: 'USER_VALID' })),

    getGoogleContacts: ({ accessToken }: { accessToken: string }, { service, database }) => {
      const grant = service.cloudAccounts.authorize('google', accessToken);
      // An unknown token gives no grant and fails here as well, so the grant exists in the lines
      // below.
      if (!grant?.scope.includes('contacts')) fail('forbidden_resource', 'The token lacks the contacts permission.');
      // The contacts come from this service's own people. The one left out is the owner of the
      // token, who is found by the grant's address and not by the session.
      const people = [...database.people.values()].filter(({ about, email }) => about && email !== grant.email);
      return people.map(({ name, email, avatarRemoteId }) => ({ name, email, avatarRemoteId }));
    },
  },
  mutations: {
    // All checks come before `makeOrganization`, so input refused by them leaves no half-made
    // Zurava behind.
    createOrganization: ({ organization: wanted }: { organization: NewOrganization }, call) => {
      const name = wanted.name.trim();
      const { domainVisibility = 'INVITE_ONLY' } = wanted.settings ?? {};
      // The name is measured after trimming: three spaces count as empty, and 100 characters
      // between spaces are accepted.
      if (!name || name.length > 100) fail('invalid_input');
      // A list that was left out passes, because undefined isn't 0. Only a list that is present
      // and empty is refused.
      if (wanted.members?.length === 0) fail('invalid_input', 'Leave out the members when there are none.');
      if (wanted.members?.some(({ email }) => !isEmail(email)))
        fail('invalid_input', 'One of the emails is not valid.');
      // Such a Zurava gets an empty domain, so nobody could ever match it and the wider visibility
      // would have no effect.
      if (domainVisibility !== 'INVITE_ONLY' && isPopularDomain(call.person.email)) {
        fail('invalid_input', 'Strangers share this mail domain.');
      }
      const organization = makeOrganization(call, name, domainVisibility);
      for (const { email } of wanted.members ?? []) invite(call, organization, email, call.person);
      call.person.lastAccessedOrgUrl = organization.url;
      return { organization: organizationView(call, organization) };
    },

    sendRequestJoinOrg: ({ orgId }: { orgId: string }, call) => {
      const { person, service, database } = call;
      const organization = findOrganization(call, orgId);
      // The status has to be read before the request is stored, or it would be REQUESTED for
      // everybody.
      const status = joinStatus(person, organization);
      if (status === 'REQUESTED') fail('already_request_to_join_org');
      // This also refuses people who could join directly or have an invitation, since their status
      // is CAN_JOIN or PENDING_INVITE.
      if (status !== 'CAN_REQUEST') fail('no_permission');
      const requestId = database.newId();
      // Stored by person, so there is at most one open request for each, and `joinStatus` can find
      // it by the person's id.
      organization.joinRequests.set(person._id, requestId);
      notify(service, managersOf(service, organization), 'requestJoin', {
        actor: person,
        entity: aboutOrganization(organization),
      });
      // A request doesn't make the person a member, so this is still false for somebody who has
      // just asked to join a first Zurava.
      const hasZurava = [...database.organizations.values()].some(({ members }) => members.has(person._id));
      // After the request, the app opens one of the user's own Zuravas. New users don't have one yet.
      if (!hasZurava) person.defaultWorkspace = makeOrganization(call, `${person.name}'s Zurava`, 'INVITE_ONLY')._id;
      return { requestData: { _id: requestId } };
    },

    joinOrganization: ({ orgId }: { orgId: string }, call) => {
      const { person, service } = call;
      const organization = findOrganization(call, orgId);
      if (joinStatus(person, organization) !== 'CAN_JOIN') fail('no_permission');
      // Collected before the person is added, so that newcomers aren't told about their own
      // arrival.
      const before = managersOf(service, organization);
      addMember(service, organization, person);
      notify(service, before, 'joinedAutomatically', { actor: person, target: aboutOrganization(organization) });
      person.lastAccessedOrgUrl = organization.url;
      return { organization: organizationView(call, organization) };
    },

    acceptInvitationOrganization: ({ orgId }: { orgId: string }, call) => {
      const { person, service, database } = call;
      const organization = findOrganization(call, orgId);
      // The invitation alone decides here. The mail domain and the visibility of the Zurava don't
      // matter.
      const invitation = organization.invitations.get(person.email.toLowerCase());
      if (!invitation) return fail('no_permission', 'This invitation is no longer valid.');
      addMember(service, organization, person);
      const inviter = database.people.get(invitation.inviterId);
      // The inviter's record may be gone by now. The person still joins, but the managers aren't
      // notified.
      if (inviter) {
        notify(service, managersOf(service, organization), 'joinedAutomatically', {
          actor: person,
          entity: aboutPerson(person),
          target: aboutOrganization(organization),
        });
      }
      return { organization: organizationView(call, organization) };
    },

    hideInformMyDocumentModal: ({ orgId }: { orgId: string }, { person, database }) => {
      // An unknown id isn't an error: the notice is marked as seen in any case, and the migrated
      // URL is cleared only if it belongs to this Zurava.
      const organization = database.organizations.get(orgId);
      if (organization && organization.url === person.migratedOrgUrl) person.migratedOrgUrl = null;
      person.hasInformedMyDocumentUpload = true;
      return done;
    },
  },
  subscriptions: {
    removeOrgMember: {
      key: ({ orgId }: { orgId: string }) => orgId,
      // No caller is passed in, so fields that depend on one, such as `userRole`, are left out and
      // reach the app as null.
      view: (organization: Organization) => ({
        organization: {
          _id: organization._id,
          url: organization.url,
          name: organization.name,
          domain: organization.domain,
        },
      }),
    },
    updateOrgMemberRole: {
      key: ({ orgId }: { orgId: string }) => orgId,
      view: (change: { orgId: string; role: string }) => change,
    },
  },
};
