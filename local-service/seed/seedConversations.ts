import { aboutDocument, aboutOrganization, aboutPerson, aboutPlace, notify } from '../notifications/notify';
import type { Parts } from '../server/parts';
import type { Organization, Person, StoredDocument } from '../world/records';
import type { SeedName } from './people';

const hour = 3600 * 1000;

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
const pdfDate = (time: number) => `D:${new Date(time).toISOString().replace(/[-:T]|\..*/g, '')}Z`;

type Mark = { element: string; name: string; author: Person; hoursAgo: number; attributes: string; words?: string };

function addMark(document: StoredDocument, { element, name, author, hoursAgo, attributes, words }: Mark) {
  const date = pdfDate(Date.now() - hoursAgo * hour);
  const content = words
    ? `<contents>${escaped(words)}</contents><trn-custom-data bytes="${escaped(JSON.stringify({ styledComment: `<p>${words}</p>` }))}"/>`
    : '';
  const xfdf =
    '<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><add>' +
    `<${element} name="${name}" page="0" title="${author.email}" date="${date}" creationdate="${date}" ${attributes}>` +
    `${content}</${element}></add><modify/><delete/></xfdf>`;
  document.annotations.set(name, { annotationId: name, xfdf, author: author.email, changedBy: '', changedAt: 0 });
}

/** A document that people already talk about: marks, a thread with replies, a bookmark. */
function discuss(document: StoredDocument, { maya, ingrid, daniel, tomas }: Record<SeedName, Person>) {
  const note = 'subject="Comment" icon="Comment" color="#FFCD45" flags="print,nozoom,norotate" rect="480,640,500,660"';
  const reply = `${note.replace('flags="', 'flags="hidden,')} inreplyto="seed-thread" statemodel="Review"`;
  addMark(document, {
    element: 'text',
    name: 'seed-thread',
    author: maya,
    hoursAgo: 30,
    attributes: note,
    words: 'Which picture do we want on the first page?',
  });
  addMark(document, {
    element: 'text',
    name: 'seed-reply-1',
    author: ingrid,
    hoursAgo: 28,
    attributes: reply,
    words: 'This one works well in print.',
  });
  addMark(document, {
    element: 'text',
    name: 'seed-reply-2',
    author: daniel,
    hoursAgo: 5,
    attributes: reply,
    words: 'Agreed, but a little larger, please.',
  });
  addMark(document, {
    element: 'square',
    name: 'seed-frame',
    author: ingrid,
    hoursAgo: 27,
    attributes: 'subject="Rectangle" color="#F2385A" width="2" flags="print" rect="60,476,535,704"',
  });
  addMark(document, {
    element: 'highlight',
    name: 'seed-highlight',
    author: tomas,
    hoursAgo: 20,
    attributes:
      'subject="Highlight" color="#FFE14D" opacity="0.6" flags="print" rect="64,426,152,448" coords="64,448,152,448,64,426,152,426"',
  });
  document.bookmarks.set(2, new Map([[maya.email, 'To be checked']]));
}

/** What the notification centre holds at the start, a little of each kind. */
export function seedConversations(
  service: Parts<'world' | 'live' | 'push'>,
  people: Record<SeedName, Person>,
  {
    discussed: document,
    received,
    organization,
  }: { discussed: StoredDocument; received: StoredDocument; organization: Organization },
) {
  const { world } = service;
  const { maya, clara, tomas, ingrid, daniel, sofia, walter, henrik } = people;
  discuss(document, people);

  notify(service, [maya], 'shareDocument', { actor: sofia, entity: aboutDocument(received) });
  notify(service, [maya], 'reply', { actor: daniel, entity: aboutDocument(document, { annotationId: 'seed-thread' }) });
  notify(service, [daniel], 'updateOrganizationRole', {
    actor: tomas,
    entity: aboutOrganization(organization),
    target: aboutPerson(daniel, { role: 'member' }),
  });
  for (const uploaded of world.documents.values()) {
    if (uploaded.name !== 'Fire Safety Report.pdf') continue;
    notify(service, [clara, ingrid, tomas], 'uploadToOrganization', {
      actor: daniel,
      entity: aboutDocument(uploaded),
      target: aboutPlace(world, uploaded.place),
    });
  }

  const invitationId = world.newId();
  organization.invitations.set(henrik.email, { _id: invitationId, inviterId: clara._id });
  notify(service, [henrik], 'inviteJoin', {
    actor: clara,
    entity: aboutOrganization(organization),
    target: aboutPerson(henrik, { invitationId, invitationList: [{ _id: invitationId, email: henrik.email }] }),
  });

  document.requests.set(walter._id, { role: 'VIEWER', message: 'May I have a look?' });
  notify(service, [maya], 'requestAccess', {
    actor: walter,
    entity: aboutDocument(document),
    target: aboutPlace(world, document.place, { role: 'VIEWER' }),
  });
  let age = 0;
  for (const notification of [...world.notifications.values()].reverse()) {
    age += 5 * hour;
    notification.createdAt -= age;
  }
}
