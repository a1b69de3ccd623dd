import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { isSharedWith, peopleAtLocation, peopleOfDocument } from '../database/access';
import type { DocumentLocation, Person, StoredDocument } from '../database/records';
import type { LiveOperations } from '../server/operations';
import type { RequestContext } from '../server/RequestContext';
import type { Services } from '../server/services';
import { documentView } from './documentView';

type ListChange = { type: string; document: StoredDocument };
type Removal = { type: string; documentList: { documentId: string; documentFolder: string | null }[] };

const uploadType = {
  PERSONAL: 'subcription_upload_document_personal',
  ORGANIZATION: 'subcription_upload_document_organization',
  ORGANIZATION_TEAM: 'subcription_upload_document_teams',
};
const removalType = {
  PERSONAL: 'subcription_remove_document_personal',
  ORGANIZATION: 'subcription_remove_document_organization',
  ORGANIZATION_TEAM: 'subcription_remove_document_teams',
};
const shareRemovalType = 'subcription_remove_share';

const tell = ({ live }: Services<'live'>, people: Iterable<Person>, field: keyof LiveUpdates, payload: unknown) => {
  for (const person of people) live.publish(field, person._id, payload);
};

/** Adds a new document to the lists of everyone who can see its location. */
export const announceDocument = (service: Services<'database' | 'live'>, document: StoredDocument) =>
  tell(service, peopleAtLocation(service.database, document.location), 'updateDocumentList', {
    type: uploadType[document.location.type],
    document,
  } satisfies ListChange);

export const announceShare = (service: Services<'database' | 'live'>, document: StoredDocument, person: Person) =>
  tell(service, [person], 'updateDocumentList', { type: 'subcription_share', document } satisfies ListChange);

export const announceStar = (service: Services<'database' | 'live'>, document: StoredDocument, person: Person) =>
  tell(service, [person], 'updateDocumentList', {
    type: 'subcription_update_favorite_list',
    document,
  } satisfies ListChange);

export const announceName = (service: Services<'database' | 'live'>, document: StoredDocument) =>
  tell(service, peopleOfDocument(service.database, document), 'updateDocumentInfo', {
    type: 'subcription_update_name',
    document,
  } satisfies ListChange);

/** Removes a document from one user's lists when it is no longer shared with them. */
export const announceEndOfShare = (service: Services<'database' | 'live'>, document: StoredDocument, person: Person) =>
  tell(service, [person], 'deleteOriginalDocument', {
    type: shareRemovalType,
    documentList: [{ documentId: document._id, documentFolder: null }],
  } satisfies Removal);

const locationKey = ({ location, folderId }: StoredDocument) => JSON.stringify([location, folderId]);

/** Sends one event per location and folder, because the app removes the documents of an event from a single list. */
export function announceRemovalFromLocation(
  service: Services<'database' | 'live'>,
  documents: { location: DocumentLocation; folderId: string | null; _id: string }[],
) {
  const byLocation = new Map<string, typeof documents>();
  for (const document of documents) {
    const key = locationKey(document as StoredDocument);
    byLocation.set(key, [...(byLocation.get(key) ?? []), document]);
  }
  for (const together of byLocation.values()) {
    const { location } = together[0];
    tell(service, peopleAtLocation(service.database, location), 'deleteOriginalDocument', {
      type: removalType[location.type],
      documentList: together.map(({ _id, folderId }) => ({ documentId: _id, documentFolder: folderId })),
    } satisfies Removal);
  }
}

/** Returns the users who can see the document only because they were invited. */
export const peopleByInvitation = ({ database }: Services<'database'>, document: StoredDocument) =>
  peopleOfDocument(database, document).filter((person) => isSharedWith(database, person, document));

const listChangeView = {
  view: ({ type, document }: ListChange, call: RequestContext<'storage'>) => ({
    type,
    statusCode: 200,
    teamId: document.location.type === 'ORGANIZATION_TEAM' ? document.location.teamId : null,
    organizationId: document.location.orgId ?? null,
    document: documentView(call, document),
  }),
};

export const documentSubscriptions: LiveOperations<'storage'> = {
  updateDocumentList: listChangeView,
  updateDocumentInfo: listChangeView,
  deleteOriginalDocument: { view: (removal: Removal) => ({ ...removal, statusCode: 200 }) },
};
