/*
 * Routes push messages through a started store and checks the screens opened, the selected Zurava
 * and team, and the calls of the leave callback. `open` puts two Zuravas in the store, selects
 * harbor and its team sales, routes one message and returns what changed. The delays and the
 * navigation are mocked, so a test waits for no timer and sees the navigation as plain data.
 */
import * as requestHelpers from '@/services/requestHelpers';
import { setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { setOrganizations } from '@/state/organization/organizationSlice';
import { FakeService, startFeature } from '../../jest/featureStore';
import { routePushMessage } from './routePushMessage';

/**
 * One text serves as ID, URL and name, so expectations can use it for whichever field they read.
 * For example, zurava('castell', 'legal') has the ID and URL 'castell' and one team with the ID
 * 'legal'.
 */
const zurava = (url: string, ...teams: string[]) => ({
  organization: { _id: url, url, name: url, teams: teams.map((_id) => ({ _id, name: _id })) },
});

/**
 * Sets the same starting selection on every call, so a test can call it several times and compare
 * the results.
 */
async function open(message: Record<string, string>) {
  const store = await startFeature();
  store.dispatch(setOrganizations([zurava('harbor', 'sales'), zurava('castell', 'legal')]));
  store.dispatch(setOrgSelect({ org: zurava('harbor', 'sales') }));
  store.dispatch(setTeamSelected({ _id: 'sales', name: 'sales' }));
  const moves: unknown[] = [];
  // Keeps the arguments of each call as an array: a screen with its params becomes
  // ['document_loading', { documentId: 'd' }]. Without navigation, `moves` stays empty.
  jest.spyOn(NavigationService, 'navigate').mockImplementation((...move) => void moves.push(move));
  const leaveZurava = jest.fn();
  await routePushMessage(message, leaveZurava);
  const { organizationSelect, teamSelected } = store.getState().authentication;
  return { moves, leaveZurava, selected: [organizationSelect?.organization?.url, teamSelected?._id] };
}

beforeEach(() => {
  jest.spyOn(requestHelpers, 'delay').mockResolvedValue();
});

const document = { documentId: 'd' };

// Codes are texts here because the message data holds texts. '9' matches no case of the router,
// and a missing code becomes NaN, which equals no case either, so both rows expect no move.
it.each<[string, Record<string, string>, unknown[]]>([
  ['a request', { actionType: '4', ...document }, [['share_document', { ...document, defaultTab: 'request' }]]],
  [
    'a comment',
    { actionType: '52', ...document, annotationId: 'a' },
    [['document_loading', { ...document, defaultAnnotationId: 'a' }]],
  ],
  ['an invitation', { actionType: '201', orgUrl: 'harbor' }, [['notification', { selectedTabValue: 'INVITES' }]]],
  ['a request to join', { actionType: '200', orgUrl: 'harbor' }, [['notification', { selectedTabValue: 'GENERAL' }]]],
  ['a code without an action', { actionType: '9', ...document }, []],
  ['no code', {}, []],
])('opens the right screen, if any, for a push message with %s', async (_what, message, move) => {
  expect((await open(message)).moves).toEqual(move);
});

// The single move shows that switching the Zurava doesn't navigate by itself.
it('switches to the Zurava and the team of an upload', async () => {
  const { selected, moves } = await open({ actionType: '7', ...document, orgUrl: 'castell', teamId: 'legal' });
  expect(selected).toEqual(['castell', 'legal']);
  expect(moves).toEqual([['document_loading', document]]);
});

it('leaves a Zurava or team only if it is the selected one', async () => {
  expect((await open({ actionType: '205', orgUrl: 'castell' })).leaveZurava).not.toHaveBeenCalled();
  expect((await open({ actionType: '205', orgUrl: 'harbor' })).leaveZurava).toHaveBeenCalledWith('harbor');
  const removal = { actionType: '254', orgUrl: 'harbor' };
  // A different team leaves both selections alone. Only the removal from sales, the selected team,
  // clears the team, and harbor stays selected even then.
  expect((await open({ ...removal, teamId: 'other' })).selected).toEqual(['harbor', 'sales']);
  expect((await open({ ...removal, teamId: 'sales' })).selected).toEqual(['harbor', undefined]);
});

it('opens the access requests for a Zurava document in its own Zurava', async () => {
  // The message has no `orgUrl`, so the Zurava to switch to can only come from the document's
  // location.
  const belongsTo = { type: 'ORGANIZATION', location: { _id: 'castell', name: 'castell', url: 'castell' } };
  new FakeService().respondWith({ document: { document: { _id: 'd', name: 'd.pdf', isPersonal: false, belongsTo } } });
  const { moves, selected } = await open({ actionType: '4', ...document });
  expect(moves).toEqual([['share_document_org', { ...document, defaultTab: 'request' }]]);
  expect(selected[0]).toBe('castell');
});
