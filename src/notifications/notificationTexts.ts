/*
 * Turns a notification into a sentence, as a list of plain strings and names that the caller can
 * style. describeNotification picks a table by notification type, then a function by action code,
 * and calls it with the record and the current user's id. Small helpers read the actor, entity and
 * target for these functions. What entity and target stand for differs by code: an entity can be a
 * document, a zurava, a team or a person.
 */
import { capitalize, maxLength23 } from '@/services/texts/textHelpers';
import { i18n } from '@/services/translations/i18n';
import { RoleOfOrganization, roleText } from '@/state/document/documentEnums';
import {
  NotiComment,
  NotiDocument,
  NotiFolder,
  NotificationType,
  NotiOrg,
  NotiOrgTeam,
} from '@/state/notification/notificationEnums';
import type { NotificationData } from '@/state/records';
import { named, type Sentence, sentence, translatedSentence } from './sentence';

type Describe = (notification: NotificationData, userId?: string) => Sentence;
/**
 * Record requires a key for each code of the enum, so a new code doesn't compile until it has a
 * text or an explicit undefined.
 */
type Texts<Code extends number> = Record<Code, Describe | undefined>;

/**
 * Shortens long names to 23 characters, dots included; a missing name becomes an empty string
 * first.
 */
const cut = (name?: string | null) => named(maxLength23(name ?? ''));

const STAFF = 'Tavix Admin';

/** Administrators of the service appear as "Tavix Admin" instead of their name. */
const actorOrStaff = ({ actor: person }: NotificationData) =>
  person?.actorData?.type === 'SALE_ADMIN' ? STAFF : person?.name;

const actor = ({ actor: person }: NotificationData) => named(person?.name);
const entity = ({ entity: thing }: NotificationData) => cut(thing?.name);
const target = ({ target: location }: NotificationData) => cut(location?.targetName);
const targetZurava = ({ target: location }: NotificationData) => cut(location?.targetData?.orgName);
const entityZurava = ({ entity: thing }: NotificationData) => cut(thing?.entityData?.orgName);

/**
 * The id must be present to match; otherwise a record without an id would read "you" when the
 * user's id is missing too. "you" stays a plain string, while another person becomes a name.
 */
const youOr = (userId: string | undefined, id?: string, name?: string) => (id && id === userId ? 'you' : named(name));
const targetPerson = ({ target: person }: NotificationData, userId?: string) =>
  youOr(userId, person?.targetId, person?.targetName);
const entityPerson = ({ entity: person }: NotificationData, userId?: string) => youOr(userId, person?.id, person?.name);

/**
 * The translation is looked up at each call, not when the table is built, so it follows the
 * current language. skipInterpolation leaves the placeholders for translatedSentence to fill,
 * which keeps names apart from the wording; even a name with angle brackets comes out unchanged.
 */
const translated =
  (key: string): Describe =>
  (it, userId) =>
    translatedSentence(i18n.t(key, { skipInterpolation: true }), {
      actor: actorOrStaff(it),
      target: it.target?.targetId === userId ? 'you' : it.target?.targetName,
      zurava: it.entity?.name,
    });

/**
 * CREATE is a known code without a sentence, so its notifications are described as undefined, like
 * unknown ones.
 */
const documentTexts: Texts<NotiDocument> = {
  [NotiDocument.CREATE]: undefined,
  [NotiDocument.DELETE]: (it) => sentence`${actor(it)} removed ${entity(it)}`,
  [NotiDocument.SHARE]: (it) => sentence`${actor(it)} shared ${entity(it)} with you.`,
  [NotiDocument.UPLOADED_IN_TEAM]: (it) => sentence`${actor(it)} uploaded ${entity(it)} to ${target(it)} team.`,
  [NotiDocument.REQUEST_ACCESS]: (it) =>
    sentence`${actor(it)} requested for ${named(capitalize(it.target?.targetData?.role ?? ''))} permission on ${entity(it)}`,
  // Gives the document name in full, whereas the text of the request itself shortens it.
  [NotiDocument.ACCEPT_REQUEST_ACCESS]: (it) =>
    sentence`Your request for ${named(it.target?.targetData?.role)} permission on ${named(it.entity?.name)} was approved.`,
  [NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION]: (it) =>
    sentence`${actor(it)} uploaded ${entity(it)} to ${target(it)} zurava`,
  [NotiDocument.UPLOAD_DOCUMENT_ORGANIZATION_TEAM]: (it) =>
    sentence`${actor(it)} uploaded ${entity(it)} to ${target(it)} team (in ${targetZurava(it)} zurava)`,
  // roleText is keyed in upper case: viewer is looked up as VIEWER and shown as Comment. A role it
  // doesn't list is shown as received.
  [NotiDocument.UPDATE_USER_PERMISSION](it) {
    const role = it.entity?.entityData?.role ?? '';
    return sentence`${actor(it)} updated your permission to ${named(roleText[role.toUpperCase()] ?? role)} in ${entity(it)}`;
  },
  [NotiDocument.UPDATE_ANNOT_OF_ANOTHER]: (it) => sentence`${actor(it)} updated your annotations on ${entity(it)}`,
  [NotiDocument.REMOVE_SHARED_USER]: (it) => sentence`You are removed from ${named(it.entity?.name)}`,
};

