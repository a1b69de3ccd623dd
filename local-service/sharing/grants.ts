import {
  documentRole,
  isAtLeast,
  isManagingDocuments,
  isOwner,
  locationRole,
  memberRole,
  ownRole,
} from '../database/access';
import { fail } from '../database/errors';
import type { GrantedRole, Person, StoredDocument } from '../database/records';
import { announceEndOfShare, announceShare } from '../documents/documentEvents';
import { aboutDocument, notify } from '../notifications/notify';
import type { Services } from '../server/services';

const emailKey = (email: string) => email.trim().toLowerCase();

const isMember = ({ database }: Services<'database'>, person: Person | undefined, document: StoredDocument) =>
  person !== undefined && memberRole(database, person, document) !== null;

/** The roles of the document's owner and of admins can't be changed. */
export const hasFixedRole = (
  { database }: Services<'database'>,
  person: Person | undefined,
  document: StoredDocument,
) =>
  person !== undefined &&
  (isOwner(database, person, document) || isManagingDocuments(locationRole(database, person, document.location)));

/**
 * Owners and admins can change all other roles. Sharers can change their own role and those of invited users who can't
 * share themselves.
 */
export function canChangeRole(service: Services<'database'>, actor: Person, document: StoredDocument, email: string) {
  const target = service.database.personByEmail(email);
  if (hasFixedRole(service, target, document)) return false;
  if (target?._id === actor._id || hasFixedRole(service, actor, document)) return true;
  return document.sharees.get(emailKey(email)) !== 'SHARER' && !isMember(service, target, document);
}

export function requireCanChangeRole(
  service: Services<'database'>,
  actor: Person,
  document: StoredDocument,
  email: string,
) {
  if (!canChangeRole(service, actor, document, email))
    fail('no_permission', 'You cannot change permission of this user');
}

/** Throws if the user has been removed. An outdated list in the app could otherwise restore their access. */
export function checkHasRole(service: Services<'database'>, document: StoredDocument, email: string) {
  const isInvited = document.sharees.has(emailKey(email));
  if (!isInvited && !isMember(service, service.database.personByEmail(email), document)) {
    fail('not_found', 'This person was not invited.');
  }
}

interface GrantOptions {
  message?: string;
  /** True if the caller notifies the user. */
  isNotified?: boolean;
}

/**
 * Gives a user a role. Members of the document's Zurava or team get a different member role. Other users are invited,
 * even without an account. If a member was invited before the document was moved there, that role changes, too.
 */
export function grant(
  service: Services<'database' | 'live' | 'push' | 'mail'>,
  document: StoredDocument,
  email: string,
  role: GrantedRole,
  actor: Person,
  { message = '', isNotified = false }: GrantOptions = {},
) {
  const person = service.database.personByEmail(email);
  if (hasFixedRole(service, person, document)) return;
  const before = person && ownRole(service.database, person, document);
  const hasMemberRole = isMember(service, person, document);
  if (person && hasMemberRole) document.memberRoles.set(person._id, role);
  if (!hasMemberRole || document.sharees.has(emailKey(email))) document.sharees.set(emailKey(email), role);
  const sendMail = () =>
    service.mail.send(email, `${actor.name} shared ${document.name} with you`, `/viewer/${document._id}`, {
      role,
      message,
    });
  if (!person) return sendMail();
  document.requests.delete(person._id);
  if (before === role) return;
  const recipients = isNotified ? [] : [person];
  if (before) {
    return notify(service, recipients, 'updatePermission', { actor, entity: aboutDocument(document, { role }) });
  }
  document.lastAccess.set(person._id, Date.now());
  announceShare(service, document, person);
  notify(service, recipients, 'shareDocument', { actor, entity: aboutDocument(document) });
  sendMail();
}

/** Invites a user, but never lowers a role that they already have, because the inviter may not know about it. */
export function invite(...[service, document, email, role, ...rest]: Parameters<typeof grant>) {
  const person = service.database.personByEmail(email);
  const before = person ? ownRole(service.database, person, document) : (document.sharees.get(emailKey(email)) ?? null);
  if (!isAtLeast(before, role)) grant(service, document, email, role, ...rest);
}

export function revoke(
  service: Services<'database' | 'live' | 'push'>,
  document: StoredDocument,
  email: string,
  actor: Person,
) {
  const person = service.database.personByEmail(email);
  if (!document.sharees.delete(emailKey(email))) fail('not_found', 'This person was not invited.');
  if (!person || isMember(service, person, document)) return;
  document.stars.delete(person._id);
  announceEndOfShare(service, document, person);
  notify(service, [person], 'removeSharedUser', { actor, entity: aboutDocument(document) });
}

/** Returns the ids of users who keep their access whatever the link settings are. */
export const peopleWithOwnAccess = ({ database }: Services<'database'>, document: StoredDocument) =>
  [...database.people.values()]
    .filter((person) => {
      const role = documentRole(database, person, document);
      return role !== null && role !== 'GUEST';
    })
    .map(({ _id }) => _id);
