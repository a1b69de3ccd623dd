/*
 * Offers endpoints under /control with which testers and tests steer the running service: they add
 * people, act as other users, plan faults and read the log. One table maps a method and path to a
 * function, and the code at the end turns each entry into a route. That shared route code checks
 * where the request comes from, parses the body and sends the result as JSON, so the functions
 * themselves only convert their input and call the services.
 */
import type { Provider } from '../cloud/CloudAccounts';
import { fail } from '../database/errors';
import type { Person } from '../database/records';
import { invite } from '../organizations/invitations';
import { managersOf } from '../organizations/membership';
import { findByUrl } from '../organizations/organizationUrl';
import { isLocal, json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import type { AllServices, ServiceName, Services } from '../server/services';
import { addPeople, type PersonInput } from './addPeople';
import type { PlannedFault } from './FaultInjector';
import { limitations } from './limitations';
import { notifyAs } from './notifyAs';
import { setAccess, setMember } from './simulateOthers';

type Given = Record<string, unknown>;
type Control = (service: AllServices, given: Given, call: RestCall<ServiceName>) => unknown;

/**
 * Ends the call with an error if nobody has this email, so controls can use the result without a
 * check.
 */
const requirePerson = ({ database }: Services<'database'>, email: unknown): Person =>
  database.personByEmail(String(email ?? '')) ?? fail('user_not_found', `Nobody here has the email ${email}.`);

const connectionsByPerson = ({ live, sockets, database }: Services<'database' | 'live' | 'sockets'>) => {
  const byPerson = new Map<string, { email: string; sockets: number; rooms: string[]; subscriptions: string[] }>();
  // Finds or creates the entry for a person. The caller changes the returned object, which is the
  // one in the map. Connections without a known person share the entry "signed out".
  const entry = (personId = '') => {
    const email = database.people.get(personId)?.email ?? 'signed out';
    const known = byPerson.get(email) ?? { email, sockets: 0, rooms: [], subscriptions: [] };
    byPerson.set(email, known);
    return known;
  };
  for (const connection of sockets.list()) {
    const known = entry(connection.personId);
    known.sockets += 1;
    // A document that is open on two connections of one person is listed twice.
    known.rooms.push(...connection.documentIds);
  }
  // Someone with subscriptions but no socket gets an entry too, with sockets 0.
  for (const { field, personId } of live.list()) entry(personId).subscriptions.push(field);
  return [...byPerson.values()];
};

/**
 * Each key is a method and a path, separated by one space: "GET people" becomes GET
 * /control/people. The returned value is the response's body.
 */
const controls: Record<string, Control> = {
  'GET people': ({ database }) =>
    [...database.people.values()]
      .filter(({ about }) => about)
      .map(({ _id, name, email, password, about }) => ({ _id, name, email, password, about })),
  'POST people': (service, given) => addPeople(service, given as PersonInput),
  'POST access': (service, { email, documentId, role }) => {
    setAccess(service, requirePerson(service, email), String(documentId), role as string);
    return { done: true };
  },
  'POST member': (service, given) => {
    // The whole body is passed on, so role and team reach setMember as well, although the type
    // here names only orgUrl.
    setMember(service, requirePerson(service, given.email), given as { orgUrl: string });
    return { done: true };
  },
  /** Invites a user to a Zurava and returns the link from the invitation mail. */
  'POST invite': (service, { email, orgUrl }, { call }) => {
    const organization = findByUrl(service.database, String(orgUrl)) ?? fail('organization_not_found');
    // The first manager of the organization acts as the one who invites.
    return { link: invite(call, organization, String(email), managersOf(service, organization)[0]) };
  },
  /** Returns a link like those in a cloud drive, which opens a document and signs the user in. */
  'POST hand-over': (service, { email, documentId }, { call }) => {
    const credentialId = service.sessions.issueLoginTicket(requirePerson(service, email));
    return { credentialId, link: `${call.origin}/viewer/${documentId}?credentials-id=${credentialId}` };
  },
  'POST emit': (service, { email, event, payload }) => {
    service.sockets.emitToUser(requirePerson(service, email)._id, String(event), payload);
    return { done: true };
  },
  'POST push': (service, { email, data }) => {
    service.push.send(requirePerson(service, email)._id, data as Record<string, string>);
    return { done: true };
  },
  'GET contact': (service, _given, { query }) => requirePerson(service, query.get('email')).contactProperties,
  'POST notify': (service, { email, ...records }) => notifyAs(service, requirePerson(service, email), records),
  'POST drop': (service, { email, forMs }) => {
    // Without an email, the id stays undefined and everybody is disconnected.
    const person = email ? requirePerson(service, email) : null;
    // Blocks before closing, so that an app that reconnects at once is already rejected. With
    // forMs 5000 it stays out for five seconds; without forMs the connections are closed but new
    // ones are accepted right away.
    service.faults.blockConnections(Number(forMs ?? 0), person?._id);
    service.sockets.closeConnections(person?._id);
    service.graphql.closeConnections(person?._id);
    return { done: true };
  },
  /** Expires the app's access tokens or, with `cloud`, those of a drive. `revoked` ones can't be renewed. */
  'POST expire': (service, { email, cloud, revoked }) => {
    // The email must belong to a person here, even if only the tokens of a drive are to expire.
    const { _id } = requirePerson(service, email);
    if (cloud) service.cloudAccounts.expire(cloud as Provider, String(email), Boolean(revoked));
    else if (revoked) service.sessions.endAllOf(_id);
    else service.sessions.expireAccessTokensOf(_id);
    return { done: true };
  },
  'POST reset': (service) => {
    service.reset();
    return { done: true };
  },
  'GET log': ({ faults }, _given, { query }) => faults.logAfter(Number(query.get('after') ?? 0)),
  'GET connections': connectionsByPerson,
  'POST next': ({ faults }, given) => {
    // Faults are matched to calls by name, so one without a name could never be used.
    if (!given.name) fail('invalid_input', 'Which call? Give its name.');
    // Applies to one call unless times says otherwise.
    faults.plan(given as PlannedFault);
    return { done: true };
  },
  'POST release': ({ faults }) => {
    faults.release();
    return { done: true };
  },
  'POST slow': ({ faults }, { maxMs }) => {
    // Each call then waits a random time below maxMs. Leaving maxMs out turns this off again.
    faults.setMaxDelay(Number(maxMs ?? 0));
    return { done: true };
  },
  /** Activates limitations of real backends, by default all of them. */
  'POST plain': ({ faults }, { ways = limitations }) => {
    // Replaces the earlier choice, so an empty list switches all limitations off.
    faults.setLimitations(ways as typeof limitations);
    return { done: true };
  },
  'POST config': ({ remoteConfiguration }, { key, value }) => {
    // Leaving out the value, or sending null, removes the key.
    remoteConfiguration.set(String(key), value);
    return { done: true };
  },
};

const isLocalRequest = ({ request }: RestCall) => {
  // Requests without an Origin header, such as those from command-line tools, are accepted.
  const origin = request.headers.get('origin');
  return !origin || isLocal(origin);
};

/** Test endpoints: inject faults, read the log, reset the data. */
export const controlRoutes: Route<ServiceName>[] = Object.entries(controls).map(([name, control]) => {
  const [method, path] = name.split(' ');
  return {
    method: method as Route['method'],
    path: `/control/${path}`,
    kind: null,
    handle: async (call) => {
      // Any website in the user's browser can send requests to localhost. Only local pages may use these endpoints.
      if (!isLocalRequest(call)) fail('no_permission');
      // A missing or unreadable body counts as an empty object, so calls like "POST reset" need
      // none. GET controls read the query instead.
      const given = method === 'POST' ? await call.request.json().catch(() => ({})) : {};
      // Controls may return a value or a promise; await handles both.
      return json(await control(call.call.service, given as Given, call));
    },
  };
});
