/*
 * Checks that overlapping work shares one overlay, which goes down with the last cover, and that
 * covers ended all at once can't affect later ones.
 */
import { setLoadingApp } from '@/state/app/appSlice';
import { startFeature } from '../../../jest/featureStore';
import { cover, coverMeanwhile, endCovers } from './covers';

it('shows the overlay until the last work under it has ended, well or not', async () => {
  const store = await startFeature();
  const isUp = () => store.getState().app.loading;
  const uncover = cover(setLoadingApp);
  await expect(coverMeanwhile(setLoadingApp, () => Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  // The rejected work has given up its own cover, but the first one still holds the overlay up.
  expect(isUp()).toBe(true);
  uncover();
  expect(isUp()).toBe(false);
});

it('takes it from nobody when work of somebody who has left ends late', async () => {
  const store = await startFeature();
  const endLate = cover(setLoadingApp);
  endCovers(setLoadingApp);
  expect(store.getState().app.loading).toBe(false);
  const uncover = cover(setLoadingApp);
  // This cover was already ended by `endCovers`, so ending it again must leave the new one alone.
  endLate();
  expect(store.getState().app.loading).toBe(true);
  uncover();
});
