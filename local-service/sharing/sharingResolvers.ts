/*
 * Answers the GraphQL requests about who may open a document. A typical mutation looks up the
 * document with the role that the action needs, checks the input, and hands the change to the
 * functions for grants or access requests, which also tell the people concerned. Queries show
 * invited users and members of the document's location as two lists, and the bulk mutations start
 * from the same two lists.
 */
import type { DocumentMember, FoundUser, Sharee } from '@/state/records';
import { isEmail } from '../account/popularDomains';
import { identity } from '../account/userView';
import {
  documentRole,
  isManagingDocuments,
  isOwner,
  locationRole,
  memberRole,
  ownerOf,
  ownRole,
  peopleAtLocation,
  peopleOfDocument,
} from '../database/access';
import { fail } from '../database/errors';
import type { GrantedRole, Person, StoredDocument } from '../database/records';
import { requireDocument } from '../documents/documentLookup';
import { done, type Resolvers } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import type { Sent } from '../server/Sent';
import { type AccessRequestInput, requestAccess, requestersOf, resolveRequests } from './accessRequests';
import { canChangeRole, checkHasRole, grant, hasFixedRole, invite, requireCanChangeRole, revoke } from './grants';
import { sharingSchema } from './sharingSchema';

type Change = { documentId: string; email: string };
type Bulk = { documentId: string; role: GrantedRole };
type Page = { documentId: string; cursor?: string };

/**
 * Returns the invited users without the owner. Leaves out members of the document's Zurava or team if the caller sees
 * them in the member list.
 */
function invitedList({ database, person: reader }: RequestContext, document: StoredDocument) {
  // Depends on the reader: someone from outside has no member list, so invited members stay in
  // this list for them.
  const hasMemberList = locationRole(database, reader, document.location) !== null;
  return [...document.sharees].filter(([email]) => {
    const person = database.personByEmail(email) ?? null;
    const isListedAsMember = hasMemberList && locationRole(database, person, document.location) !== null;
    return !isListedAsMember && !isOwner(database, person, document);
  });
}

/** Returns the owner, then all invited users. Users without an account are represented by their email address. */
function shareesOf(call: RequestContext, document: StoredDocument): Sent<Sharee>[] {
  const { database } = call;
  const owner = ownerOf(database, document);
  const invited = invitedList(call, document).map(([email, role]) => {
    const person = database.personByEmail(email);
    // The address doubles as the id, so entries without an account can still be told apart.
    const known = person ? identity(person) : { _id: email, email, name: '', avatarRemoteId: '' };
    return { ...known, role: role.toLowerCase(), type: 'INVITED', teamName: '' };
  });
  // There may be no owner to show, for example when the creator has left the Zurava. The list then
  // holds just the invitations.
  return owner ? [{ ...identity(owner), role: 'owner', type: 'OWNER', teamName: '' }, ...invited] : invited;
}

function membersPage(call: RequestContext, { documentId, cursor, minQuantity = 20 }: Page & { minQuantity?: number }) {
  const { person, database } = call;
  const document = requireDocument(call, documentId);
  const { location } = document;
  // Outsiders get an empty list instead of an error, and so does anyone who asks about a personal
  // document.
  const all =
    location.type === 'PERSONAL' || !locationRole(database, person, location)
      ? []
      : peopleAtLocation(database, location);
  // With 45 members and pages of 20, the calls start at 0, 20 and 40. On the third, 40 + 20 < 45
  // is false, so there is no next page. A cursor that isn't found starts again at 0.
  const start = cursor ? all.findIndex(({ _id }) => _id === cursor) + 1 : 0;
  const page = all.slice(start, start + minQuantity);
  return {
    organizationName: database.organizations.get(location.orgId ?? '')?.name ?? '',
    teamName: location.type === 'ORGANIZATION_TEAM' ? database.teams.get(location.teamId)?.name : '',
    currentRole: locationRole(database, person, location),
    documentRole: documentRole(database, person, document),
    hasNextPage: start + minQuantity < all.length,
    cursor: page.at(-1)?._id ?? '',
    total: all.length,
    members: page.map(
      (member): Sent<DocumentMember> => ({
        userId: member._id,
        name: member.name,
        email: member.email,
        avatarRemoteId: member.avatarRemoteId,
        permission: memberRole(database, member, document)?.toLowerCase(),
        role: locationRole(database, member, location),
      }),
    ),
  };
}

