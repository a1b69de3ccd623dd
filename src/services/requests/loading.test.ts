/*
 * Checks that a loading flag counts its running tasks, and that tasks dropped by `stopAllLoading`
 * no longer influence it.
 */
import { setLoadingApp } from '@/state/app/appSlice';
import { startFeature } from '../../../jest/featureStore';
import { startLoading, stopAllLoading, whileLoading } from './loading';

it('shows the loading overlay until the last task has ended, even with an error', async () => {
  const store = await startFeature();
  const isUp = () => store.getState().app.loading;
  const stopLoading = startLoading(setLoadingApp);
  await expect(whileLoading(setLoadingApp, () => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  // Two tasks held the flag and the failed one has left, so one remains.
  expect(isUp()).toBe(true);
  stopLoading();
  expect(isUp()).toBe(false);
});

it('keeps the overlay of a new task if a task of an earlier user ends', async () => {
  const store = await startFeature();
  const endLate = startLoading(setLoadingApp);
  stopAllLoading(setLoadingApp);
  expect(store.getState().app.loading).toBe(false);
  const stopLoading = startLoading(setLoadingApp);
  // `stopAllLoading` emptied the set, so this task finds nothing to delete and the flag stays up
  // for the new one.
  endLate();
  expect(store.getState().app.loading).toBe(true);
  stopLoading();
});
