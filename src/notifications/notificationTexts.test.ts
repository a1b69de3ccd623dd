/*
 * Checks the sentences built for notifications, code by code. read makes a record from defaults
 * and the details of a case, runs describeNotification for the user id "me", and joins the parts
 * into one string with each name in brackets. A case thus verifies both the wording and which
 * words are names.
 */
import { i18n } from '@/services/translations/i18n';
import type { NotificationData } from '@/state/records';
import { describeNotification } from './notificationTexts';

/**
 * Has 31 characters, more than a shortened name may have. CUT keeps the first 20 and adds three
 * dots, 23 in all; texts that show the full name expect LONG instead.
 */
const LONG = 'Quarterly report of the harbour';
const CUT = '[Quarterly report of ...]';

const types = {
  Document: 'DocumentNotification',
  Comment: 'CommentNotification',
  Organization: 'OrganizationNotification',
  Folder: 'FolderNotification',
  Team: 'TeamNotification',
} as const;

interface Details {
  actor?: NotificationData['actor'];
  entity?: NotificationData['entity'];
  target?: NotificationData['target'];
}

/** Returns the text with names in brackets. */
function read(type: keyof typeof types, actionType: number, details: Details = {}) {
  // details come last and replace whole objects: a case that gives only targetData no longer has a
  // targetName.
  const record: NotificationData = {
    _id: 'n',
    notificationType: types[type],
    actionType,
    actor: { name: 'Ana' },
    entity: { name: LONG },
    target: { targetName: 'Sales' },
    ...details,
  };
  const parts = describeNotification(record, 'me');
  // Stays undefined, not an empty string, when there is no text, as the cases with code 0 and type
  // Team expect.
  return parts?.map((part) => (typeof part === 'string' ? part : `[${part.name}]`)).join('');
}

/**
 * Has the fields of both an entity and a target, so it can stand for the current user in either
 * place.
 */
const me = { id: 'me', targetId: 'me', name: 'Me', targetName: 'Me' };

it.each<[keyof typeof types, number, Details, string | undefined]>([
  ['Document', 2, {}, `[Ana] shared ${CUT} with you.`],
  [
    'Document',
    4,
    { target: { targetData: { role: 'Comment' } } },
    `[Ana] requested for [Comment] permission on ${CUT}`,
  ],
  [
    'Document',
    5,
    { target: { targetData: { role: 'Comment' } } },
    `Your request for [Comment] permission on [${LONG}] was approved.`,
  ],
  [
    'Document',
    8,
    { entity: { name: 'Plan', entityData: { role: 'viewer' } } },
    '[Ana] updated your permission to [Comment] in [Plan]',
  ],
  ['Document', 0, {}, undefined],
  ['Comment', 53, {}, `[Ana] also commented in ${CUT}`],
  ['Organization', 201, { target: me }, `[Ana] invited you to ${CUT} zurava.`],
  ['Organization', 201, {}, `[Ana] invited [Sales] to ${CUT} zurava.`],
  ['Organization', 206, { target: me }, `You were accepted to join ${CUT} zurava`],
  ['Organization', 208, {}, '[Ana] removed [0 document] from [Sales] zurava'],
  ['Organization', 212, {}, "Transferring ownership process stopped because [Sales]'s account was deleted"],
  ['Organization', 217, { entity: { name: 'Harbor' } }, '[Tavix Admin] disassociated domain from [Harbor] zurava'],
  [
    'Organization',
    220,
    { actor: { name: 'Ana', actorData: { type: 'SALE_ADMIN' } }, entity: { name: 'A <textBold> & Co' }, target: me },
    "[Tavix Admin] invited you to [A <textBold> & Co's Zurava]",
  ],
  [
    'Organization',
    250,
    { entity: me, target: { targetName: 'Sales', targetData: { orgName: 'Harbor' } } },
    '[Ana] added you to [Sales] team (in [Harbor] zurava)',
  ],
  ['Folder', 302, {}, `[Ana] created ${CUT} folder in [Sales] zurava`],
  ['Team', 250, {}, undefined],
])('describes notification %s %s with %j as "%s"', (type, actionType, details, text) => {
  expect(read(type, actionType, details)).toBe(text);
});

// i18next returns the key itself for a missing translation, so the key's existence is checked
// first.
it('reads its texts from the translations', () => {
  expect(i18n.exists('notification.firstUserManuallyJoinOrg')).toBe(true);
  expect(read('Organization', 218, { entity: { name: 'Harbor' } })).toBe(
    "Anyone who shares your email domain can join [Harbor's Zurava]",
  );
});
