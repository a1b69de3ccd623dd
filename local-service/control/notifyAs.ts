/*
 * Files notifications for one person from loosely filled input. The input is brought into the form
 * of a list and checked as a whole, then missing types and subjects are filled in and each entry
 * goes to `createNotification`.
 */
import { fail } from '../database/errors';
import type { Notification, NotificationSubject, Person } from '../database/records';
import { createNotification, nobody } from '../notifications/notify';
import type { Services } from '../server/services';

type NotificationInput = Partial<Pick<Notification, 'notificationType' | 'isRead' | 'createdAt'>> & {
  actionType: number;
  actor?: Partial<NotificationSubject>;
  entity?: Partial<NotificationSubject>;
  target?: Partial<NotificationSubject>;
};

/** Each type has its own hundred of codes, except that comments and documents share the first. */
function typeOf(actionType: number) {
  // Tested from the highest limit down: 250 stops at the second test, 50 to 199 count as comments,
  // and anything below 50 as a document.
  if (actionType >= 300) return 'FolderNotification';
  if (actionType >= 200) return 'OrganizationNotification';
  return actionType >= 50 ? 'CommentNotification' : 'DocumentNotification';
}

/** Creates one or more notifications for events that the local service can't cause itself. */
export function notifyAs(
  service: Services<'database' | 'live' | 'push'>,
  person: Person,
  { records, count = 1 }: { records?: NotificationInput | NotificationInput[]; count?: number },
) {
  // Accepts a single record, a list or nothing. Without records the list is empty and nothing is
  // created.
  const wanted = [records ?? []].flat();
  // Checked before the first creation, so that one bad entry doesn't leave the others half filed.
  if (!wanted.every(({ actionType }) => Number.isInteger(actionType)))
    fail('invalid_input', 'Give each an actionType.');
  for (let round = 0; round < count; round += 1) {
    for (const { notificationType, actionType, actor, entity, target, ...rest } of wanted) {
      // Later spreads win: `nobody` supplies the fields that the input leaves out.
      createNotification(service, person, {
        notificationType: notificationType ?? typeOf(actionType),
        actionType,
        actor: { ...nobody, name: 'Tavix', ...actor },
        entity: { ...nobody, ...entity },
        target: { ...nobody, ...target },
        ...rest,
      });
    }
  }
  return { filed: wanted.length * count };
}