function searchStatus(call: RequestContext, person: Person, document: StoredDocument | undefined): string {
  if (!document) return 'USER_VALID';
  // The first match wins, so the owner and admins are reported as unchangeable even if they also
  // have a role on the document.
  if (hasFixedRole(call.service, person, document)) return 'USER_UNALLOWED';
  if (documentRole(call.database, person, document) !== null) return 'USER_ADDED';
  return document.location.type === 'PERSONAL' ? 'USER_VALID' : 'USER_NOT_BELONG_TO_ORG';
}

type Search = { excludeUserIds?: string[]; searchKey?: string; targetId?: string };
const maxMessageLength = 3000;

/** Returns the ids of everyone who shares a Zurava, team or document with the person. */
function acquaintancesOf({ database }: RequestContext, person: Person) {
  const groups = [...database.organizations.values(), ...database.teams.values()].filter(({ members }) =>
    members.has(person._id),
  );
  // Goes through all documents, so `findUsers` builds this set once per search and not once per
  // user.
  const documents = [...database.documents.values()].filter((document) => ownRole(database, person, document));
  return new Set([
    ...groups.flatMap(({ members }) => [...members.keys()]),
    ...documents.flatMap((document) => peopleOfDocument(database, document).map(({ _id }) => _id)),
  ]);
}

/** People without an account have no id. */
type Found = Omit<Sent<FoundUser>, '_id'> & { _id: string | null };

function findUsers(call: RequestContext, { excludeUserIds = [], searchKey = '', targetId }: Search): Found[] {
  const { person, database } = call;
  // A search for a document needs the right to share it, because the status in the result reveals
  // who already has access.
  const document = targetId ? requireDocument(call, targetId, 'SHARER') : undefined;
  const words = searchKey.trim().toLowerCase();
  // Without a document, even acquaintances can't be found by a part of their name.
  if (!document && !isEmail(words)) fail('invalid_input', 'Search by an email address.');
  const acquaintances = acquaintancesOf(call, person);
  // A colleague from the caller's team can be found by "dan", a stranger only by the whole
  // address. The first 20 matches are returned without any ranking.
  const found = [...database.people.values()]
    .filter(({ _id }) => _id !== person._id && !excludeUserIds.includes(_id))
    // Strangers are found only by their complete address. Otherwise, users could browse all accounts.
    .filter(({ _id, name, email }) =>
      acquaintances.has(_id) ? `${name} ${email}`.toLowerCase().includes(words) : email.toLowerCase() === words,
    )
    .slice(0, 20)
    .map((each) => ({ ...identity(each), status: searchStatus(call, each, document) }));
  // An email address without an account can be invited, too.
  if (found.length > 0 || !isEmail(words) || database.personByEmail(words)) return found;
  // Reached only if no account has this address. If the address belongs to the caller or to an
  // excluded user, the line above has already returned an empty list, so they aren't offered as a
  // new contact.
  return [{ _id: null, email: words, name: '', avatarRemoteId: '', status: 'USER_VALID' }];
}

/** Changes the role of all listed users whose role the caller may change, except the caller. */
function grantAll(
  { person, service }: RequestContext<'live' | 'push' | 'mail'>,
  document: StoredDocument,
  emails: string[],
  role: GrantedRole,
) {
  for (const email of emails) {
    // `canChangeRole` permits changing one's own role, so the caller must be skipped here. A
    // sharer who sets everyone to SPECTATOR would otherwise lose the right to share.
    const isOwn = email.toLowerCase() === person.email.toLowerCase();
    if (!isOwn && canChangeRole(service, person, document, email)) grant(service, document, email, role, person);
  }
}

