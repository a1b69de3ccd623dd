/*
 * Builds the whole initial data set: people first, then two organizations with their teams,
 * folders and documents, then personal documents, and finally the conversations about some of
 * these. Later steps use the ids of earlier records, so the order is fixed. Documents all go
 * through addSampleDocument, which stores the record at once but only registers generators for the
 * file and its thumbnail. Times are mostly counted back from now, so the data looks recently used
 * whenever it is created.
 */
import { newDocument, newFolder, newOrganization, newPerson, newTeam } from '../database/newRecords';
import type { DocumentLocation, GrantedRole, Person, StoredDocument } from '../database/records';
import type { Services } from '../server/services';
import { annotatedPdf, sampleForm, samplePdf } from '../storage/samples';
import { thumbnailOf } from '../storage/thumbnail';
import { type SeedName, seedPeople } from './people';
import { seedConversations } from './seedConversations';
import { archiveTitle, legalTitles, personalTitles, studioTitles, teamTitles } from './titles';

const hour = 3600 * 1000;
const day = 24 * hour;
const foundedAt = Date.parse('2021-04-01T09:00:00Z');

/**
 * `openedBefore` is the time in milliseconds since the owner last opened the document. It isn't
 * stored; the dates are derived from it.
 */
type Extra = Partial<StoredDocument> & { openedBefore?: number };

/** Adds a document whose file is generated when it is first opened. */
export function addSampleDocument(
  service: Services<'database' | 'storage'>,
  owner: Person,
  name: string,
  location: DocumentLocation,
  { openedBefore = 0, ...extra }: Extra = {},
) {
  const remoteId = service.storage.newKey('documents', 'pdf');
  const thumbnail = service.storage.newKey('thumbnails', 'png');
  // The other dates hang on this one, so they stay plausible together. With `openedBefore` at 7
  // hours, the document was modified 8 hours ago and created 9 days and 7 hours ago. `extra` is
  // spread last in the record and can override any of these values.
  const lastOpened = Date.now() - openedBefore;
  const document = newDocument(service.database, {
    name,
    ownerId: owner._id,
    location,
    remoteId,
    thumbnail,
    size: 48_000,
    createdAt: lastOpened - 9 * day,
    lastModify: lastOpened - hour,
    lastAccess: new Map([[owner._id, lastOpened]]),
    ...extra,
  });
  service.storage.makeLater(remoteId, () => samplePdf(name, owner.name));
  // Refers to the file by its key and reads it only when the thumbnail is wanted, so the PDF
  // needn't exist yet.
  service.storage.makeLater(thumbnail, () => thumbnailOf(service.storage, remoteId));
  return document;
}

