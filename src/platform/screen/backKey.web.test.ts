/*
 * Checks, by going back in the window's history, that handlers run from newest to oldest until one
 * returns true.
 */
import { addBackHandler } from './backKey';

const goBack = () =>
  new Promise((resolve) => {
    // Resolves a task later, so that the other popstate listeners have run before the calls are
    // counted.
    window.addEventListener('popstate', () => setTimeout(resolve), { once: true });
    window.history.back();
  });

test('calls the newest handler first whenever the user goes back in the browser', async () => {
  const older = jest.fn(() => true);
  const newer = jest.fn(() => false);
  addBackHandler(older);
  const remove = addBackHandler(newer);
  await goBack();
  // Had the older handler run first, its true would have left the newer one at 0 calls.
  expect([newer, older].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  remove();
  await goBack();
  expect([newer, older].map(({ mock }) => mock.calls.length)).toEqual([1, 2]);
});
