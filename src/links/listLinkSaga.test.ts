/*
 * Runs the link sagas against a fake service and checks which Zurava, team and tab are selected
 * after a link to a document list. Each test registers its responses before it dispatches
 * openListOfLink, then lets pending promises settle and reads the store. Besides the normal case,
 * the tests cover lost access, a failed first request and a link that holds an id instead of a URL
 * name.
 */
import { setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { FakeService, flushPromises, graphqlError, startFeature, waitFor } from '../../jest/featureStore';
import { linkSagas, openListOfLink } from './listLinkSaga';

afterEach(() => jest.restoreAllMocks());

const [old, young] = ['old', 'young'].map((_id) => ({ _id, name: _id, avatarRemoteId: '' }));
const zurava = { _id: 'z', url: 'harbor', name: 'Harbor' };

// The store knows just the old team, which is also the selected one. In the first row the response
// adds the young team, so it gets selected. In the second row it is absent from the response, and
// the selection must end up empty rather than stay on the old team.
it.each([
  ['a team newer than the loaded Zurava', [old, young], young],
  ['a team of another Zurava', [old], undefined],
])('selects only the team of the link, not the previous one: %s', async (_which, teams, selected) => {
  // getTeamById returns the young team in both rows, so the difference in outcome comes from the
  // Zurava's own team list.
  new FakeService().respondWith({
    getOrganizationByUrl: { getOrganizationByUrl: { orgData: { ...zurava, teams } } },
    getTeamById: { team: young },
  });
  const store = await startFeature(linkSagas);
  store.dispatch(setOrgSelect({ org: { organization: { ...zurava, teams: [old] } } }));
  store.dispatch(setTeamSelected(old));
  store.dispatch(
    openListOfLink({ url: 'harbor', teamId: 'young', tab: DocumentFilterTypes.Team, callbackSuccess: jest.fn() }),
  );
  // The second flush lets work settle that began during the first.
  await flushPromises();
  await flushPromises();
  expect(store.getState().authentication.teamSelected).toEqual(selected);
});

// The last column lists the expected navigate calls; an empty list means that an open document
// isn't interrupted. The selection is cleared and the tab reset in both rows.
it.each([
  ['with an error screen', false, [[RouteName.UNAUTHORIZED_ZURAVA, { fromFlow: 'deep_link' }]]],
  ['without an error screen over an open document', true, []],
])('leaves a Zurava that has removed the user, %s', async (_what, isDocumentOpen, told) => {
  const navigate = jest.spyOn(NavigationService, 'navigate').mockReturnValue();
  jest.spyOn(NavigationService, 'isDocumentOpen').mockReturnValue(isDocumentOpen);
  new FakeService().respondWith({ getOrganizationByUrl: graphqlError('no_permission') });
  const store = await startFeature(linkSagas);
  // Selects the same Zurava that the link names, so the test can see that the refusal removes it
  // from the store.
  store.dispatch(setOrgSelect({ org: { organization: zurava } }));
  store.dispatch(setTab(DocumentFilterTypes.Zurava));
  store.dispatch(openListOfLink({ url: 'harbor', tab: DocumentFilterTypes.Zurava, callbackSuccess: jest.fn() }));
  await flushPromises();
  await flushPromises();
  expect(navigate.mock.calls).toEqual(told);
  const { authentication, home } = store.getState();
  expect([authentication.organizationSelect, home.tab]).toEqual([undefined, DocumentFilterTypes.MyDocument]);
});

it('opens a list if only the first request gets no response', async () => {
  // The rejection is used up by the first call, and later calls get the successful response.
  const answer = jest.fn().mockRejectedValueOnce(new Error('Network Error'));
  answer.mockResolvedValue({ getOrganizationByUrl: { orgData: zurava } });
  new FakeService().respondWith({ getOrganizationByUrl: answer });
  const store = await startFeature(linkSagas);
  const callbackSuccess = jest.fn();
  store.dispatch(openListOfLink({ url: 'harbor', callbackSuccess }));
  // Waits for the callback instead of a fixed number of flushes, since the repeated request may
  // come later.
  await waitFor(() => callbackSuccess.mock.calls.length > 0);
  expect(store.getState().authentication.organizationSelect?.organization).toEqual(zurava);
});

// Nothing is selected beforehand, so the name "harbor" can come only from the lookup by id. The
// one recorded request by URL must then carry that name, not the id from the link.
it('requests a Zurava by its URL name even if the link contains its id', async () => {
  const service = new FakeService();
  const found = { orgData: zurava };
  service.respondWith({ getOrganizationById: { getOrganizationById: found } });
  service.respondWith({ getOrganizationByUrl: { getOrganizationByUrl: found } });
  const store = await startFeature(linkSagas);
  store.dispatch(openListOfLink({ url: '65f0a1b2c3d4000000000029', callbackSuccess: jest.fn() }));
  await flushPromises();
  await flushPromises();
  expect(service.variablesOf('getOrganizationByUrl')).toEqual([{ url: 'harbor' }]);
  expect(store.getState().authentication.organizationSelect?.organization).toMatchObject(zurava);
});