function addPersonalDocuments(service: Services<'database' | 'storage'>, people: Record<SeedName, Person>) {
  const { maya, tomas, ingrid, daniel, sofia, henrik, walter } = people;
  const location: DocumentLocation = { type: 'PERSONAL', personId: maya._id };
  const folders = [
    ['Travel', '#2f80ed'],
    ['Home', '#27ae60'],
    ['Studies', '#f2994a'],
  ].map(([name, color], index) =>
    newFolder(service.database, {
      name,
      color,
      ownerId: maya._id,
      location,
      createdAt: Date.now() - (index + 1) * day,
    }),
  );
  // Depends on the order of the titles. Those at 1, 6, 11 and 16 get a star. Those from 13 on go
  // into folders by the remainder of their index: 13 % 3 is 1, so the moving checklist lands in
  // Home, the evening class application in Studies and the ferry tickets in Travel.
  personalTitles.forEach((name, index) => {
    addSampleDocument(service, maya, name, location, {
      openedBefore: index * 7 * hour,
      stars: new Set(index % 5 === 1 ? [maya._id] : []),
      folderId: index > 12 ? folders[index % folders.length]._id : null,
    });
  });

  // One person for each degree of access, in line with the descriptions in seedPeople.
  const roles: [Person, GrantedRole][] = [
    [tomas, 'SHARER'],
    [ingrid, 'EDITOR'],
    [daniel, 'VIEWER'],
    [sofia, 'SPECTATOR'],
  ];
  // Makes a new map at each call. With a shared one, changing access to one of the two documents
  // would change the other as well.
  const sharees = () => new Map(roles.map(([person, role]) => [person.email, role]));
  const proofs = addSampleDocument(service, maya, 'Exhibition Catalogue – Proofs.pdf', location, {
    openedBefore: hour,
    sharees: sharees(),
  });
  const discussed = addSampleDocument(service, maya, 'Summer House Renovation.pdf', location, {
    openedBefore: 2 * hour,
    sharees: sharees(),
  });
  const form = addSampleDocument(service, maya, 'Evening Class Registration.pdf', location, { openedBefore: 4 * hour });
  // Registers another generator under the key for which addSampleDocument has just registered the
  // plain sample. It must come afterwards and relies on the later registration taking effect.
  service.storage.makeLater(form.remoteId, () => sampleForm('Evening Class Registration'));
  const noted = addSampleDocument(
    service,
    tomas,
    'Sailing Trip Budget.pdf',
    { type: 'PERSONAL', personId: tomas._id },
    {
      openedBefore: 3 * hour,
      sharees: new Map([[maya.email, 'EDITOR']]),
    },
  );
  service.storage.makeLater(noted.remoteId, () => annotatedPdf('Sailing Trip Budget.pdf', tomas.name));
  // maya reaches this document in two ways: by her own entry as a spectator and by a link that is
  // open to anyone with the role of a viewer.
  const received = addSampleDocument(
    service,
    sofia,
    'House Rules, Shared Studio.pdf',
    { type: 'PERSONAL', personId: sofia._id },
    {
      openedBefore: 5 * hour,
      sharees: new Map([[maya.email, 'SPECTATOR']]),
      link: { linkType: 'ANYONE', permission: 'VIEWER' },
    },
  );

  // Takes the six titles at 3 to 8. The names repeat those of maya's documents, but these are
  // separate records with their own files.
  for (const name of personalTitles.slice(3, 9)) {
    addSampleDocument(service, walter, name, { type: 'PERSONAL', personId: walter._id }, { openedBefore: 30 * day });
  }
  // Reaches back 1495 hours, about 62 days, and stars every twentieth document, 15 in all. The
  // titles don't repeat within this range.
  for (let index = 0; index < 300; index += 1) {
    addSampleDocument(
      service,
      henrik,
      archiveTitle(index),
      { type: 'PERSONAL', personId: henrik._id },
      {
        openedBefore: index * 5 * hour,
        stars: new Set(index % 20 === 0 ? [henrik._id] : []),
      },
    );
  }
  return { discussed, proofs, received };
}

