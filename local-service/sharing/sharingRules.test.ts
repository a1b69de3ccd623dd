/*
 * Checks the sharing rules by signing in users of a running test service and sending the GraphQL
 * and socket requests that an app could send. The first table compares what the app's own rule
 * functions offer with what the server accepts, so the two can't drift apart unnoticed. Other
 * tests write a starting state straight into the database, act as one or more users, and look at
 * the answers or at the stored data. One service is shared by all tests, so documents looked up by
 * name keep the changes of earlier tests.
 */
import { headerRules, type ShareView, tabsOf } from '@/sharing/sharingRules';
import type { DocumentData } from '@/state/records';
import { documentRole } from '../database/access';
import { newDocument, newFolder, newPerson } from '../database/newRecords';
import type { Person, StoredDocument } from '../database/records';
import { addDocumentFor } from '../testing/addDocumentFor';
import { type SharingRuleCase, sharingRuleCases } from '../testing/sharingRuleCases';
import { type TestApp, TestService } from '../testing/TestApp';

let running: TestService;

beforeAll(async () => {
  running = await TestService.start();
});
afterAll(() => running.service.close());

const invitee = 'email: "new@rules.example"';
/**
 * The order matters. The first request creates the invitation that the second changes and the last
 * removes. Without it, those two would fail with `not_found` even for users who may share.
 */
const requests = [
  'mutation ($id: ID!) { shareDocument(input: { documentId: $id, emails: ["new@rules.example"], role: VIEWER }) { statusCode } }',
  `mutation ($id: ID!) { updateDocumentPermission(input: { documentId: $id, ${invitee}, role: EDITOR }) { statusCode } }`,
  'mutation ($id: ID!) { bulkUpdateDocumentInvitedList(input: { documentId: $id, role: VIEWER }) { statusCode } }',
  'mutation ($id: ID!) { updateShareSetting(input: { documentId: $id, linkType: ANYONE, permission: VIEWER }) { linkType } }',
  `mutation ($id: ID!) { removeDocumentPermission(input: { documentId: $id, ${invitee} }) { statusCode } }`,
];

const query = `query ($id: ID!) {
  document(documentId: $id) { ownerId roleOfDocument clientId service isPersonal }
  getShareInviteByEmailList(documentId: $id) { sharees { _id role } }
}`;

async function viewOf(app: TestApp, id: string, given: SharingRuleCase, isSelected: boolean): Promise<ShareView> {
  const { document, getShareInviteByEmailList } = await app.get<{
    document: DocumentData;
    getShareInviteByEmailList: { sharees: { _id: string; role: string }[] };
  }>(query, { id });
  // The view contains Zurava and team roles only for a document that is selected among the user's
  // own. For a shared document, or one opened elsewhere, the app's rules must do without them.
  const isAmongOwn = isSelected && !given.isShared;
  return {
    isOrg: !document.isPersonal,
    userId: app.id,
    ownerId: document.ownerId,
    service: document.service,
    documentRole: document.roleOfDocument?.toLowerCase(),
    invitedRole: getShareInviteByEmailList.sharees.find(({ _id }) => _id === app.id)?.role,
    isMyOrg: isAmongOwn && given.ownerType === 'ORGANIZATION',
    isMyTeam: isAmongOwn && given.ownerType === 'ORGANIZATION_TEAM',
    orgRole: isAmongOwn ? given.zuravaRole : undefined,
    teamRole: isAmongOwn ? given.teamRole : undefined,
  };
}

