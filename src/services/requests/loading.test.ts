import { setLoadingApp } from '@/state/app/appSlice';
import { startFeature } from '../../../jest/featureStore';
import { startLoading, stopAllLoading, whileLoading } from './loading';

it('shows the overlay until the last work under it has ended, well or not', async () => {
  const store = await startFeature();
  const isUp = () => store.getState().app.loading;
  const stopLoading = startLoading(setLoadingApp);
  await expect(whileLoading(setLoadingApp, () => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  expect(isUp()).toBe(true);
  stopLoading();
  expect(isUp()).toBe(false);
});

it('takes it from nobody when work of somebody who has left ends late', async () => {
  const store = await startFeature();
  const endLate = startLoading(setLoadingApp);
  stopAllLoading(setLoadingApp);
  expect(store.getState().app.loading).toBe(false);
  const stopLoading = startLoading(setLoadingApp);
  endLate();
  expect(store.getState().app.loading).toBe(true);
  stopLoading();
});
