/*
 * Lets users ask for more access to a document, and others answer. A request is stored on the
 * document under the requester's id and announced to the people who can approve it. They read the
 * pending requests page by page. An answer deletes the request, withdraws its notifications and,
 * if it is positive, goes through `invite`, so a request never grants anything by itself.
 */
import type { Sharee } from '@/state/records';
import { identity } from '../account/userView';
import {
  invitedRole,
  isAtLeast,
  isManaging,
  locationRole,
  ownerOf,
  ownRole,
  peopleAtLocation,
} from '../database/access';
import { fail } from '../database/errors';
import type { GrantedRole, StoredDocument } from '../database/records';
import { findDocument, requireDocument } from '../documents/documentLookup';
import { aboutDocument, aboutLocation, notify, withdrawNotifications } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';
import { invite } from './grants';

/** Role names for notifications. */
export const roleLabels: Record<GrantedRole, string> = {
  SHARER: 'Share',
  EDITOR: 'Edit',
  VIEWER: 'Comment',
  SPECTATOR: 'View',
};

export type AccessRequestInput = { documentId: string; documentRole: GrantedRole; message?: string };

/** Returns the users who can approve an access request. */
function accessApprovers({ database }: RequestContext, document: StoredDocument) {
  const owner = ownerOf(database, document);
  const managers = peopleAtLocation(database, document.location).filter((person) =>
    isManaging(locationRole(database, person, document.location)),
  );
  // Invitations are keyed by email address, and an address may have no account yet. Such an
  // address yields an empty array, which `flatMap` drops.
  const sharers = [...document.sharees.keys()]
    .flatMap((email) => database.personByEmail(email) ?? [])
    .filter((person) => invitedRole(person, document) === 'SHARER');
  // A set, because the owner may also manage the location or hold an invitation, and should get
  // one notification and one email.
  return new Set([...(owner ? [owner] : []), ...managers, ...sharers]);
}

export function requestAccess(
  call: RequestContext<'live' | 'push' | 'mail'>,
  { documentId, documentRole, message = '' }: AccessRequestInput,
) {
  const { person, service, database } = call;
  const document = database.documents.get(documentId) ?? fail('unprocessable_error', 'Document not found');
  if (isAtLeast(ownRole(database, person, document), documentRole)) fail('already_have_permission');
  // Asking again for the same role is refused, so approvers aren't notified twice. Another role
  // replaces the stored request: after VIEWER, asking for EDITOR leaves one entry with EDITOR.
  if (document.requests.get(person._id)?.role === documentRole) fail('request_access_already_sent');
  document.requests.set(person._id, { role: documentRole, message });
  const people = accessApprovers(call, document);
  notify(service, people, 'requestAccess', {
    actor: person,
    entity: aboutDocument(document, { orgId: document.location.orgId }),
    target: aboutLocation(database, document.location, { role: roleLabels[documentRole] }),
  });
  for (const { email } of people) {
    const path = `/viewer/${documentId}?action=request_access`;
    service.mail.send(email, `${person.name} asks for access to ${document.name}`, path, {
      role: documentRole,
      message,
    });
  }
}

/** Ignores ids without a pending request, because the app may send them. */
export function resolveRequests(
  call: RequestContext<'live' | 'push' | 'mail'>,
  documentId: string,
  requesterIds: string[],
  isAccepted: boolean,
) {
  const { person, service, database } = call;
  const document = requireDocument(call, documentId, 'SHARER');
  for (const id of requesterIds) {
    const request = document.requests.get(id);
    const requester = database.people.get(id);
    if (!request || !requester) continue;
    // Happens for rejections as well. An id that is listed twice finds no request the second time
    // and is skipped.
    document.requests.delete(id);
    withdrawNotifications(
      service,
      ({ tab, entity, actor }) => tab === 'REQUESTS' && entity.id === documentId && actor.id === id,
    );
    if (!isAccepted) continue;
    // `isNotified` keeps `grant` from adding its own notification, since the one below already
    // tells the requester. The email about a first share is still sent.
    invite(service, document, requester.email, request.role, person, { isNotified: true });
    notify(service, [requester], 'acceptRequestAccess', {
      actor: person,
      entity: aboutDocument(document),
      target: aboutLocation(database, document.location, { role: roleLabels[request.role] }),
    });
  }
}

export function requestersOf(call: RequestContext, documentId: string, limit: number, cursor: string) {
  const document = findDocument(call, documentId);
  const mayAnswer = isAtLeast(ownRole(call.database, call.person, document), 'SHARER');
  const all = mayAnswer ? [...document.requests] : [];
  // The cursor is the id of the last entry on the previous page. With 12 requests and a limit of
  // 10, the second call starts at index 10 and returns two. An id that isn't found gives -1 + 1 =
  // 0, so the list starts over.
  const start = cursor ? all.findIndex(([id]) => id === cursor) + 1 : 0;
  const page = all.slice(start, start + limit);
  return {
    requesters: page.flatMap(([id, { role }]): Sent<Sharee>[] => {
      const person = call.database.people.get(id);
      return person ? [{ ...identity(person), role: role.toLowerCase(), type: 'REQUEST', teamName: '' }] : [];
    }),
    total: all.length,
    hasNextPage: start + limit < all.length,
    cursor: page.at(-1)?.[0] ?? '',
  };
}
