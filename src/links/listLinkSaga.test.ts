import { setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { FakeService, settle, startFeature } from '../../jest/featureStore';
import { linkSagas, openListOfLink } from './listLinkSaga';

afterEach(() => jest.restoreAllMocks());

const [old, young] = ['old', 'young'].map((_id) => ({ _id, name: _id, avatarRemoteId: '' }));
const zurava = { _id: 'z', url: 'harbor', name: 'Harbor' };

it.each([
  ['a team that is younger than the record at hand', [old, young], young],
  ['a team of another Zurava', [old], undefined],
])('leads to %s, never to the one selected before', async (_which, teams, selected) => {
  new FakeService().answer({
    getOrganizationByUrl: { getOrganizationByUrl: { orgData: { ...zurava, teams } } },
    getTeamById: { team: young },
  });
  const store = await startFeature(linkSagas);
  store.dispatch(setOrgSelect({ org: { organization: { ...zurava, teams: [old] } } }));
  store.dispatch(setTeamSelected(old));
  store.dispatch(
    openListOfLink({ url: 'harbor', teamId: 'young', tab: DocumentFilterTypes.Team, callbackSuccess: jest.fn() }),
  );
  await settle();
  await settle();
  expect(store.getState().authentication.teamSelected).toEqual(selected);
});
