import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { ConfirmModalService, type ConfirmOptions } from '@/services/dialogs/confirmModalService';
import { authenticationSuccess, setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { deleteDocumentList, deleteSharedDocument } from '@/state/document/documentSlice';
import { setSelected, setTab } from '@/state/home/homeSlice';
import { setOrganizations } from '@/state/organization/organizationSlice';
import type { DocumentData } from '@/state/records';
import { useMultiSelect } from './useMultiSelect';
import { useRemoveDocument } from './useRemoveDocument';

const harbor = { role: 'organization_admin', organization: { _id: 'harbor', name: 'Harbor', totalMember: 21 } };
const { MyDocument, Shared, Starred, Zurava, Team } = DocumentFilterTypes;

let question: ConfirmOptions = {};
jest.spyOn(ConfirmModalService, 'show').mockImplementation((options) => {
  question = options;
  return Promise.resolve('PressedYes');
});

function start(tab: DocumentFilterTypes, isInZurava: boolean) {
  const sent: unknown[] = [];
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    sent.push(action);
    return next(action);
  };
  const { store } = createAppStore(function* idle() {}, [record]);
  store.dispatch(authenticationSuccess({ currentUser: { _id: 'me', email: 'me@b.c', name: 'Me' } }));
  store.dispatch(setOrganizations([harbor]));
  if (isInZurava) {
    store.dispatch(setOrgSelect({ org: harbor }));
    store.dispatch(setTeamSelected({ _id: 'team', name: 'Team' }));
  }
  store.dispatch(setTab(tab));
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const confirm = (isTicked = false) => {
    sent.length = 0;
    act(() => question.onPressYes?.(isTicked));
    const [removal] = sent.filter((action) => deleteDocumentList.match(action) || deleteSharedDocument.match(action));
    return (removal as { payload: object }).payload;
  };
  return { store, wrapper, confirm };
}

const own = { _id: 'd', name: 'Plan.pdf', documentType: 'PERSONAL', roleOfDocument: 'OWNER', isPersonal: true };
const shared = { ...own, roleOfDocument: 'EDITOR', isShared: true };
const zuravas = { ...own, documentType: 'ORGANIZATION', isPersonal: false, clientId: 'harbor' };
const teams = { ...own, documentType: 'ORGANIZATION_TEAM', isPersonal: false, clientId: 'team' };

test.each<[string, DocumentFilterTypes, DocumentData, boolean, RegExp, object]>([
  ['my own', MyDocument, own, false, /delete Plan.pdf document\?/, { clientId: 'me', isNotify: true }],
  ['shared with me', Shared, shared, false, /remove Plan.pdf document from view\?/, { documentIds: ['d'] }],
  ['shared, but starred', Starred, shared, false, /from view\?/, { clientId: 'me', isNotify: true }],
  ['starred and mine', Starred, own, false, /delete Plan.pdf/, { clientId: 'me', isNotify: true }],
  [
    "the Zurava's",
    Zurava,
    zuravas,
    true,
    /from Harbor Zurava\?/,
    { clientId: 'harbor', isNotify: true, orgName: 'Harbor' },
  ],
  ["the team's", Team, teams, true, /delete Plan.pdf/, { clientId: 'team', isNotify: false }],
])('removing a document: %s', (_, tab, document, isInZurava, title, request) => {
  const { wrapper, confirm } = start(tab, isInZurava);
  const { result } = renderHook(useRemoveDocument, { wrapper });
  act(() => void result.current(document));
  expect(question.title).toMatch(title);
  expect(confirm(true)).toMatchObject(request);
});

test("several of the Zurava's documents: selecting ends with the question, the answer still knows them", () => {
  const { store, wrapper, confirm } = start(Zurava, true);
  store.dispatch(setSelected([zuravas, { ...zuravas, _id: 'e' }]));
  const { result } = renderHook(useMultiSelect, { wrapper });
  act(() => void result.current.remove());
  expect(store.getState().home.selected).toEqual([]);
  expect(question.contentCheckbox).toBe('Notify administrators about this action');
  expect(confirm()).toMatchObject({ listDocIds: ['d', 'e'], clientId: 'harbor', orgName: 'Harbor', isNotify: false });
});