test.each(sharingRuleCases)(
  'allows the sharing the app offers ($ownerType $role $zuravaRole $teamRole, shared: $isShared)',
  async (given) => {
    const { database } = running.service;
    // Each case needs its own address, because all cases share one database.
    const person = newPerson(database, { name: 'Asker', email: `${database.newId()}@rules.example` });
    const app = await running.signIn(person.email);
    const id = addDocumentFor(running, person, given);

    const offeredBy = async (isSelected: boolean) => {
      const view = await viewOf(app, id, given, isSelected);
      return { tabs: tabsOf(view), ...headerRules(view) };
    };
    expect(await offeredBy(true)).toEqual(given.offered);
    // `elsewhere` is needed only for cases in which the app offers something different when the
    // document isn't selected.
    expect(await offeredBy(false)).toEqual(given.elsewhere ?? given.offered);

    const answers = [];
    // Sent one after the other, because later requests build on the first. An answer without
    // errors counts as allowed.
    for (const request of requests) answers.push(!(await app.request(request, { id })).errors);
    // Sharing is all or nothing. With `canShare: false`, five times false is expected, so a single
    // accepted request fails the case.
    expect(answers).toEqual(requests.map(() => given.canShare));
  },
);

test("treats a user's own workspace in a Zurava as personal", async () => {
  const { database } = running.service;
  const [harbor] = database.organizations.values();
  const clara = await running.signIn('clara.jensen@harborpine.example');
  // Has an `orgId` although it is personal, so a rule that looked at `orgId` instead of `type`
  // would fail this test.
  const location = { type: 'PERSONAL', personId: clara.id, orgId: harbor._id } as const;
  const { _id: id } = newDocument(database, { name: 'Own.pdf', ownerId: clara.id, location, remoteId: 'own' });
  const { document } = await clara.get<{ document: DocumentData }>(query, { id });
  expect(document).toMatchObject({ isPersonal: true, roleOfDocument: 'OWNER' });
});

test('keeps the roles of administrators and sharers in a bulk update', async () => {
  const document = running.documentNamed('Exhibition Catalogue – Proofs.pdf');
  const sharer = 'tomas.herrera@harborpine.example';
  // Invites the administrator as a sharer, so there is an entry that the bulk update could lower
  // by mistake.
  document.sharees.set('clara.jensen@harborpine.example', 'SHARER');
  const app = await running.signIn(sharer);
  await app.get(
    'mutation ($id: ID!) { bulkUpdateDocumentInvitedList(input: { documentId: $id, role: SPECTATOR }) { statusCode } }',
    {
      id: document._id,
    },
  );
  const roles = Object.fromEntries(document.sharees);
  // Tomás keeps his role because `grantAll` skips the caller, and the entry of Clara, an
  // administrator and sharer, is out of his reach. Ingrid's new role shows that the update did
  // run.
  expect(roles).toMatchObject({
    [sharer]: 'SHARER',
    'clara.jensen@harborpine.example': 'SHARER',
    'ingrid.solberg@harborpine.example': 'SPECTATOR',
  });
});

test('ends only the invitation of an administrator who removes themselves from a document', async () => {
  const { database } = running.service;
  const document = running.documentNamed('Boathouse Café – Concept.pdf');
  const email = 'clara.jensen@harborpine.example';
  // As an administrator, Clara doesn't depend on this entry for her access, so removing it must
  // not remove the document.
  document.sharees.set(email, 'EDITOR');
  const app = await running.signIn(email);
  await app.get(
    'mutation ($id: ID!, $me: ID!) { deleteDocument(input: { documentId: $id, clientId: $me }) { statusCode } }',
    {
      id: document._id,
      me: app.id,
    },
  );
  // Also fails if the document itself was deleted, because the optional chain would then give
  // `undefined` and not `false`.
  expect(database.documents.get(document._id)?.sharees.has(email)).toBe(false);
});

test('rejects a new role for a user who was removed meanwhile', async () => {
  const document = running.documentNamed('Sailing Trip Budget.pdf');
  const tomas = await running.signIn('tomas.herrera@harborpine.example');
  // Removes Maya on the server, while an app could still show her in a list that it loaded
  // earlier.
  document.sharees.clear();
  const { errors } = await tomas.request(
    'mutation ($id: ID!) { updateDocumentPermission(input: { documentId: $id, email: "maya.lindqvist@fernhill.example", role: EDITOR }) { statusCode } }',
    { id: document._id },
  );
  // This code comes from `checkHasRole`, so the permission checks before it have passed.
  expect(errors?.[0].extensions.code).toBe('not_found');
  // `grant` would have stored Maya's address again.
  expect(document.sharees.size).toBe(0);
});

