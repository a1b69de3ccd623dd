/*
 * Checks removal at two levels. The first table calls removalOf directly and compares both the
 * wording and the request, because the same document gives different pairs depending on the tab
 * and on whether the menu or the selection bar is used. The other tests render useMultiSelect
 * against a store prepared by selectAmong, which also records the dispatched actions.
 */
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
/**
 * The tab is left out because each row of the table supplies its own.
 */
const inZurava: Omit<RemovalView, 'tab'> = {
  userId: 'me',
  workspace: { _id: 'harbor', isPersonal: false },
  organization,
  organizations: [{ organization }],
  team: { _id: 'team' },
};
/**
 * In the personal workspace the workspace id equals the user id, so an expected clientId of `me`
 * does not tell which of the two was used. The rows with inZurava do tell them apart.
 */
const atHome = { ...inZurava, workspace: { _id: 'me', isPersonal: true }, organization: undefined, team: undefined };

const own = { _id: 'd', name: 'A.pdf', documentType: 'PERSONAL', roleOfDocument: 'OWNER', isPersonal: true };
const shared = { ...own, roleOfDocument: 'EDITOR', isShared: true };
/**
 * The role is EDITOR, yet removal still deletes for everyone because of the document type. The
 * clientId matches the organization in the view, which the Zurava tab's rule requires.
 */
const zuravas = {
  ...own,
  documentType: 'ORGANIZATION',
  isPersonal: false,
  clientId: 'harbor',
  roleOfDocument: 'EDITOR',
};
const teams = { ...zuravas, documentType: 'ORGANIZATION_TEAM', clientId: 'team' };

/**
 * The patterns run against title, content and button label joined without spaces. They therefore
 * pin the question, the people affected and the final label in one go.
 */
const deletes = /^Are you sure you want to delete A.pdf document\?.*Your collaborators.*Delete$/;
const leaves = /^Are you sure you want to remove A.pdf document from view\?You can no longer.*Remove$/;
const fromZurava = /A.pdf.* from Harbor Zurava\?Your collaborators.*Remove$/;
/**
 * Without isNotify, the expectation also proves that the rule leaves the choice about notifying to
 * the user.
 */
const ofZurava = { clientId: 'harbor', orgName: 'Harbor' };
const mine = { clientId: 'me', isNotify: true };

type View = Omit<RemovalView, 'tab'>;
// Rows marked `menu` go through the rules for one document, rows marked `selection` through those
// for a selection. A shared document on the Shared tab shows the difference: the menu yields
// `leave`, the selection a request with the user's own id.
test.each<[string, DocumentData[], DocumentFilterTypes, View, 'menu' | 'selection', RegExp, Removal['request']]>([
  ["the user's own document (menu)", [own], MyDocument, atHome, 'menu', deletes, mine],
  ["the user's own document in a Zurava (selection)", [own], MyDocument, inZurava, 'selection', deletes, mine],
  ['a shared document (menu)', [shared], Shared, atHome, 'menu', leaves, 'leave'],
  ['a shared document in a Zurava (selection)', [shared], Shared, inZurava, 'selection', leaves, mine],
  ['a shared document found by a search', [shared], MyDocument, atHome, 'menu', deletes, 'leave'],
  ['a starred shared document', [shared], Starred, atHome, 'menu', leaves, mine],
  ["the user's own starred document", [own], Starred, inZurava, 'menu', deletes, mine],
  ['a starred Zurava document', [zuravas], Starred, inZurava, 'menu', deletes, { clientId: 'harbor', isNotify: true }],
  ['a Zurava document (menu)', [zuravas], Zurava, inZurava, 'menu', fromZurava, ofZurava],
  ['a Zurava document (selection)', [zuravas], Zurava, inZurava, 'selection', fromZurava, ofZurava],
  ['a team document (menu)', [teams], Team, inZurava, 'menu', deletes, { clientId: 'team', isNotify: false }],
  ['a team document (selection)', [teams], Team, inZurava, 'selection', deletes, { clientId: 'team', isNotify: false }],
  [
    'several documents',
    [own, own],
    MyDocument,
    atHome,
    'selection',
    /^Are you sure to remove these documents\?.*Remove$/,
    mine,
  ],
])(
  'asks the right question and sends the right request to remove %s',
  (_, documents, tab, view, from, words, expected) => {
    const { question, request } = removalOf(documents, { ...view, tab }, from === 'selection');
    expect(question.title + question.content + question.labelButtonYes).toMatch(words);
    expect(request).toEqual(expected);
  },
);

/**
 * Prepares a signed-in user with an organization, a team, a tab and a selection, then renders the
 * hook on that store. The generator passed to the store ends at once, so it reacts to none of the
 * actions. The recorder is in place before the setup, so `sent` may hold setup actions too and has
 * to be searched, not indexed.
 */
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

test('ends the selection when it asks about removing documents, and still removes them', () => {
  let question: ConfirmOptions = {};
  // The mock keeps the options and never calls onPressYes itself, so the test decides when the
  // user answers.
  jest.spyOn(ConfirmModalService, 'show').mockImplementation((options) => {
    question = options;
    return Promise.resolve('PressedYes');
  });
  const { store, sent, bar } = selectAmong(Zurava, [zuravas, { ...zuravas, _id: 'e' }]);
  act(() => bar.current.remove());
  // The selection must be empty while the question is still unanswered.
  expect(store.getState().home.selected).toEqual([]);
  // Harbor has 21 members, one above the limit of 20 in notifyLabel, so the label speaks of
  // administrators.
  expect(question.contentCheckbox).toBe('Notify administrators about this action');
  // By now the store's selection is empty, so the ids `d` and `e` must come from the documents
  // handed to remove earlier. The `false` is the user's choice about notifying and has to arrive
  // as isNotify.
  act(() => question.onPressYes?.(false));
  expect(sent.find(deleteDocumentList.match)).toMatchObject({
    payload: { listDocIds: ['d', 'e'], clientId: 'harbor', orgName: 'Harbor', isNotify: false },
  });
});

const inDrive = { ...own, service: 'google' };
// One drive document alone can be moved, but two documents with one in a drive hide Move, while
// canMove stays true because it depends on the tab and role. A plain member on the Zurava tab gets
// the opposite: Move is shown but not allowed.
test.each([
  ['a document in a cloud drive', MyDocument, [inDrive], 'member', true, true],
  ['a document in a cloud drive among others', MyDocument, [own, inDrive], 'member', false, true],
  ['Zurava documents, as an administrator', Zurava, [zuravas, zuravas], 'organization_admin', true, true],
  ['Zurava documents, as a member', Zurava, [zuravas, zuravas], 'member', true, false],
])('decides whether to show and to allow Move: %s', (_, tab, selected, role, showsMove, canMove) => {
  expect(selectAmong(tab, selected, role).bar.current).toMatchObject({ showsMove, canMove });
});
