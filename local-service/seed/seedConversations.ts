/*
 * Fills existing documents with comment threads, drawn annotations and a bookmark, then creates
 * notifications that refer to them. Each annotation is built as a complete XFDF command and stored
 * in its document under its name, which replies and notifications use to point at it. People, the
 * organization and its documents must already be in the database, since one notification is made
 * by searching the documents by name. At the end all notifications are moved into the past, so
 * that step has to stay last.
 */
import { pdfDate } from '@/xfdf/annotationElement';
import type { Organization, Person, StoredDocument } from '../database/records';
import { aboutDocument, aboutLocation, aboutOrganization, aboutPerson, notify } from '../notifications/notify';
import type { Services } from '../server/services';
import { roleLabels } from '../sharing/accessRequests';
import type { SeedName } from './people';

const hour = 3600 * 1000;

/**
 * Writes the characters that have a meaning in XML as numeric references, for example `<` as
 * `&#60;`. Apostrophes stay as they are, so attribute values built with this must stand in double
 * quotes.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

type SeedAnnotation = {
  /**
   * Counted from 0, as in XFDF; the first page if left out.
   */
  page?: number;
  element: string;
  /**
   * Must be unique within the document, as it is the key under which the annotation is stored. A
   * second annotation of the same name would replace the first.
   */
  name: string;
  author: Person;
  hoursAgo: number;
  /**
   * Inserted into the opening tag as it stands, so it must already be well-formed XML attributes.
   */
  attributes: string;
  /**
   * Takes precedence over the picture: if both are given, the picture is ignored.
   */
  words?: string;
  /** PNG in base64. */
  picture?: string;
};

/**
 * Wraps a single annotation in the `add` part of an XFDF command, with `modify` and `delete` left
 * empty, and stores it under its name. Creation and modification get the same date, so the
 * annotation counts as never edited.
 */
function addAnnotation(
  document: StoredDocument,
  { page = 0, element, name, author, hoursAgo, attributes, words, picture }: SeedAnnotation,
) {
  const date = pdfDate(new Date(Date.now() - hoursAgo * hour));
  // The text is written twice, plain and as a styled paragraph in JSON. The JSON is full of double
  // quotes, which would end the `bytes` attribute early if they weren't escaped. With neither
  // words nor a picture the element stays empty, as for the frame and the highlight.
  const content = words
    ? `<contents>${escaped(words)}</contents><trn-custom-data bytes="${escaped(JSON.stringify({ styledComment: `<p>${words}</p>` }))}"/>`
    : picture
      ? `<imagedata>data:image/png;base64,${picture}</imagedata>`
      : '';
  const xfdf =
    '<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><add>' +
    `<${element} name="${name}" page="${page}" title="${author.email}" date="${date}" creationdate="${date}" ${attributes}>` +
    `${content}</${element}></add><modify/><delete/></xfdf>`;
  document.annotations.set(name, { annotationId: name, xfdf, author: author.email, changedBy: '' });
}

const note = 'subject="Comment" icon="Comment" color="#FFCD45" flags="print,nozoom,norotate" rect="480,640,500,660"';
/**
 * Derives a reply from the plain note: the flags become "hidden,print,nozoom,norotate", and
 * `inreplyto` names the annotation that is answered.
 */
const replyTo = (name: string) =>
  `${note.replace('flags="', 'flags="hidden,')} inreplyto="${name}" statemodel="Review"`;

/** Image of a stamp with the text "Proof 2". */
const proofStamp =
  'iVBORw0KGgoAAAANSUhEUgAAAJAAAAAnAQMAAADaR1M2AAAABlBMVEX///8do47OFqJQAAAAbklEQVR42mP4jwEYiBN6wIAG2GkuJP+P/X+D/QP+H/L/DzAw2D8gWkiG8ThD4QGZAnYZoEGMB2TIE2JgIF4I5IhGkJD8P5DbHxAtJMPALsMIN8uCgRQh5kaE60kSYigAhRdY6P8fooXongDITasABrbiz0LqXxEAAAAASUVORK5CYII=';

/** Adds comment threads on several pages, and a stamp in the old format, with its image in the XFDF. */
function proofread(document: StoredDocument, { maya, ingrid, daniel, tomas }: Record<SeedName, Person>) {
  // The order matters, because the position in this list determines the name, the age and the
  // height on the page.
  const remarks: [page: number, author: Person, words: string, answer?: [Person, string]][] = [
    [0, ingrid, 'The title should stand a little higher.', [maya, 'Moved it up by a line.']],
    [1, daniel, 'Is this still the right supplier?'],
    [1, tomas, 'Please add the date of the opening.', [ingrid, 'It is the third of May.']],
    [2, maya, 'Who checks the prices?'],
  ];
  remarks.forEach(([page, author, words, answer], index) => {
    const name = `proof-${index + 1}`;
    // The remarks are 40, 36, 32 and 28 hours old. An answer comes one hour after its remark, so
    // the gap of four hours keeps each answer older than the next remark.
    const hoursAgo = 40 - index * 4;
    // Each remark sits 40 units lower than the one before, so the two on page 1 don't cover each
    // other: their lower edges are at 600 and 560. The text searched for must match the `rect` in
    // `note` exactly; otherwise nothing is replaced and all remarks share one position.
    const attributes = note.replace('rect="480,640,500,660"', `rect="480,${640 - index * 40},500,${660 - index * 40}"`);
    addAnnotation(document, { element: 'text', page, name, author, hoursAgo, attributes, words });
    if (!answer) return;
    const [answering, reply] = answer;
    const given = { element: 'text', page, name: `${name}-reply`, attributes: replyTo(name) };
    addAnnotation(document, { ...given, author: answering, hoursAgo: hoursAgo - 1, words: reply });
  });
  addAnnotation(document, {
    element: 'stamp',
    name: 'proof-stamp',
    author: maya,
    hoursAgo: 3000,
    attributes: 'subject="Stamp" flags="print" rect="400,720,490,744"',
    picture: proofStamp,
  });
}