const daniel = 'daniel.okafor@harborpine.example';
const roleOf = ({ service }: TestService, email: string, document: StoredDocument) =>
  documentRole(service.database, service.database.personByEmail(email) ?? null, document);
/**
 * `input` is pasted in as GraphQL text, so email addresses need their own quotes and role names
 * must have none. Fits only mutations that answer with a `statusCode`.
 */
const change = (name: string, input: string) =>
  `mutation ($id: ID!) { ${name}(input: { documentId: $id, ${input} }) { statusCode } }`;
const newRole = (role: string) => change('updateDocumentPermission', `email: "${daniel}", role: ${role}`);
const invitation = (role: string) => change('shareDocument', `emails: ["${daniel}"], role: ${role}`);

// Daniel is a member and an invited EDITOR at once. Clara's direct change reaches him, but her
// bulk update doesn't, because she sees him in the member list and not in the invited list. Sofia,
// from outside, does see him as invited, but `canChangeRole` doesn't let her change members.
// Invitations go through `invite`, which ignores SPECTATOR and VIEWER as lower than EDITOR and
// accepts SHARER as higher.
test.each([
  ['an administrator changes the role', 'clara.jensen', newRole('SPECTATOR'), 'SPECTATOR'],
  [
    'an administrator updates all invited users',
    'clara.jensen',
    change('bulkUpdateDocumentInvitedList', 'role: SPECTATOR'),
    'EDITOR',
  ],
  ['an administrator invites the member again', 'clara.jensen', invitation('SPECTATOR'), 'EDITOR'],
  ['an outside sharer changes the role', 'sofia.castell', newRole('SPECTATOR'), 'EDITOR'],
  [
    'an outside sharer updates all invited users',
    'sofia.castell',
    change('bulkUpdateDocumentInvitedList', 'role: SPECTATOR'),
    'EDITOR',
  ],
  ['an outside sharer invites with a lower role', 'sofia.castell', invitation('VIEWER'), 'EDITOR'],
  ['an outside sharer invites with a higher role', 'sofia.castell', invitation('SHARER'), 'SHARER'],
])('lowers the role of an invited member only if an administrator changes it: %s', async (_, who, request, role) => {
  const { database } = running.service;
  const sharer = database.personByEmail('sofia.castell@castell.example') as Person;
  const clara = database.personByEmail('clara.jensen@harborpine.example') as Person;
  const [harbor] = [...database.organizations.values()].filter(({ name }) => name === 'Harbor & Pine');
  const location = { type: 'ORGANIZATION', orgId: harbor._id } as const;
  const document = newDocument(database, { name: 'Moved.pdf', ownerId: clara._id, location, remoteId: 'moved' });
  // Daniel gets an invitation but no separate member role, as if he had been invited before the
  // document was moved to the Zurava.
  document.sharees.set(sharer.email, 'SHARER').set(daniel, 'EDITOR');
  const app = await running.signIn(`${who}@${who === 'sofia.castell' ? 'castell' : 'harborpine'}.example`);
  // The answer is ignored, because some rows are refused with an error. Only the resulting role
  // counts.
  await app.request(request, { id: document._id });
  expect(roleOf(running, daniel, document)).toBe(role);
});

