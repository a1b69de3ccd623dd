/*
 * Turns a stored person into the data that clients receive. Most fields are copied, times become
 * ISO text, and a few are worked out on each call from the organizations, the notifications or the
 * email's domain, so they are never stored with the person.
 */
import type { UserData } from '@/state/records';
import type { Database } from '../database/Database';
import type { Person } from '../database/records';
import { notificationStatus } from '../notifications/notificationStatus';
import type { Sent } from '../server/Sent';
import { isPopularDomain } from './popularDomains';

/**
 * Null stays null, so an active account has no `deletedAt`; time 0 would still give a date in
 * 1970.
 */
const date = (time: number | null) => (time === null ? null : new Date(time).toISOString());

/**
 * Membership is recorded in the organizations, not in the person, so this looks through them until
 * one has the person.
 */
const hasJoinedOrganization = (database: Database, person: Person) =>
  [...database.organizations.values()].some((organization) => organization.members.has(person._id));

/** What other users see of a person. */
export const identity = ({ _id, email, name, avatarRemoteId }: Person) => ({ _id, email, name, avatarRemoteId });

/**
 * Unlike `identity`, this includes payment, settings and signatures.
 */
export function userView(database: Database, person: Person): Sent<UserData> {
  return {
    _id: person._id,
    notificationStatus: notificationStatus(database, person),
    deletedAt: date(person.deletedAt),
    email: person.email,
    hasJoinedOrg: hasJoinedOrganization(database, person),
    name: person.name,
    avatarRemoteId: person.avatarRemoteId,
    isNotify: true,
    lastLogin: date(person.lastLogin),
    lastAccessedOrgUrl: person.lastAccessedOrgUrl,
    payment: { type: person.paymentType, customerRemoteId: `cus_${person._id.slice(-8)}` },
    metadata: {
      hasShownMobileFreeToolsBanner: person.hasShownMobileFreeToolsBanner,
      hasInformedMyDocumentUpload: person.hasInformedMyDocumentUpload,
      rating: { mobileFeedbackModalStatus: person.feedbackPrompt },
    },
    loginService: person.loginService,
    createdAt: date(person.createdAt),
    isPopularDomain: isPopularDomain(person.email),
    migratedOrgUrl: person.migratedOrgUrl,
    signatures: person.signatures,
    isUsingPassword: person.loginService === 'EMAIL_PASSWORD',
    setting: { defaultWorkspace: person.defaultWorkspace },
  };
}