export const sharingResolvers: Resolvers<'live' | 'push' | 'mail'> = {
  schema: sharingSchema,
  queries: {
    getShareInviteByEmailList: ({ documentId }: Page, call) => ({
      // Guests, who only have the link, must not see email addresses.
      sharees: shareesOf(call, requireDocument(call, documentId, 'SPECTATOR')),
    }),
    getRequestAccessDocsList: ({ input }: { input: Page & { limit?: number } }, call) =>
      requestersOf(call, requireDocument(call, input.documentId)._id, input.limit ?? 10, input.cursor ?? ''),
    getMembersByDocumentId: ({ input }: { input: Page & { minQuantity?: number } }, call) => membersPage(call, input),
    findUser: ({ input }: { input?: Search }, call) => findUsers(call, input ?? {}),
  },
  mutations: {
    shareDocument: (
      { input }: { input: { documentId: string; emails: string[]; message?: string; role: GrantedRole } },
      call,
    ) => {
      const document = requireDocument(call, input.documentId, 'SHARER');
      // All checks come before the first invitation, so one bad address doesn't leave the others
      // half invited.
      if (!input.emails.every(isEmail)) fail('invalid_input', 'One of the emails is not valid.');
      if ((input.message ?? '').length > maxMessageLength) fail('invalid_input', 'The message is too long.');
      for (const email of input.emails) {
        invite(call.service, document, email, input.role, call.person, { message: input.message });
      }
      return done;
    },

    updateDocumentPermission: ({ input }: { input: Change & { role: GrantedRole } }, call) => {
      const document = requireDocument(call, input.documentId, 'SHARER');
      requireCanChangeRole(call.service, call.person, document, input.email);
      // Must run before `grant`, which adds an invitation for an address that it doesn't know.
      checkHasRole(call.service, document, input.email);
      grant(call.service, document, input.email, input.role, call.person);
      return done;
    },

    removeDocumentPermission: ({ input }: { input: Change }, call) => {
      const isOwn = input.email.toLowerCase() === call.person.email.toLowerCase();
      // Leaving a document takes no more than being able to view it, while removing others takes
      // the right to share.
      const document = requireDocument(call, input.documentId, isOwn ? 'SPECTATOR' : 'SHARER');
      requireCanChangeRole(call.service, call.person, document, input.email);
      revoke(call.service, document, input.email, call.person);
      return done;
    },

    bulkUpdateDocumentInvitedList: ({ input }: { input: Bulk }, call) => {
      const document = requireDocument(call, input.documentId, 'SHARER');
      // Works on the list as this caller sees it, so an admin's update passes over invited members
      // of the Zurava. The addresses are copied to an array first, because `grant` writes to the
      // map they come from.
      grantAll(
        call,
        document,
        invitedList(call, document).map(([email]) => email),
        input.role,
      );
      return done;
    },

    bulkUpdateDocumentMemberList: ({ input }: { input: Bulk }, call) => {
      const document = requireDocument(call, input.documentId);
      // Asks for a role at the location, not on the document, so a sharer from outside can't
      // change what the members may do.
      if (!isManagingDocuments(locationRole(call.database, call.person, document.location))) fail('no_permission');
      // The owner and admins may be among them. `grantAll` skips them, because their roles are
      // fixed.
      const members = peopleAtLocation(call.database, document.location);
      grantAll(
        call,
        document,
        members.map(({ email }) => email),
        input.role,
      );
      return done;
    },

    updateShareSetting: ({ input }: { input: { documentId: string } & StoredDocument['link'] }, call) => {
      const document = requireDocument(call, input.documentId, 'SHARER');
      if (input.permission === 'SHARER') fail('invalid_input', 'A link gives nobody the right to share.');
      // Copies just the two settings, since `input` also holds the document's id.
      document.link = { linkType: input.linkType, permission: input.permission };
      return document.link;
    },

    // No role is required here, because those who ask may be unable to open the document.
    requestAccessDocument: ({ input }: { input: AccessRequestInput }, call) => {
      requestAccess(call, input);
      return done;
    },

    acceptRequestAccessDocument: ({ input }: { input: { documentId: string; requesterIds: string[] } }, call) => {
      resolveRequests(call, input.documentId, input.requesterIds, true);
      return done;
    },

    rejectRequestAccessDocument: ({ input }: { input: { documentId: string; requesterIds: string[] } }, call) => {
      resolveRequests(call, input.documentId, input.requesterIds, false);
      return done;
    },
  },
};
