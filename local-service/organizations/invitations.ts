/*
 * Invites people to an organization by mail and redeems the signed links. An invitation exists
 * twice: as an entry in organization.invitations and as a token that carries the same id. A link
 * therefore stops working when the entry is removed or replaced, even if the token itself hasn't
 * expired. Accepting runs the same check as displaying the invitation, then adds the signed-in
 * person as a member.
 */
import { fail } from '../database/errors';
import type { Organization, Person } from '../database/records';
import { aboutOrganization, aboutPerson, notify } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';
import { addMember } from './membership';
import { findByUrl } from './organizationUrl';

type InvitationToken = { email: string; orgId: string; invitationId: string; exp: number };

/**
 * In seconds, 604,800 in total, to match the unit of exp.
 */
const aWeek = 7 * 24 * 3600;

/** Invites a user by mail and, if they have an account, with a notification. Returns the link in the mail. */
export function invite(
  call: RequestContext<'live' | 'push' | 'mail' | 'signedTokens'>,
  organization: Organization,
  email: string,
  inviter: Person,
): string | null {
  const { service, database } = call;
  const invited = database.personByEmail(email);
  // Members and people who rejected the organization forever get neither mail nor notification.
  if (invited && (organization.members.has(invited._id) || invited.rejectedOrganizations.has(organization._id)))
    return null;
  const invitationId = database.newId();
  // Inviting the same address again replaces the entry, which makes the earlier link
  // invitation_removed.
  organization.invitations.set(email.toLowerCase(), { _id: invitationId, inviterId: inviter._id });
  const token = service.signedTokens.sign('invitation', {
    // Use the account's spelling, because the app's comparison is case-sensitive.
    email: invited?.email ?? email,
    orgId: organization._id,
    invitationId,
    exp: Math.floor(Date.now() / 1000) + aWeek,
  } satisfies InvitationToken);
  const link = service.mail.send(email, `${inviter.name} invited you to ${organization.name}`, `/?token=${token}`);
  if (!invited) return link;
  notify(service, [invited], 'inviteJoin', {
    actor: inviter,
    entity: aboutOrganization(organization),
    target: aboutPerson(invited, { invitationId, invitationList: [{ _id: invitationId, email: invited.email }] }),
  });
  return link;
}

/**
 * Reports problems as a status instead of failing, and keeps the email where the token could be
 * read.
 */
export function checkInvitationToken(call: RequestContext<'signedTokens'>, token: string) {
  const content = call.service.signedTokens.read<InvitationToken>('invitation', token);
  const organization = call.database.organizations.get(content?.orgId ?? '');
  if (!content || !organization) return { email: content?.email ?? '', status: 'invitation_invalid', metadata: null };
  const metadata = { orgUrl: organization.url, orgName: organization.name };
  const isOpen = organization.invitations.get(content.email.toLowerCase())?._id === content.invitationId;
  const member = call.database.personByEmail(content.email);
  // Expiry is tested first and also applies to members. exp is in seconds, hence the factor 1000.
  // Since addMember deletes the invitation, membership counts as valid too, so a link that has
  // been used still opens for that member until it expires.
  const status =
    content.exp * 1000 < Date.now()
      ? 'invitation_expired'
      : isOpen || (member && organization.members.has(member._id))
        ? 'invitation_valid'
        : 'invitation_removed';
  return { email: content.email, status, metadata };
}

export function acceptInvitationToken(call: RequestContext<'live' | 'signedTokens'>, token: string) {
  const { email, status, metadata } = checkInvitationToken(call, token);
  if (status !== 'invitation_valid' || !metadata) return fail('invalid_input', 'This invitation is no longer valid.');
  // Holding the link isn't enough: the signed-in account must have the invited address, compared
  // without regard to case.
  if (email.toLowerCase() !== call.person.email.toLowerCase()) fail('no_permission');
  const organization = findByUrl(call.database, metadata.orgUrl);
  // Existing members are skipped, because addMember would reset their role to member.
  if (organization && !organization.members.has(call.person._id)) addMember(call.service, organization, call.person);
}
