/*
 * Turns uploads and deletions at a shared location into notifications for its members. The type of
 * the location decides the wording, `recipientsAt` decides who hears of it, and `notify` receives
 * both together with the actor, the document and the target. A deletion of many documents is
 * grouped by type, so it makes at most two calls.
 */
import { isManaging, locationRole, peopleAtLocation } from '../database/access';
import type { DocumentLocation, Person, StoredDocument } from '../database/records';
import { aboutDocument, aboutLocation, notify } from '../notifications/notify';
import type { RequestContext } from '../server/RequestContext';

/** Returns all members of the Zurava or team, but in large ones only the admins, to avoid hundreds of notifications. */
function recipientsAt({ database }: RequestContext, location: DocumentLocation): Person[] {
  const people = peopleAtLocation(database, location);
  // The role is looked up for each person only above 20 people; a smaller group is returned as it
  // is.
  return people.length > 20 ? people.filter((person) => isManaging(locationRole(database, person, location))) : people;
}

export function notifyOfUpload(call: RequestContext<'live' | 'push'>, document: StoredDocument) {
  const { location } = document;
  if (location.type === 'PERSONAL') return;
  const kind = location.type === 'ORGANIZATION' ? 'uploadToOrganization' : 'uploadToTeam';
  notify(call.service, recipientsAt(call, location), kind, {
    actor: call.person,
    entity: aboutDocument(document),
    target: aboutLocation(call.database, location),
  });
}

export function notifyOfDeletion(call: RequestContext<'live' | 'push'>, documents: StoredDocument[]) {
  for (const type of ['ORGANIZATION', 'ORGANIZATION_TEAM'] as const) {
    // Personal documents match neither type and so are left out without a check of their own.
    const gone = documents.filter(({ location }) => location.type === type);
    if (gone.length === 0) continue;
    const [first] = gone;
    const isTeam = type === 'ORGANIZATION_TEAM';
    const one = isTeam ? 'removeDocumentOfTeam' : 'removeDocumentOfOrganization';
    const several = isTeam ? 'removeDocumentsOfTeam' : 'removeDocumentsOfOrganization';
    // Recipients and target come from the first document, so the documents of one type are
    // expected to share a location. Three from a team give one `removeDocumentsOfTeam` with a
    // total of 3.
    notify(call.service, recipientsAt(call, first.location), gone.length === 1 ? one : several, {
      actor: call.person,
      entity: aboutDocument(first, { totalDocument: gone.length }),
      target: aboutLocation(call.database, first.location),
    });
  }
}