function addHarborPine(
  service: Services<'database' | 'storage'>,
  { clara, tomas, ingrid, daniel }: Record<SeedName, Person>,
) {
  // The `url` must equal `lastAccessedOrgUrl` in seedPeople, and `domain` the mail domain of the
  // members. priya has an address there too but is deliberately absent from the members, as she is
  // described as somebody who may still join.
  const organization = newOrganization(service.database, {
    createdAt: foundedAt,
    name: 'Harbor & Pine',
    url: 'harbor-pine',
    domain: 'harborpine.example',
    domainVisibility: 'VISIBLE_AUTO_APPROVE',
    members: new Map([
      [clara._id, 'organization_admin'],
      [tomas._id, 'billing_moderator'],
      [ingrid._id, 'team_admin'],
      [daniel._id, 'member'],
    ]),
  });
  const location: DocumentLocation = { type: 'ORGANIZATION', orgId: organization._id };
  const drawings = newFolder(service.database, {
    name: 'Drawings',
    color: '#2f80ed',
    ownerId: clara._id,
    location,
    createdAt: Date.now() - day,
  });
  newFolder(service.database, {
    name: 'Contracts',
    color: '#eb5757',
    ownerId: tomas._id,
    location,
    createdAt: Date.now() - 2 * day,
  });
  // Authors take turns by index, so this order and that of the titles decide who owns what.
  // seedConversations counts on daniel owning the fire safety report, at index 3.
  const authors = [clara, tomas, ingrid, daniel];
  studioTitles.forEach((name, index) => {
    addSampleDocument(service, authors[index % authors.length], name, location, {
      openedBefore: index * 9 * hour,
      folderId: index > 10 ? drawings._id : null,
    });
  });

  // tomas is left out, so there is a team whose documents belong to a group smaller than the
  // organization. Even titles below go to daniel and odd ones to ingrid, both members.
  const design = newTeam(service.database, {
    orgId: organization._id,
    name: 'Design Studio',
    members: new Map([
      [ingrid._id, 'admin'],
      [clara._id, 'member'],
      [daniel._id, 'member'],
    ]),
  });
  newTeam(service.database, {
    orgId: organization._id,
    name: 'Site Management',
    members: new Map([
      [clara._id, 'admin'],
      [tomas._id, 'member'],
    ]),
  });
  const teamLocation: DocumentLocation = { type: 'ORGANIZATION_TEAM', orgId: organization._id, teamId: design._id };
  newFolder(service.database, { name: 'References', color: '#9b51e0', ownerId: ingrid._id, location: teamLocation });
  teamTitles.forEach((name, index) => {
    addSampleDocument(service, index % 2 ? ingrid : daniel, name, teamLocation, { openedBefore: index * 11 * hour });
  });
  for (const name of ['Holiday Requests.pdf', 'Notes for Monday.pdf', 'Salary Review.pdf']) {
    // A personal location that also carries an organization's id, unlike maya's, which has none.
    // It stands for clara's own space within Harbor & Pine.
    const ownSpace: DocumentLocation = { type: 'PERSONAL', personId: clara._id, orgId: organization._id };
    addSampleDocument(service, clara, name, ownSpace, { openedBefore: 20 * hour });
  }
  return organization;
}

function addCastellLegal(service: Services<'database' | 'storage'>, { sofia, clara }: Record<SeedName, Person>) {
  // clara is a plain member here but an administrator in Harbor & Pine, which gives one account
  // two organizations with different roles.
  const organization = newOrganization(service.database, {
    createdAt: foundedAt,
    name: 'Castell Legal',
    url: 'castell-legal',
    domain: 'castell.example',
    domainVisibility: 'VISIBLE_NEED_APPROVE',
    members: new Map([
      [sofia._id, 'organization_admin'],
      [clara._id, 'member'],
    ]),
  });
  legalTitles.forEach((name, index) => {
    addSampleDocument(
      service,
      sofia,
      name,
      { type: 'ORGANIZATION', orgId: organization._id },
      {
        openedBefore: index * 13 * hour,
      },
    );
  });
}

/** Creates the initial data, also after `/control/reset`. */
export function seedDatabase(service: Services<'database' | 'live' | 'push' | 'storage'>) {
  const entries = Object.entries(seedPeople()).map(([key, given]) => {
    // The entry is spread after the default, so priya and leo keep their `false` while everybody
    // else gets `true`.
    const person = newPerson(service.database, { hasInformedMyDocumentUpload: true, ...given });
    person.avatarRemoteId = `portrait-${key}`;
    return [key, person];
  });
  // `Object.fromEntries` loses the exact keys. The cast holds because the entries come straight
  // from seedPeople, whose keys define SeedName.
  const people = Object.fromEntries(entries) as Record<SeedName, Person>;
  const organization = addHarborPine(service, people);
  addCastellLegal(service, people);
  // The personal documents are created while this argument is evaluated, so they exist before
  // seedConversations starts.
  seedConversations(service, people, { organization, ...addPersonalDocuments(service, people) });
}
