/*
 * Notifies the people of a Zurava or team when documents are uploaded to it or deleted from it.
 * Both exported functions choose a kind of notification from the type of the place, let
 * `peopleToTell` pick the recipients and hand everything to `notify`. Personal documents cause no
 * notification.
 */
import { isManaging, peopleOfPlace, placeRole } from '../database/access';
import type { Person, Place, StoredDocument } from '../database/records';
import { aboutDocument, aboutPlace, notify } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';

/** Everybody in the Zurava or team; in large ones only those who run it, or each upload would disturb hundreds. */
function peopleToTell({ database }: RequestContext, place: Place): Person[] {
  const people = peopleOfPlace(database, place);
  // With 20 people everybody is told; from 21 on, only those whose role in the place is a managing
  // one.
  return people.length > 20 ? people.filter((person) => isManaging(placeRole(database, person, place))) : people;
}

export function tellOfUpload(call: RequestContext<'live' | 'push'>, document: StoredDocument) {
  const { place } = document;
  if (place.type === 'PERSONAL') return;
  const kind = place.type === 'ORGANIZATION' ? 'uploadToOrganization' : 'uploadToTeam';
  notify(call.service, peopleToTell(call, place), kind, {
    actor: call.person,
    entity: aboutDocument(document),
    target: aboutPlace(call.database, place),
  });
}

export function tellOfDeletion(call: RequestContext<'live' | 'push'>, documents: StoredDocument[]) {
  for (const type of ['ORGANIZATION', 'ORGANIZATION_TEAM'] as const) {
    const gone = documents.filter(({ place }) => place.type === type);
    // Without this, `first` would be undefined for a type that no deleted document has.
    if (gone.length === 0) continue;
    const [first] = gone;
    const isTeam = type === 'ORGANIZATION_TEAM';
    const one = isTeam ? 'removeDocumentOfTeam' : 'removeDocumentOfOrganization';
    const several = isTeam ? 'removeDocumentsOfTeam' : 'removeDocumentsOfOrganization';
    // One notification stands for the whole group: it shows the first document and carries the
    // number of all.
    notify(call.service, peopleToTell(call, first.place), gone.length === 1 ? one : several, {
      actor: call.person,
      entity: aboutDocument(first, { totalDocument: gone.length }),
      target: aboutPlace(call.database, first.place),
    });
  }
}