const commentTexts: Texts<NotiComment> = {
  [NotiComment.CREATE]: (it) => sentence`${actor(it)} commented in ${entity(it)}`,
  [NotiComment.DELETE]: (it) => sentence`${actor(it)} deleted your comment in ${entity(it)}`,
  [NotiComment.MENTION]: (it) => sentence`${actor(it)} mentioned you in a comment on ${entity(it)}`,
  [NotiComment.REPLY]: (it) => sentence`${actor(it)} also commented in ${entity(it)}`,
};

/**
 * Codes of a zurava and of its teams arrive under one notification type, so they share a table.
 * The two enums must not overlap, or a later entry would replace an earlier one.
 */
const organizationTexts: Texts<NotiOrg | NotiOrgTeam> = {
  [NotiOrg.REQUEST_JOIN]: (it) => sentence`${actor(it)} requested to access ${entity(it)} zurava.`,
  [NotiOrg.INVITE_JOIN]: (it, userId) =>
    sentence`${actor(it)} invited ${targetPerson(it, userId)} to ${entity(it)} zurava.`,
  [NotiOrg.TRANSFER_OWNER]: (it) => sentence`${actor(it)} transferred the ownership of ${entity(it)} zurava to you.`,
  // Unlike the document roles, this role is looked up in lower case.
  [NotiOrg.UPDATE_USER_ROLE](it) {
    const role = it.target?.targetData?.role ?? '';
    return sentence`${actor(it)} change your role to ${named(RoleOfOrganization[role.toLowerCase()] ?? role)} in ${entity(it)} zurava.`;
  },
  [NotiOrg.LEAVE_ORG]: (it) => sentence`${actor(it)} left ${entity(it)} zurava.`,
  [NotiOrg.REMOVE_MEMBER]: (it, userId) =>
    sentence`${actor(it)} removed ${targetPerson(it, userId)} from ${entity(it)} zurava`,
  // The current user as target needs another sentence: "You were accepted to join" names no actor,
  // while for others the actor added the person.
  [NotiOrg.ACCEPT_REQUEST_ACCESS_ORG](it, userId) {
    const person = targetPerson(it, userId);
    return person === 'you'
      ? sentence`You were accepted to join ${entity(it)} zurava`
      : sentence`${actor(it)} added ${person} to ${entity(it)} zurava`;
  },
  [NotiOrg.REMOVE_DOCUMENT]: (it) => sentence`${actor(it)} removed ${named(it.entity?.name)} from ${target(it)} zurava`,
  // A missing total counts as 0. The plural starts at 2: 0 document, 1 document, 3 documents.
  [NotiOrg.DELETE_MULTI_DOCUMENT](it) {
    const count = it.entity?.entityData?.totalDocument ?? 0;
    const documents = named(`${count} document${count > 1 ? 's' : ''}`);
    return sentence`${actor(it)} removed ${documents} from ${target(it)} zurava`;
  },
  [NotiOrg.DISABLED_AUTO_APPROVE]: (it) =>
    sentence`The Auto-approve feature of ${entity(it)} zurava was disabled automatically.`,
  // Here the zurava is the target, not the entity.
  [NotiOrg.AUTO_JOIN_ORGANIZATION]: (it) => sentence`${actor(it)} joined ${target(it)} zurava automatically`,
  [NotiOrg.DELETE_ORGANIZATION]: (it) => sentence`${entity(it)} zurava was deleted.`,
  [NotiOrg.STOP_TRANSFER_ADMIN]: (it) =>
    sentence`Transferring ownership process stopped because ${named(it.target?.targetName)}'s account was deleted`,
  [NotiOrg.CONVERT_TO_MAIN_ORGANIZATION]: (it) => sentence`${entity(it)} zurava was converted to main Zurava.`,
  [NotiOrg.CONVERT_TO_CUSTOM_ORGANIZATION]: (it) => sentence`${entity(it)} zurava was converted to custom Zurava.`,
  [NotiOrg.REMOVE_ASSOCIATE_DOMAIN]: (it) =>
    sentence`${named(STAFF)} disassociated ${named(it.entity?.entityData?.removedDomain)} domain from ${named(it.entity?.name)} zurava`,
  [NotiOrg.FIRST_USER_MANUALLY_JOIN_ORG]: translated('notification.firstUserManuallyJoinOrg'),
  [NotiOrg.FIRST_MEMBER_INVITE_COLLABORATOR]: translated('notification.firstMemberInviteCollaborator'),
  [NotiOrg.INVITE_JOIN_SAME_UNPOPULAR_DOMAIN]: translated('notification.inviteJoinSameUnpopularDomain'),
  // The person is the entity and the team the target: with the current user as entity, target
  // Sales and orgName Harbor, it reads "added you to Sales team (in Harbor zurava)".
  [NotiOrgTeam.ADD_MEMBER]: (it, userId) =>
    sentence`${actor(it)} added ${entityPerson(it, userId)} to ${target(it)} team (in ${targetZurava(it)} zurava)`,
  [NotiOrgTeam.TRANSFER_OWNER]: (it, userId) =>
    sentence`${named(actorOrStaff(it))} transferred the ownership of ${target(it)} team (in ${targetZurava(it)} zurava) to ${entityPerson(it, userId)}`,
  [NotiOrgTeam.LEAVE_ORG_TEAM]: (it) => sentence`${actor(it)} left ${entity(it)} team (in ${entityZurava(it)} zurava)`,
  [NotiOrgTeam.DELETE_TEAM]: (it) => sentence`${actor(it)} deleted ${entity(it)} team (in ${target(it)} zurava)`,
  // The reverse of ADD_MEMBER: the person is the target and the team the entity, so the zurava is
  // taken from the entity.
  [NotiOrgTeam.REMOVE_MEMBER]: (it, userId) =>
    sentence`${actor(it)} removed ${targetPerson(it, userId)} from ${entity(it)} team (in ${entityZurava(it)} zurava)`,
  [NotiOrgTeam.DELETE_MULTIPLE_DOCUMENTS](it) {
    const documents = named(`${it.entity?.entityData?.totalDocument ?? 2} documents`);
    return sentence`${actor(it)} removed ${documents} from ${target(it)} team (in ${targetZurava(it)} zurava)`;
  },
  [NotiOrgTeam.DELETE_SINGLE_DOCUMENT]: (it) =>
    sentence`${actor(it)} removed ${named(it.entity?.name)} from ${target(it)} team (in ${targetZurava(it)} zurava)`,
};

