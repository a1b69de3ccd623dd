/*
 * Describes the accounts from which the seed builds its person records. The list comes from a
 * function rather than a constant, so the creation time of the newest accounts is worked out at
 * each call and they are one day old again after every seeding. seedDatabase turns each entry into
 * a person and reuses the entry's key for the portrait, while the other seed code picks people by
 * the same keys.
 */
import type { Person } from '../database/records';

/**
 * Only name, email and the description are required. Other fields of a person are given just where
 * an account differs from what newPerson and seedDatabase fill in.
 */
type SeedPerson = Pick<Person, 'name' | 'email'> & Partial<Person> & { about: string };

const day = 24 * 3600 * 1000;
/**
 * Lies before 2021-04-01, the founding date of both organizations in seedDatabase, so no member's
 * account is younger than the organization.
 */
const longAgo = Date.parse('2021-03-09T08:30:00Z');

/** Accounts for signing in. The password is always "tavix". */
export const seedPeople = () =>
  ({
    maya: {
      name: 'Maya Lindqvist',
      email: 'maya.lindqvist@fernhill.example',
      about: 'Paid account: personal workspace, folders, shared documents',
      paymentType: 'PREMIUM',
      createdAt: longAgo,
    },
    clara: {
      name: 'Clara Jensen',
      email: 'clara.jensen@harborpine.example',
      about: 'Free account, owner of Harbor & Pine (with teams), member of Castell Legal',
      createdAt: longAgo,
      lastAccessedOrgUrl: 'harbor-pine',
    },
    tomas: {
      name: 'Tomás Herrera',
      email: 'tomas.herrera@harborpine.example',
      about: 'Admin (billing moderator) of Harbor & Pine; shares documents with others',
      createdAt: longAgo,
      lastAccessedOrgUrl: 'harbor-pine',
    },
    ingrid: {
      name: 'Ingrid Solberg',
      email: 'ingrid.solberg@harborpine.example',
      about: 'Team admin in Harbor & Pine; may edit what Maya shares',
      createdAt: longAgo,
      lastAccessedOrgUrl: 'harbor-pine',
    },
    daniel: {
      name: 'Daniel Okafor',
      email: 'daniel.okafor@harborpine.example',
      about: 'Plain member of Harbor & Pine and of a team; may comment on what Maya shares',
      createdAt: longAgo,
      lastAccessedOrgUrl: 'harbor-pine',
    },
    sofia: {
      name: 'Sofia Castell',
      email: 'sofia.castell@castell.example',
      about: 'Owner of Castell Legal; may only read what Maya shares',
      createdAt: longAgo,
      lastAccessedOrgUrl: 'castell-legal',
    },
    henrik: {
      name: 'Henrik Aalto',
      email: 'henrik.aalto@northquay.example',
      about: 'Paid account with 300 documents',
      paymentType: 'PREMIUM',
      createdAt: longAgo,
    },
    walter: {
      name: 'Walter Brandt',
      email: 'walter.brandt@mailbox.example',
      about: 'Old free account without a Zurava; not asked for a rating yet',
      feedbackPrompt: { status: 'NEVER_INTERACT', nextModalAppearanceTime: null },
      createdAt: longAgo,
    },
    priya: {
      name: 'Priya Nair',
      email: 'priya.nair@harborpine.example',
      about: 'New free account: onboarding, may join Harbor & Pine',
      createdAt: Date.now() - day,
      hasInformedMyDocumentUpload: false,
    },
    leo: {
      name: 'Leo Marchetti',
      email: 'leo.marchetti@mailbox.example',
      about: 'New free account at a public mail domain: onboarding with a Zurava of his own',
      createdAt: Date.now() - day,
      hasInformedMyDocumentUpload: false,
    },
    nora: {
      name: 'Nora Whitlock',
      email: 'nora.whitlock@brindlemoss.example',
      about: 'Works at a mail domain that may use the web version only',
      createdAt: longAgo,
    },
  }) satisfies Record<string, SeedPerson>;

/**
 * Because `satisfies` checks the entries without widening their keys, this is the union 'maya' |
 * 'clara' and so on. Renaming a key therefore breaks compilation wherever that person is
 * destructured.
 */
export type SeedName = keyof ReturnType<typeof seedPeople>;