/** Adds annotations, a thread with replies, and a bookmark. */
function discuss(document: StoredDocument, { maya, ingrid, daniel, tomas }: Record<SeedName, Person>) {
  // Both replies refer to the first comment, not to each other, so the thread is flat.
  const reply = replyTo('seed-thread');
  addAnnotation(document, {
    element: 'text',
    name: 'seed-thread',
    author: maya,
    hoursAgo: 30,
    attributes: note,
    words: 'Which picture do we want on the first page?',
  });
  addAnnotation(document, {
    element: 'text',
    name: 'seed-reply-1',
    author: ingrid,
    hoursAgo: 28,
    attributes: reply,
    words: 'This one works well in print.',
  });
  addAnnotation(document, {
    element: 'text',
    name: 'seed-reply-2',
    author: daniel,
    hoursAgo: 5,
    attributes: reply,
    words: 'Agreed, but a little larger, please.',
  });
  addAnnotation(document, {
    element: 'square',
    name: 'seed-frame',
    author: ingrid,
    hoursAgo: 27,
    attributes: 'subject="Rectangle" color="#F2385A" width="2" flags="print" rect="60,476,535,704"',
  });
  // `coords` lists the corners of the same box as `rect`, in the order upper left, upper right,
  // lower left, lower right. Change both together.
  addAnnotation(document, {
    element: 'highlight',
    name: 'seed-highlight',
    author: tomas,
    hoursAgo: 20,
    attributes:
      'subject="Highlight" color="#FFE14D" opacity="0.6" flags="print" rect="64,426,152,448" coords="64,448,152,448,64,426,152,426"',
  });
  document.bookmarks.set(2, new Map([[maya.email, 'To be checked']]));
}

/** Fills the notification center with a few notifications of each kind. */
export function seedConversations(
  service: Services<'database' | 'live' | 'push'>,
  people: Record<SeedName, Person>,
  {
    discussed: document,
    proofs,
    received,
    organization,
  }: { discussed: StoredDocument; proofs: StoredDocument; received: StoredDocument; organization: Organization },
) {
  const { database } = service;
  const { maya, clara, tomas, ingrid, daniel, sofia, walter, henrik } = people;
  discuss(document, people);
  proofread(proofs, people);

  notify(service, [maya], 'shareDocument', { actor: sofia, entity: aboutDocument(received) });
  notify(service, [maya], 'reply', { actor: daniel, entity: aboutDocument(document, { annotationId: 'seed-thread' }) });
  notify(service, [daniel], 'updateOrganizationRole', {
    actor: tomas,
    entity: aboutOrganization(organization),
    target: aboutPerson(daniel, { role: 'member' }),
  });
  // Finds the document that addHarborPine created from the studio titles. It is the fourth title,
  // so the fourth author, daniel, owns it, which fits the actor here. The recipients are the other
  // three members. If the title is renamed in only one place, this notification is silently
  // missing.
  for (const uploaded of database.documents.values()) {
    if (uploaded.name !== 'Fire Safety Report.pdf') continue;
    notify(service, [clara, ingrid, tomas], 'uploadToOrganization', {
      actor: daniel,
      entity: aboutDocument(uploaded),
      target: aboutLocation(database, uploaded.location),
    });
  }

  // The same id goes into the organization's invitation and into the notification, so that the
  // notification leads to an invitation that exists.
  const invitationId = database.newId();
  organization.invitations.set(henrik.email, { _id: invitationId, inviterId: clara._id });
  notify(service, [henrik], 'inviteJoin', {
    actor: clara,
    entity: aboutOrganization(organization),
    target: aboutPerson(henrik, { invitationId, invitationList: [{ _id: invitationId, email: henrik.email }] }),
  });

  // The request is stored on the document as well as announced, so maya's notification has an open
  // request behind it. walter is not among the people with whom the document is shared.
  document.requests.set(walter._id, { role: 'VIEWER', message: 'May I have a look?' });
  notify(service, [maya], 'requestAccess', {
    actor: walter,
    entity: aboutDocument(document),
    target: aboutLocation(database, document.location, { role: roleLabels.VIEWER }),
  });
  // Goes from the newest notification to the oldest with a growing age: the last one moves back 5
  // hours, the one before it 10, and so on. This spreads them out and keeps their order.
  let age = 0;
  for (const notification of [...database.notifications.values()].reverse()) {
    age += 5 * hour;
    notification.createdAt -= age;
  }
}