test('treats creators who have left the Zurava of a document like all other outsiders', async () => {
  const { database } = running.service;
  const creator = newPerson(database, { name: 'Leaver', email: 'leaver@rules.example' });
  const [harbor] = [...database.organizations.values()].filter(({ name }) => name === 'Harbor & Pine');
  const location = { type: 'ORGANIZATION', orgId: harbor._id } as const;
  // The creator is recorded in `ownerId` but isn't a member of the Zurava, so that field alone
  // must not give them a role.
  const document = newDocument(database, { name: 'Left.pdf', ownerId: creator._id, location, remoteId: 'left' });
  const [clara, app] = await Promise.all([
    running.signIn('clara.jensen@harborpine.example'),
    running.signIn(creator.email),
  ]);
  const id = document._id;
  const mentions =
    'query ($id: ID!) { getMentionList(input: { documentId: $id, searchKey: "leaver" }) { mentionList { name } } }';
  expect(await clara.get(mentions, { id })).toEqual({ getMentionList: { mentionList: [] } });
  // Would fail with `already_have_permission` if the creator still counted as the owner.
  await app.get(change('requestAccessDocument', 'documentRole: VIEWER'), { id });
  await clara.get(change('acceptRequestAccessDocument', `requesterIds: ["${creator._id}"]`), { id });
  expect(roleOf(running, creator.email, document)).toBe('VIEWER');
  // Possible only while the creator isn't treated as the owner, whose role is fixed.
  await clara.get(change('updateDocumentPermission', `email: "${creator.email}", role: EDITOR`), { id });
  const seen = await app.get(query.replace('roleOfDocument', 'roleOfDocument isShared'), { id });
  expect(seen).toMatchObject({
    document: { roleOfDocument: 'EDITOR', isShared: true },
    getShareInviteByEmailList: { sharees: [{ _id: creator._id, role: 'editor' }] },
  });
  // Joining the Zurava makes the creator the owner again. The invitation as EDITOR is still
  // stored, but `invitedList` leaves out the owner, so one entry is expected and not two.
  harbor.members.set(creator._id, 'member');
  expect(await app.get(query, { id })).toMatchObject({
    document: { roleOfDocument: 'OWNER' },
    getShareInviteByEmailList: { sharees: [{ _id: creator._id, role: 'owner' }] },
  });
});

test('hides names from users of a view-only link, and rejects their live updates', async () => {
  const document = running.documentNamed('Sailing Trip Budget.pdf');
  document.link = { linkType: 'ANYONE', permission: 'SPECTATOR' };
  const guest = await running.signIn('walter.brandt@mailbox.example');
  const namesFor = async (app: typeof guest) => {
    const mentions = 'query ($id: ID!) { getMentionList(input: { documentId: $id }) { mentionList { name } } }';
    const answer = await app.get<{ getMentionList: { mentionList: object[] } }>(mentions, { id: document._id });
    return answer.getMentionList.mentionList;
  };
  expect(await namesFor(guest)).toEqual([]);
  // Invited users can read comments and see their authors, even if they can't comment themselves.
  document.sharees.set('sofia.castell@castell.example', 'SPECTATOR');
  expect(await namesFor(await running.signIn('sofia.castell@castell.example'))).toContainEqual({
    name: 'Tomás Herrera',
  });
  // `$id` is optional, so the same query also covers a search without a document. With the
  // document, Walter lacks the right to share it. Without it, "@" isn't a complete address.
  const found = 'query ($id: ID) { findUser(input: { searchKey: "@", targetId: $id }) { email } }';
  expect((await guest.request(found, { id: document._id })).errors).toBeDefined();
  expect((await guest.request(found)).errors).toBeDefined();
  const socket = await guest.connect();
  const news = { roomId: document._id, type: 'rename', name: 'Mine' };
  // A rename sent over the socket doesn't pass through the GraphQL resolvers, so the role has to
  // be checked there, too.
  expect((await socket.emitWithAck('updateDocument', news)).statusCode).toBe(403);
  await guest.close();
});

test('finds strangers only by their complete email address', async () => {
  const { database } = running.service;
  const loner = newPerson(database, { name: 'Ada', email: 'ada@alone.example' });
  const app = await running.signIn(loner.email);
  // Ada may search with her own document as `targetId`. Without one, "a" would be rejected as an
  // incomplete address instead of finding nobody.
  const id = await app.upload('%PDF-1.7', 'Own.pdf');
  const find = async (searchKey: string) => {
    const request = 'query ($input: FindUserInput) { findUser(input: $input) { email } }';
    return (await app.get<{ findUser: object[] }>(request, { input: { searchKey, targetId: id } })).findUser;
  };
  // Daniel's address contains this letter, but he is still a stranger. Ada matches as well and is
  // left out as the caller.
  expect(await find('a')).toEqual([]);
  expect(await find(daniel)).toEqual([{ email: daniel }]);
  // Sharing a document makes Daniel an acquaintance, so three letters are now enough.
  database.documents.get(id)?.sharees.set(daniel, 'VIEWER');
  expect(await find('dan')).toEqual([{ email: daniel }]);
});

