import type { Action } from '@reduxjs/toolkit';
import { put } from 'redux-saga/effects';
import { setIsNotifyInvitedList, setIsNotifyMemberList } from '@/state/notification/notificationSlice';
import type { Sharee } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { typedSelect } from '@/state/typedEffects';
import { selectSharedDocument } from './shareView';
import { asMember, asPerson, type SharePerson } from './sharingRules';

/** Dispatches the change unless the user has opened another document. */
export function* putIfDocumentOpen(documentId: string, change: Action) {
  const { _id } = yield* selectSharedDocument(documentId);
  if (_id) yield put(change);
}

/** Hides people in a list, or restores them at their old positions. Other changes to the list are kept. */
export const hidePeople = (
  documentId: string,
  people: Sharee[],
  isRemoved: (person: Sharee) => boolean,
  readList: (state: RootState) => Sharee[],
  storeList: (list: Sharee[]) => Action,
) =>
  function* showRemoval(areRemoved: boolean) {
    const list = (yield* typedSelect(readList)).filter((person) => !(areRemoved && isRemoved(person)));
    for (const [index, person] of areRemoved ? [] : people.entries()) {
      const isMissing = isRemoved(person) && !list.some(({ _id }) => _id === person._id);
      if (isMissing) list.splice(index, 0, person);
    }
    yield* putIfDocumentOpen(documentId, storeList(list));
  };

/** Shows a dot on each list that has new people. */
export function* markListsWithNewPeople(isNew: (person: SharePerson) => boolean) {
  const { peopleInvitedList, shareesDocument } = yield* typedSelect((state) => state.document);
  if (peopleInvitedList.map(asPerson).some(isNew)) yield put(setIsNotifyInvitedList(true));
  if (shareesDocument.map(asMember).some(isNew)) yield put(setIsNotifyMemberList(true));
}
