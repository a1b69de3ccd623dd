/*
 * Checks that a refused upload makes `storeForSharing` resolve to false, show an error and end the
 * loading state.
 */
import { takeEvery } from 'redux-saga/effects';
import { AlertService } from '@/services/dialogs/alertService';
import { uploadFileToServer } from '@/state/document/documentSlice';
import { startFeature } from '../../jest/featureStore';
import { storeForSharing } from './storeCloudDocument';

const alert = jest.spyOn(AlertService, 'show').mockImplementation();

it('shows an error and stops loading if the upload fails', async () => {
  const store = await startFeature(function* refuse() {
    yield takeEvery(uploadFileToServer, ({ payload }) => payload.callbackFailure?.());
  });
  // A `file:` address is used directly, so neither a download nor a password check runs before the
  // upload.
  expect(await storeForSharing({ _id: 'a', service: 'google', signedUrl: 'file:///a.pdf' })).toBe(false);
  expect(alert.mock.calls[0][0].content).toBe('Failed to up the file to Tavix. Please try again!');
  expect(store.getState().app.loading).toBe(false);
});
