/*
 * Tests the rules around creating and joining a Zurava: name checks, the choice of invitees, and
 * what happens when a request fails or its response is lost. The saga tests run against a store
 * from startFeature and a FakeService that answers by operation name. They dispatch real actions
 * and then check the requests sent, the resulting state or the callbacks. A recurring point is
 * that the user's memberships tell whether a failed request took effect after all.
 */
import { organizationSagas } from '@/organizations/organizationSaga';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { AlertService } from '@/services/dialogs/alertService';
import { DomainVisibilitySetting } from '@/state/organization/organizationEnums';
import { acceptInvite, createZurava, joinOrg, sendRequestJoinOrg } from '@/state/organization/organizationSlice';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../jest/featureStore';
import { createDefaultZurava, onboardingSagas } from './onboardingSaga';
import { selectedInvitees } from './selectedInvitees';
import { validateZuravaName } from './validateZuravaName';

afterEach(() => jest.restoreAllMocks());

// Spaces alone count as no name. A "<" followed by a space is accepted, but one directly before a
// character is not.
it.each([
  ['  Boats ', undefined],
  ['I < 3 PDFs', undefined],
  ['  ', 'Your Zurava name is a required field'],
  ['Dr.Who', 'This field must not contain URL(s).'],
  ['at 10.0.0.1', 'This field must not contain URL(s).'],
  ['I <3 PDFs', 'This field is invalid.'],
])('validates the name "%s" the same way each time', (name, fault) => {
  // Validates twice because a regular expression with the global flag keeps its position between
  // test calls and could give a different answer the second time.
  expect([validateZuravaName(name), validateZuravaName(name)]).toEqual([fault, fault]);
});

// "gone" is not among the people, so subtracting the number of IDs would give 1 where 2 are
// expected.
it('invites the selected users, even if an unselected one has left the list', () => {
  const people = ['a', 'b', 'c'].map((_id) => ({ _id, email: `${_id}@x.example` }));
  expect(selectedInvitees(people, ['gone', 'b']).map(({ _id }) => _id)).toEqual(['a', 'c']);
});

const organization = { _id: 'z', url: 'boats', name: 'Boats' };
const settings = { domainVisibility: DomainVisibilitySetting.INVITE_ONLY };

// The last column is the number of creation requests expected over two attempts. If the
// memberships already contain the Zurava, the second attempt must settle for it; if they are
// empty, it must send another request.
it.each([
  ['succeeded without a response', [{ organization }], 1],
  ['was rejected', [], 2],
])('creates only one Zurava if the first request %s', async (_how, memberships, creations) => {
  jest.spyOn(AlertService, 'show').mockImplementation();
  const service = new FakeService();
  const store = await startFeature(organizationSagas);
  // Turns the callbacks into a promise that resolves with the value given to callbackSuccess, or
  // with undefined on failure.
  const create = () =>
    new Promise<string | undefined>((done) =>
      store.dispatch(
        createZurava({ name: 'Boats', settings, callbackSuccess: done, callbackFailure: () => done(undefined) }),
      ),
    );
  service.respondWith({
    createOrganization: graphqlError('bad_request', 400),
    orgsOfUser: { orgsOfUser: memberships },
  });
  expect(await create()).toBeUndefined();
  service.respondWith({ createOrganization: { createOrganization: { organization } } });
  expect(await create()).toBe('z');
  expect(service.variablesOf('createOrganization')).toHaveLength(creations);
  expect(store.getState().authentication.organizationSelect?.organization).toEqual(organization);
});

it('creates only one Zurava for a new user if responses are lost', async () => {
  const service = new FakeService();
  const lost = new ConnectionFailure();
  // One entry is used up per membership request, in this order: the first is lost, the second
  // reveals the Zurava, the third is lost again. Creation must still be requested just once.
  const memberships = [lost, { orgsOfUser: [{ organization }] }, lost];
  service.respondWith({ createOrganization: lost, orgsOfUser: () => memberships.shift() });
  const store = await startFeature(onboardingSagas);
  // Fake timers let five seconds of waiting pass at once, and the async advance also lets pending
  // promises continue between timers.
  jest.useFakeTimers();
  store.dispatch(createDefaultZurava());
  await jest.advanceTimersByTimeAsync(5000);
  jest.useRealTimers();
  expect(service.variablesOf('createOrganization')).toHaveLength(1);
  expect(store.getState().authentication.organizationSelect?.organization).toEqual(organization);
  expect(store.getState().authentication.currentUser.hasJoinedOrg).toBe(true);
});

// Every operation here is answered with an error. The same "no_permission" counts as success if
// the memberships contain the Zurava and as failure if they are empty, whereas
// "already_request_to_join_org" is enough by itself.
it.each([
  ['a join without a response', joinOrg, 'joinOrganization', 'no_permission', [{ organization }], true],
  [
    'an invitation that was already accepted',
    acceptInvite,
    'acceptInvitationOrganization',
    'no_permission',
    [{ organization }],
    true,
  ],
  [
    'a request that was already sent',
    sendRequestJoinOrg,
    'sendRequestJoinOrg',
    'already_request_to_join_org',
    [],
    true,
  ],
  ['a rejected join', joinOrg, 'joinOrganization', 'no_permission', [], false],
])(
  'continues only if the user has joined or asked to join: %s',
  async (_what, trigger, operation, code, memberships, goesOn) => {
    const tell = jest.spyOn(AlertService, 'show').mockImplementation();
    const service = new FakeService();
    service.respondWith({ [operation]: graphqlError(code), orgsOfUser: { orgsOfUser: memberships } });
    const store = await startFeature(organizationSagas);
    const callbackSuccess = jest.fn();
    store.dispatch(trigger({ orgId: 'z', callbackSuccess }));
    await flushPromises();
    // Exactly one of the two must happen: the callback runs once without an alert, or one alert
    // appears and the callback is not run.
    expect([callbackSuccess.mock.calls.length, tell.mock.calls.length]).toEqual(goesOn ? [1, 0] : [0, 1]);
  },
);
