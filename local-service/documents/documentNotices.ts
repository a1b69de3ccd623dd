import { aboutDocument, aboutPlace, notify } from '../notifications/notify';
import type { Call } from '../server/Call';
import { isManaging, peopleOfPlace, placeRole } from '../world/access';
import type { Person, Place, StoredDocument } from '../world/records';

/** Everybody in the Zurava or team; in large ones only those who run it, or each upload would disturb hundreds. */
function peopleToTell({ world }: Call, place: Place): Person[] {
  const people = peopleOfPlace(world, place);
  return people.length > 20 ? people.filter((person) => isManaging(placeRole(world, person, place))) : people;
}

export function tellOfUpload(call: Call<'live' | 'push'>, document: StoredDocument) {
  const { place } = document;
  if (place.type === 'PERSONAL') return;
  const kind = place.type === 'ORGANIZATION' ? 'uploadToOrganization' : 'uploadToTeam';
  notify(call.service, peopleToTell(call, place), kind, {
    actor: call.person,
    entity: aboutDocument(document),
    target: aboutPlace(call.world, place),
  });
}

export function tellOfDeletion(call: Call<'live' | 'push'>, documents: StoredDocument[]) {
  for (const type of ['ORGANIZATION', 'ORGANIZATION_TEAM'] as const) {
    const gone = documents.filter(({ place }) => place.type === type);
    if (gone.length === 0) continue;
    const [first] = gone;
    const isTeam = type === 'ORGANIZATION_TEAM';
    const one = isTeam ? 'removeDocumentOfTeam' : 'removeDocumentOfOrganization';
    const several = isTeam ? 'removeDocumentsOfTeam' : 'removeDocumentsOfOrganization';
    notify(call.service, peopleToTell(call, first.place), gone.length === 1 ? one : several, {
      actor: call.person,
      entity: aboutDocument(first, { totalDocument: gone.length }),
      target: aboutPlace(call.world, first.place),
    });
  }
}
