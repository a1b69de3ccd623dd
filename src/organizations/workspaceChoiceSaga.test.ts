/*
 * Tests which workspace ends up selected, using the real store, root saga and organization sagas.
 * Only the GraphQL client and the crash log are mocked. The tests prepare the answers of `query`,
 * dispatch an action, let the promises settle and then check the store or a callback.
 */
import { client } from '@/services/graphql/graphqlClient';
import { authenticationSuccess, setNewOrgSelect, signOut } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { getOrganization, setSelectedOrganizationByUrl } from '@/state/organization/organizationSlice';
import { createRootSaga } from '@/state/rootSaga';
import { flushPromises } from '../../jest/waiting';
import { organizationSagas } from './organizationSaga';

// Jest moves these calls above the imports, so the sagas receive the mocked client when they load.
jest.mock('@/services/graphql/graphqlClient', () => ({ client: { query: jest.fn(), mutate: jest.fn() } }));
jest.mock('@/services/errors/crashlog', () => ({ Crashlog: { reportError: jest.fn() } }));

const query = client.query as unknown as jest.Mock;

const harbor = { _id: 'h', name: 'Harbor', url: 'harbor', userRole: 'member' };
const castell = { _id: 'c', name: 'Castell', url: 'castell', userRole: 'organization_admin' };
/**
 * With null, the request succeeds but contains no Zurava, which is a different path from
 * `refusal`.
 */
const byUrl = (organization: object | null) => ({ data: { getOrganizationByUrl: { orgData: organization } } });
const refusal = (code: string) => ({ errors: [{ message: '', extensions: { code, statusCode: 403 } }] });

/**
 * Creates a new store for each test, so no selection carries over. Signing in comes first, because
 * the saga sends no request without an access token.
 */
const start = (selected?: typeof harbor) => {
  const { store } = createAppStore(createRootSaga([organizationSagas]));
  store.dispatch(authenticationSuccess({ accessToken: 'a', refreshToken: 'r', currentUser: { _id: 'u' } }));
  if (selected) store.dispatch(setNewOrgSelect({ org: { organization: selected } }));
  return store;
};

// Also removes the answer set by the previous test, and restarts the count of requests that the
// table checks.
beforeEach(() => query.mockReset());

// The columns are the name, payment type, last used URL, Zurava selected beforehand, server
// answer, expected URL and expected number of requests. The lowercase "premium" shows that case
// doesn't matter. Where "harbor" is both selected and last used, the answer is deliberately
// "castell": a needless request would change the result as well as the count.
it.each([
  ['selects the last used Zurava for a free account', 'FREE', 'harbor', undefined, byUrl(harbor), 'harbor', 1],
  [
    'selects the first Zurava for a free account without a last used one',
    'FREE',
    '',
    undefined,
    { data: { orgsOfUser: [{ organization: castell }] } },
    'castell',
    1,
  ],
  [
    'keeps the personal workspace if there is no Zurava',
    undefined,
    '',
    undefined,
    { data: { orgsOfUser: [] } },
    undefined,
    1,
  ],
  ['keeps the selected Zurava if it is the last used one', 'FREE', 'harbor', harbor, byUrl(castell), 'harbor', 0],
  ['keeps the personal workspace for a paid account', 'PREMIUM', 'harbor', undefined, byUrl(harbor), undefined, 0],
  ['keeps the selected Zurava for a paid account', 'premium', 'harbor', castell, byUrl(harbor), 'castell', 0],
  [
    'keeps the selected Zurava if the last used one no longer exists',
    'FREE',
    'harbor',
    castell,
    byUrl(null),
    'castell',
    1,
  ],
])('%s', async (_name, paymentType, lastAccessedOrgUrl, selected, answer, expected, requests) => {
  query.mockResolvedValue(answer);
  const store = start(selected);
  store.dispatch(setSelectedOrganizationByUrl({ lastAccessedOrgUrl, paymentType }));
  await flushPromises();
  const { organizationSelect, finishedSetZurava } = store.getState().authentication;
  expect(organizationSelect?.organization?.url).toBe(expected);
  // Expected in every row, even if the selection doesn't change, because Home waits for this flag.
  expect(finishedSetZurava).toBe(true);
  expect(query).toHaveBeenCalledTimes(requests);
});

it('reports why the Zurava of a link cannot be opened', async () => {
  query.mockRejectedValue(refusal('no_permission'));
  const callbackFailure = jest.fn();
  const store = start();
  // Without a `paymentType` the account doesn't count as paid, so the request is sent and can be
  // refused.
  store.dispatch(setSelectedOrganizationByUrl({ lastAccessedOrgUrl: 'harbor', callbackFailure }));
  await flushPromises();
  expect(callbackFailure).toHaveBeenCalledWith('no_permission');
});

it('ignores responses after signing out, and reports the failure to the caller', async () => {
  // Collects the `resolve` functions, so that the requests stay open until after `signOut`.
  const answers: ((answer: object) => void)[] = [];
  query.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const callbackFailure = jest.fn();
  const store = start();
  store.dispatch(setSelectedOrganizationByUrl({ lastAccessedOrgUrl: 'harbor' }));
  store.dispatch(getOrganization({ callbackFailure }));
  store.dispatch(signOut());
  // One answer carries the fields of both queries, so the loop needn't know which request it
  // resolves.
  for (const answer of answers) answer({ data: { ...byUrl(harbor).data, orgsOfUser: [{ organization: harbor }] } });
  await flushPromises();
  expect(callbackFailure).toHaveBeenCalled();
  expect(store.getState().authentication.organizationSelect).toBeUndefined();
  expect(store.getState().organization).toMatchObject({ organizations: [], loading: false });
});

it('selects the personal workspace if no Zurava is left', async () => {
  query.mockResolvedValue({ data: { orgsOfUser: [] } });
  // Starts with a selection, because otherwise the final check would pass even if the saga did
  // nothing.
  const store = start(harbor);
  store.dispatch(getOrganization({}));
  await flushPromises();
  expect(store.getState().authentication.organizationSelect).toBeUndefined();
});
