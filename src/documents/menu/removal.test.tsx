import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { ConfirmModalService, type ConfirmOptions } from '@/services/dialogs/confirmModalService';
import { authenticationSuccess, setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { deleteDocumentList } from '@/state/document/documentSlice';
import { setSelected, setTab } from '@/state/home/homeSlice';
import type { DocumentData } from '@/state/records';
import { type Removal, type RemovalView, removalOf } from './removalRule';
import { useMultiSelect } from './useMultiSelect';

const { MyDocument, Shared, Starred, Zurava, Team } = DocumentFilterTypes;

const organization = { _id: 'harbor', name: 'Harbor', totalMember: 21 };
const inZurava: Omit<RemovalView, 'tab'> = {
  userId: 'me',
  workspace: { _id: 'harbor', isPersonal: false },
  organization,
  organizations: [{ organization }],
  team: { _id: 'team' },
};
const atHome = { ...inZurava, workspace: { _id: 'me', isPersonal: true }, organization: undefined, team: undefined };

const own = { _id: 'd', name: 'A.pdf', documentType: 'PERSONAL', roleOfDocument: 'OWNER', isPersonal: true };
const shared = { ...own, roleOfDocument: 'EDITOR', isShared: true };
const zuravas = {
  ...own,
  documentType: 'ORGANIZATION',
  isPersonal: false,
  clientId: 'harbor',
  roleOfDocument: 'EDITOR',
};
const teams = { ...zuravas, documentType: 'ORGANIZATION_TEAM', clientId: 'team' };

const deletes = /^Are you sure you want to delete A.pdf document\?.*Your collaborators.*Delete$/;
const leaves = /^Are you sure you want to remove A.pdf document from view\?You can no longer.*Remove$/;
const fromZurava = /A.pdf.* from Harbor Zurava\?Your collaborators.*Remove$/;
const ofZurava = { clientId: 'harbor', orgName: 'Harbor' };
const mine = { clientId: 'me', isNotify: true };

type Place = Omit<RemovalView, 'tab'>;
test.each<[string, DocumentData[], DocumentFilterTypes, Place, 'menu' | 'selection', RegExp, Removal['request']]>([
  ['my own', [own], MyDocument, atHome, 'menu', deletes, mine],
  ['my own', [own], MyDocument, inZurava, 'selection', deletes, mine],
  ['shared with me', [shared], Shared, atHome, 'menu', leaves, 'leave'],
  ['shared with me', [shared], Shared, inZurava, 'selection', leaves, mine],
  ['shared with me, found by a search', [shared], MyDocument, atHome, 'menu', deletes, 'leave'],
  ['shared with me, starred', [shared], Starred, atHome, 'menu', leaves, mine],
  ['my own, starred', [own], Starred, inZurava, 'menu', deletes, mine],
  ["the Zurava's, starred", [zuravas], Starred, inZurava, 'menu', deletes, { clientId: 'harbor', isNotify: true }],
  ["the Zurava's", [zuravas], Zurava, inZurava, 'menu', fromZurava, ofZurava],
  ["the Zurava's", [zuravas], Zurava, inZurava, 'selection', fromZurava, ofZurava],
  ["the team's", [teams], Team, inZurava, 'menu', deletes, { clientId: 'team', isNotify: false }],
  ["the team's", [teams], Team, inZurava, 'selection', deletes, { clientId: 'team', isNotify: false }],
  ['several', [own, own], MyDocument, atHome, 'selection', /^Are you sure to remove these documents\?.*Remove$/, mine],
])('removing %s', (_, documents, tab, place, from, words, expected) => {
  const { question, request } = removalOf(documents, { ...place, tab }, from === 'selection');
  expect(question.title + question.content + question.labelButtonYes).toMatch(words);
  expect(request).toEqual(expected);
});

function selectAmong(tab: DocumentFilterTypes, selected: DocumentData[], role = 'organization_admin') {
  const sent: unknown[] = [];
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    sent.push(action);
    return next(action);
  };
  const { store } = createAppStore(function* idle() {}, [record]);
  store.dispatch(authenticationSuccess({ currentUser: { _id: 'me', email: 'me@b.c', name: 'Me' } }));
  store.dispatch(setOrgSelect({ org: { role, organization } }));
  store.dispatch(setTeamSelected({ _id: 'team', name: 'Team' }));
  store.dispatch(setTab(tab));
  store.dispatch(setSelected(selected));
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  return { store, sent, bar: renderHook(useMultiSelect, { wrapper }).result };
}

test("several of the Zurava's documents: selecting ends with the question, the answer still knows them", () => {
  let question: ConfirmOptions = {};
  jest.spyOn(ConfirmModalService, 'show').mockImplementation((options) => {
    question = options;
    return Promise.resolve('PressedYes');
  });
  const { store, sent, bar } = selectAmong(Zurava, [zuravas, { ...zuravas, _id: 'e' }]);
  act(() => bar.current.remove());
  expect(store.getState().home.selected).toEqual([]);
  expect(question.contentCheckbox).toBe('Notify administrators about this action');
  act(() => question.onPressYes?.(false));
  expect(sent.find(deleteDocumentList.match)).toMatchObject({
    payload: { listDocIds: ['d', 'e'], clientId: 'harbor', orgName: 'Harbor', isNotify: false },
  });
});

const inDrive = { ...own, service: 'google' };
test.each([
  ['one of a cloud drive', MyDocument, [inDrive], 'member', true, true],
  ['one of a cloud drive among others', MyDocument, [own, inDrive], 'member', false, true],
  ["the Zurava's, by its administrator", Zurava, [zuravas, zuravas], 'organization_admin', true, true],
  ["the Zurava's, by a member", Zurava, [zuravas, zuravas], 'member', true, false],
])('moving %s', (_, tab, selected, role, showsMove, canMove) => {
  expect(selectAmong(tab, selected, role).bar.current).toMatchObject({ showsMove, canMove });
});
