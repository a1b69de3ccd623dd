import { call, put } from 'redux-saga/effects';
import { acquireLock } from '@/platform/basics/lock';
import { ToastService } from '@/services/dialogs/toastService';
import { RejectedError } from '@/services/requests/rejection';
import { retryTemporaryFailures } from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage, withLoading } from '@/services/requests/sagaDecorators';
import { updateAvatar, updateUserStart } from '@/state/authentication/authenticationSlice';
import { takeEveryInSession, takeLatestInSession } from '@/state/authentication/sessionEffects';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import {
  removeAvatar,
  setLoadingUploadProfilePicture,
  updateUser,
  uploadAvatarToServer,
} from '@/state/profile/profileSlice';
import { typedCall } from '@/state/typedEffects';
import { createFileFormData } from './createFileFormData';
import { removeAvatarApi, updateUserAPI, uploadAvatarToServerApi } from './profileApi';

function* updateUserSaga({ payload: { name, oldName = '' } }: ReturnType<typeof updateUser>) {
  yield put(updateUserStart(name));
  try {
    yield* retryTemporaryFailures(() => typedCall(updateUserAPI, name));
  } catch (error) {
    yield put(updateUserStart(oldName));
    throw error;
  }
  NavigationService.leave(RouteName.CHANGE_NAME);
  ToastService.success({ msg: 'Change name successfully' });
}

/** The old avatar stays until the new one has been uploaded. */
function* uploadAvatarToServerSaga({ payload: { image } }: ReturnType<typeof uploadAvatarToServer>) {
  const form = yield* typedCall(createFileFormData, { name: image.filename, path: image.path, type: image.mime });
  const sending = new AbortController();
  try {
    const { data } = yield* retryTemporaryFailures(() => typedCall(uploadAvatarToServerApi, form, sending.signal));
    if (!data.remotePath) throw new RejectedError();
    yield put(updateAvatar(data.remotePath));
    ToastService.success({ msg: 'Update successfully' });
  } finally {
    // If a newer upload cancels this one, abort the request, so that it can't overwrite the newer avatar.
    sending.abort();
  }
}

function* removeAvatarSaga() {
  yield* retryTemporaryFailures(() => typedCall(removeAvatarApi));
  yield put(updateAvatar(''));
}

/** Runs avatar changes one after the other, because a late removal would delete a newer avatar. */
const runInOrder = <Args extends unknown[]>(saga: (...args: Args) => Generator) =>
  function* lockedSaga(...args: Args) {
    const lock = acquireLock('tavix-profile-picture');
    try {
      yield lock;
      yield call(saga, ...args);
    } finally {
      // If the saga was cancelled while waiting, the lock is acquired later and must still be released.
      void lock.then((release) => release());
    }
  };

export function* profileSagas() {
  yield takeEveryInSession(updateUser, withAppLoading(withErrorMessage(updateUserSaga)));
  const upload = withLoading(setLoadingUploadProfilePicture, runInOrder(withErrorMessage(uploadAvatarToServerSaga)));
  yield takeLatestInSession(uploadAvatarToServer, upload);
  yield takeLatestInSession(removeAvatar, runInOrder(withErrorMessage(removeAvatarSaga)));
}
