import type { Database } from '../database/Database';
import type {
  Concerned,
  Notification,
  NotificationTab,
  Organization,
  Person,
  Place,
  StoredDocument,
} from '../database/records';
import type { Services } from '../server/services';
import { kinds, type NotificationKind } from './notificationKinds';

export const aboutPerson = ({ _id, name, avatarRemoteId }: Person, data = {}): Concerned => ({
  id: _id,
  name,
  type: 'user',
  avatarRemoteId,
  data,
});

export const aboutDocument = ({ _id, name, thumbnail }: StoredDocument, data = {}): Concerned => ({
  id: _id,
  name,
  type: 'document',
  avatarRemoteId: thumbnail,
  data,
});

export const aboutOrganization = (organization: Organization, data = {}): Concerned => ({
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

/** The Zurava or team that something lies in; for a personal place only its kind. */
export function aboutPlace(world: Database, place: Place, data = {}): Concerned {
  const organization = world.organizations.get(place.orgId ?? '');
  if (place.type === 'PERSONAL' || !organization) return { id: '', name: '', type: 'personal', data };
  if (place.type === 'ORGANIZATION') return aboutOrganization(organization, data);
  const team = world.teams.get(place.teamId);
  return { ...aboutOrganization(organization, data), id: place.teamId, name: team?.name ?? '', type: 'team' };
}

export const nobody: Concerned = { id: '', name: '', type: '' };

function tabOf(actionType: number): NotificationTab {
  if (actionType === kinds.requestAccess[0]) return 'REQUESTS';
  return actionType === kinds.inviteJoin[0] ? 'INVITES' : 'GENERAL';
}

/** Files a notification, and tells the person at once: in the app and by a push message. */
export function notify(
  service: Services<'database' | 'live' | 'push'>,
  recipients: Iterable<Person>,
  kind: NotificationKind,
  { actor, entity = nobody, target = nobody }: { actor: Person; entity?: Concerned; target?: Concerned },
) {
  const [actionType, notificationType] = kinds[kind];
  for (const person of new Set(recipients)) {
    if (person._id === actor._id) continue;
    fileNotification(service, person, { notificationType, actionType, actor: aboutPerson(actor), entity, target });
  }
}

type Told = Pick<Notification, 'notificationType' | 'actionType' | 'actor' | 'entity' | 'target'> &
  Partial<Notification>;

export function fileNotification(service: Services<'database' | 'live' | 'push'>, person: Person, told: Told) {
  const notification: Notification = {
    _id: service.database.newId(),
    personId: person._id,
    tab: tabOf(told.actionType),
    isRead: false,
    createdAt: Date.now(),
    ...told,
  };
  service.database.notifications.set(notification._id, notification);
  person.unseenTabs.add(notification.tab);
  service.live.publish('newNotification', person._id, notification);
  service.push.send(person._id, pushMessage(told.actionType, told.entity, told.target));
}

function pushMessage(actionType: number, entity: Concerned, target: Concerned): Record<string, string> {
  const data = { ...entity.data, ...target.data } as { annotationId?: string; orgUrl?: string };
  const team = [entity, target].find(({ type }) => type === 'team');
  const message = {
    actionType: String(actionType),
    documentId: entity.type === 'document' ? entity.id : undefined,
    annotationId: data.annotationId,
    orgUrl: data.orgUrl,
    teamId: team?.id,
  };
  return Object.fromEntries(Object.entries(message).filter((field): field is [string, string] => Boolean(field[1])));
}

/** A tab without anything unread holds no news. */
function forgetNews(world: Database, { personId, tab }: Notification) {
  const isUnread = (other: Notification) => other.personId === personId && other.tab === tab && !other.isRead;
  if (![...world.notifications.values()].some(isUnread)) world.people.get(personId)?.unseenTabs.delete(tab);
}

/** Takes back what has been answered or no longer holds. */
export function withdrawNotifications(
  service: Services<'database' | 'live'>,
  isWithdrawn: (notification: Notification) => boolean,
) {
  for (const notification of service.database.notifications.values()) {
    if (!isWithdrawn(notification)) continue;
    service.database.notifications.delete(notification._id);
    service.live.publish('deleteNotification', notification.personId, notification._id);
    forgetNews(service.database, notification);
  }
}
