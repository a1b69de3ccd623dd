/*
 * Checks that a selection of access requests survives a tab change and shrinks when a request
 * disappears from the store. The real store and both share hooks run together, while a middleware
 * records what would be accepted. Of the two selected requests, `a` vanishes before the answer, so
 * just `b` may be sent.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { createAppStore } from '@/state/createAppStore';
import { acceptRequestPermission, setDocumentDetail, setRequestAccessList } from '@/state/document/documentSlice';
import { ShareOrgFilterTypes } from './sharingVocabulary';
import { useShareActions } from './useShareActions';
import { useShareScreen } from './useShareScreen';

const ana = { _id: 'a', email: 'ana@x', role: 'EDITOR' };
const bo = { _id: 'b', email: 'bo@x', role: 'VIEWER' };

it('accepts the selected requests with their roles, except those already handled', async () => {
  const sent: unknown[] = [];
  // Records the payload and passes each action on, so the reducers still run.
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    if (acceptRequestPermission.match(action)) sent.push(action.payload);
    return next(action);
  };
  const { store } = createAppStore(function* idle() {}, [record]);
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const { result } = await renderHook(
    () => {
      const screen = useShareScreen({ documentId: 'd', defaultTab: ShareOrgFilterTypes.Request }, false);
      return { ...screen, ...useShareActions(screen) };
    },
    { wrapper },
  );
  // The hook returns empty lists until the document has an id, so there would be nothing to select
  // without this.
  await act(() => store.dispatch(setDocumentDetail({ _id: 'd' })));
  await act(() => store.dispatch(setRequestAccessList([ana, bo])));
  await act(() => result.current.setSelected(result.current.people));
  await act(() => result.current.setTab(ShareOrgFilterTypes.Invited));
  // Stands for another user having answered request `a`.
  await act(() => store.dispatch(setRequestAccessList([bo])));
  await act(() => result.current.answer(result.current.selected, true));
  expect(sent).toMatchObject([{ requesterIds: ['b'], role: ['viewer'] }]);
  expect(result.current.selected).toEqual([]);
});