test('hides the names of private folders from other users of their documents', async () => {
  const document = running.documentNamed('Sailing Trip Budget.pdf');
  document.link = { linkType: 'ANYONE', permission: 'SPECTATOR' };
  const owner = running.service.database.people.get(document.ownerId) as Person;
  const location = { type: 'PERSONAL', personId: owner._id } as const;
  const folder = newFolder(running.service.database, { name: 'Layoffs', color: '', ownerId: owner._id, location });
  document.folderId = folder._id;
  const request = 'query ($id: ID!) { document(documentId: $id) { folderData { name } } }';
  const [seen, own] = await Promise.all(
    [running.visitor(), await running.signIn(owner.email)].map((app) => app.get(request, { id: document._id })),
  );
  // The folder is still reported, and only its name is withheld.
  expect(seen).toEqual({ document: { folderData: { name: '' } } });
  expect(own).toEqual({ document: { folderData: { name: 'Layoffs' } } });
});

test('shows bookmarks only to their owner, and stores none from users of a view-only link', async () => {
  const document = running.documentNamed('Sailing Trip Budget.pdf');
  document.link = { linkType: 'ANYONE', permission: 'SPECTATOR' };
  const owner = running.service.database.people.get(document.ownerId)?.email ?? '';
  document.sharees.set('sofia.castell@castell.example', 'SPECTATOR');
  const people = {
    owner: await running.signIn(owner),
    invited: await running.signIn('sofia.castell@castell.example'),
    guest: await running.signIn('walter.brandt@mailbox.example'),
    visitor: running.visitor(),
  };
  const write = 'mutation ($input: UpdateBookmarksInput!) { updateBookmarks(input: $input) { statusCode } }';
  // The users write their own key as the message, so a bookmark that reaches the wrong person can
  // be recognised. The refused writes must not end the loop.
  for (const [message, app] of Object.entries(people)) {
    await app.request(write, { input: { documentId: document._id, bookmarks: [{ page: 1, message }] } });
  }
  const read = 'query ($id: ID!) { document(documentId: $id) { bookmarks } }';
  const seen = await Promise.all(
    Object.values(people).map(async (app) => {
      const answer = await app.get<{ document: { bookmarks: string } }>(read, { id: document._id });
      return JSON.parse(answer.document.bookmarks);
    }),
  );
  const only = (email: string, message: string) => [{ page: 1, bookmark: [{ email, message }] }];
  // In the order of `people`: the owner and the invited user each see only their own bookmark, and
  // the guest and the visitor don't even get back what they sent.
  expect(seen).toEqual([only(owner, 'owner'), only('sofia.castell@castell.example', 'invited'), [], []]);
});

test('notifies a user only once of an accepted access request', async () => {
  const { database } = running.service;
  const document = running.documentNamed('Sailing Trip Budget.pdf');
  const owner = await running.signIn(database.people.get(document.ownerId)?.email ?? '');
  // A new user has no earlier notifications, so the whole list can be compared at the end.
  const requester = await running.signIn(
    newPerson(database, { name: 'Requester', email: 'requester@rules.example' }).email,
  );
  const input = { documentId: document._id };
  await requester.get(
    'mutation ($input: RequestAccessDocumentInput!) { requestAccessDocument(input: $input) { message } }',
    {
      input: { ...input, documentRole: 'EDITOR' },
    },
  );
  await owner.get(
    'mutation ($input: UpdateRequestAccessInput!) { acceptRequestAccessDocument(input: $input) { statusCode } }',
    {
      input: { ...input, requesterIds: [requester.id] },
    },
  );
  const received = [...database.notifications.values()].filter(({ personId }) => personId === requester.id);
  // Accepting a request both grants a role and answers the requester, and either could notify
  // them. `resolveRequests` passes `isNotified` to suppress the notification from `grant`, so
  // exactly one entry remains.
  expect(received.map(({ actionType }) => actionType)).toEqual([5]);
});