/**
 * Builds the text for one verb. A team folder has the team as target and takes the zurava from
 * targetData; otherwise the target is the zurava itself.
 */
const folderText =
  (verb: string, isOfTeam: boolean): Describe =>
  (it) =>
    isOfTeam
      ? sentence`${actor(it)} ${verb} ${entity(it)} folder in ${target(it)} team (in ${targetZurava(it)} zurava)`
      : sentence`${actor(it)} ${verb} ${entity(it)} folder in ${target(it)} zurava`;

const folderTexts: Texts<NotiFolder> = {
  [NotiFolder.DELETE_FOLDER]: folderText('deleted', false),
  [NotiFolder.DELETE_TEAM_FOLDER]: folderText('deleted', true),
  [NotiFolder.CREATE_FOLDER]: folderText('created', false),
  [NotiFolder.CREATE_TEAM_FOLDER]: folderText('created', true),
};

/**
 * Any step of the lookup may find nothing: a type without a table, such as TeamNotification, or a
 * code without a text ends in undefined instead of an error.
 */
const textsByType: Record<string, Partial<Texts<number>> | undefined> = {
  [NotificationType.Document]: documentTexts,
  [NotificationType.Comment]: commentTexts,
  [NotificationType.Organization]: organizationTexts,
  [NotificationType.Folder]: folderTexts,
};

/** Returns undefined for notification types that this app version doesn't know. */
export const describeNotification = (notification: NotificationData, userId?: string) =>
  textsByType[notification.notificationType ?? '']?.[notification.actionType ?? -1]?.(notification, userId);
