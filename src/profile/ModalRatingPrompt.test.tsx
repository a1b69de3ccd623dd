/*
 * Tests the rating prompt together with its sagas, a real store and a fake service. The first two
 * tests open the dialog, press through it and compare the requests sent, with and without store
 * reviews. The last one renders nothing and checks only how the state is refreshed from the
 * server. The service and the dialogs' state are shared, so earlier calls are cleared and closing
 * dialogs awaited.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { storeReview } from '@/platform/storeReview';
import { RatingService } from '@/services/dialogs/ratingService';
import { scheduleRatingPrompt } from '@/services/ratingPrompt';
import { getRatingMetaDataState } from '@/state/authentication/authenticationSelectors';
import { authenticationSuccess, updateMobileFeedbackMetaData } from '@/state/authentication/authenticationSlice';
import { PortalHost } from '@/ui/dialogs/PortalHost';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import { FakeService, flushPromises, startFeature, user } from '../../jest/featureStore';
import { hubspotSagas } from './feedbackSaga';
import { ModalRatingPrompt } from './ModalRatingPrompt';
import { ratingSagas } from './ratingSaga';

const service = new FakeService();

/** Waits until the dialog has closed and taps aren't blocked any more. */
const untilClosed = () =>
  act(async () => {
    // Flushes at least once, as the guard may start blocking only after pending promises have run.
    do await flushPromises();
    while (tapGuard.isBlocking.get());
  });

/**
 * Opens the prompt for a user whose status is `OPEN` and returns the means to answer it.
 */
async function ask(hasStoreReview: boolean) {
  service.calls.length = 0;
  service.respondWith({
    UpdateMobileFeedbackModalStatus: {},
    saveHubspotProperties: { saveHubspotProperties: { statusCode: 200, message: '' } },
  });
  jest.spyOn(storeReview, 'isAvailable').mockResolvedValue(hasStoreReview);
  // Spying again on the same method can return the existing spy, so `mockClear` drops the calls of
  // an earlier test. The mocked result keeps the real review dialog out.
  const review = jest.spyOn(storeReview, 'request').mockClear().mockResolvedValue();
  // The sagas must be running before the first dispatch, or they would miss the action.
  const store = await startFeature(ratingSagas, hubspotSagas);
  store.dispatch(updateMobileFeedbackMetaData({ status: 'OPEN' }));
  render(
    <Provider store={store}>
      <PortalHost />
      <ModalRatingPrompt />
    </Provider>,
  );
  await act(async () => RatingService.openRatingPrompt());
  // The previous test's prompt may still be closing.
  await untilClosed();
  // Waits 50 ms of real time for what the press sets off, then until the dialog has closed.
  const press = async (label: string) => {
    await act(async () => {
      fireEvent.press(screen.getByText(label));
      await new Promise((resolve) => setTimeout(resolve, 50));
    });
    await untilClosed();
  };
  return { press, review };
}

/**
 * The expected final answer. Comparing with `[done]` also proves that it is sent exactly once.
 */
const done = { input: { status: 'HIDE', isRateLater: false } };

it('asks a satisfied user for a store review if the store supports reviews', async () => {
  const { press, review } = await ask(true);
  await press(' Love it!');
  expect(review).toHaveBeenCalled();
  expect(service.variablesOf('UpdateMobileFeedbackModalStatus')).toEqual([done]);
});

it('asks for written feedback if the store supports no reviews', async () => {
  const { press, review } = await ask(false);
  await press(' Love it!');
  // A rating alone sends nothing here: the status is saved only along with the written feedback.
  expect(service.calls).toEqual([]);
  await act(async () => fireEvent.changeText(screen.getByPlaceholderText(/Add as much detail/), 'Fast'));
  await press('Send feedback');
  expect(review).not.toHaveBeenCalled();
  expect(service.variablesOf('UpdateMobileFeedbackModalStatus')).toEqual([done]);
  expect(service.variablesOf('saveHubspotProperties')).toEqual([
    { input: { key: 'tavix_mobile_positive_feedback', value: 'Fast' } },
  ]);
});

it('does not ask a user who has already responded on another device', async () => {
  service.calls.length = 0;
  // The same user with another status: the store starts with `NEVER_INTERACT`, while the server
  // answers `HIDE`.
  const withStatus = (status: string) => ({ ...user, metadata: { rating: { mobileFeedbackModalStatus: { status } } } });
  service.respondWith({ getMe: { getMe: { user: withStatus('HIDE') } } });
  const store = await startFeature(ratingSagas);
  store.dispatch(authenticationSuccess({ currentUser: withStatus('NEVER_INTERACT') }));
  scheduleRatingPrompt('viewer');
  await flushPromises();
  // No update may be sent, as it would overwrite the answer from the other device.
  expect(service.variablesOf('UpdateMobileFeedbackModalStatus')).toEqual([]);
  // `HIDE` can only come from the `getMe` response, so this shows that the user was fetched again.
  expect(getRatingMetaDataState(store.getState())?.status).toBe('HIDE');
});
