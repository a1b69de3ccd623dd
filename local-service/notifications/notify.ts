/*
 * Creates, delivers and withdraws notifications. Callers describe who and what is involved with
 * the about functions and pass the results to notify, which creates one record per recipient. Each
 * record is stored, marks its tab as unseen, and goes out as a live event and a push message.
 * Withdrawing reverses the stored part: it deletes the record, tells the app and clears the badge
 * if nothing unread remains in that tab.
 */
import type { Database } from '../database/Database';
import type {
  DocumentLocation,
  Notification,
  NotificationSubject,
  NotificationTab,
  Organization,
  Person,
  StoredDocument,
} from '../database/records';
import type { Services } from '../server/services';
import { type NotificationKind, notificationKinds } from './notificationKinds';

type SubjectData = NotificationSubject['data'];

export const aboutPerson = ({ _id, name, avatarRemoteId }: Person, data: SubjectData = {}): NotificationSubject => ({
  id: _id,
  name,
  type: 'user',
  avatarRemoteId,
  data,
});

export const aboutDocument = (
  { _id, name, thumbnail }: StoredDocument,
  data: SubjectData = {},
): NotificationSubject => ({
  id: _id,
  name,
  type: 'document',
  avatarRemoteId: thumbnail,
  data,
});

/**
 * The caller's data is spread last, so it can add fields or override the organization's own.
 */
export const aboutOrganization = (organization: Organization, data: SubjectData = {}): NotificationSubject => ({
  id: organization._id,
  name: organization.name,
  type: 'organization',
  avatarRemoteId: organization.avatarRemoteId,
  data: {
    orgId: organization._id,
    orgUrl: organization.url,
    orgName: organization.name,
    avatarRemoteId: organization.avatarRemoteId,
    ...data,
  },
});

/** Returns the Zurava or team of the location. Personal locations have no id or name. */
export function aboutLocation(
  database: Database,
  location: DocumentLocation,
  data: SubjectData = {},
): NotificationSubject {
  const organization = database.organizations.get(location.orgId ?? '');
  // A location whose organization is not in the database is described like a personal one.
  if (location.type === 'PERSONAL' || !organization) return { id: '', name: '', type: 'personal', data };
  if (location.type === 'ORGANIZATION') return aboutOrganization(organization, data);
  const team = database.teams.get(location.teamId);
  // Takes the organization's avatar and data, so orgUrl stays available to pushMessage, and
  // replaces id, name and type with the team's.
  return { ...aboutOrganization(organization, data), id: location.teamId, name: team?.name ?? '', type: 'team' };
}

export const nobody: NotificationSubject = { id: '', name: '', type: '' };

/**
 * The first element of a kind is its action type. Kinds other than access requests and invitations
 * to join land in GENERAL.
 */
function tabOf(actionType: number): NotificationTab {
  if (actionType === notificationKinds.requestAccess[0]) return 'REQUESTS';
  return actionType === notificationKinds.inviteJoin[0] ? 'INVITES' : 'GENERAL';
}

/** Creates a notification for each recipient except the actor, and sends it to the app and as a push message. */
export function notify(
  service: Services<'database' | 'live' | 'push'>,
  recipients: Iterable<Person>,
  kind: NotificationKind,
  {
    actor,
    entity = nobody,
    target = nobody,
  }: { actor: Person; entity?: NotificationSubject; target?: NotificationSubject },
) {
  const [actionType, notificationType] = notificationKinds[kind];
  // The set drops a person who is listed twice as the same object, so they get one notification.
  for (const person of new Set(recipients)) {
    if (person._id === actor._id) continue;
    createNotification(service, person, { notificationType, actionType, actor: aboutPerson(actor), entity, target });
  }
}

type NotificationContent = Pick<Notification, 'notificationType' | 'actionType' | 'actor' | 'entity' | 'target'> &
  Partial<Notification>;

/**
 * Sends to this person without comparing them with the actor; that exclusion is made in notify.
 * The content is spread over the defaults, so a caller may set fields such as tab or createdAt
 * itself.
 */
export function createNotification(
  service: Services<'database' | 'live' | 'push'>,
  person: Person,
  told: NotificationContent,
) {
  const notification: Notification = {
    _id: service.database.newId(),
    personId: person._id,
    tab: tabOf(told.actionType),
    isRead: false,
    createdAt: Date.now(),
    ...told,
  };
  // Stored before it is published, so an app that reacts to the live event can already find it.
  service.database.notifications.set(notification._id, notification);
  person.unseenTabs.add(notification.tab);
  service.live.publish('newNotification', person._id, notification);
  service.push.send(person._id, pushMessage(told.actionType, told.entity, told.target));
}

function pushMessage(
  actionType: number,
  entity: NotificationSubject,
  target: NotificationSubject,
): Record<string, string> {
  // If both subjects carry the same field, the target's value wins.
  const data = { ...entity.data, ...target.data };
  // The team may be on either side: it is the target when a member is added and the entity when
  // one is removed.
  const team = [entity, target].find(({ type }) => type === 'team');
  const message = {
    actionType: String(actionType),
    documentId: entity.type === 'document' ? entity.id : undefined,
    annotationId: data.annotationId,
    orgUrl: data.orgUrl,
    teamId: team?.id,
  };
  // Drops missing and empty fields, so that the message holds nothing but strings. A notification
  // about a team has no documentId key, for example.
  return Object.fromEntries(Object.entries(message).filter((field): field is [string, string] => Boolean(field[1])));
}

/** Clears the tab's badge if all its notifications have been read. */
function clearUnseenTab(database: Database, { personId, tab }: Notification) {
  const isUnread = (other: Notification) => other.personId === personId && other.tab === tab && !other.isRead;
  // Reads the remaining notifications, so a withdrawn one must be deleted before this runs;
  // otherwise it would still count as unread and keep the badge.
  if (![...database.notifications.values()].some(isUnread)) database.people.get(personId)?.unseenTabs.delete(tab);
}

/** Deletes notifications that no longer apply, such as requests that have been answered. */
export function withdrawNotifications(
  service: Services<'database' | 'live'>,
  isWithdrawn: (notification: Notification) => boolean,
) {
  // Deleting the current entry while iterating over a Map is allowed in JavaScript and doesn't
  // skip the others.
  for (const notification of service.database.notifications.values()) {
    if (!isWithdrawn(notification)) continue;
    service.database.notifications.delete(notification._id);
    service.live.publish('deleteNotification', notification.personId, notification._id);
    clearUnseenTab(service.database, notification);
  }
}
