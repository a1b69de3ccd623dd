import { appReducer, initialState, setForceUpdateVersion, setUserSkipReceiveNotifyUpdate } from './appSlice';

jest.mock('@/platform/settings/appVersion', () => ({ getPackageVersion: () => '3.15.1' }));

const announce = (version: string, requiredUpdate: boolean, releasedTimestamp = 1) =>
  setForceUpdateVersion({ version, requiredUpdate, releasedTimestamp, showOptionalUpdate: true });

it.each([
  ['3.15.1', true, false, false],
  ['3.15.9', true, false, true],
  ['3.16.0', true, true, true],
  ['4.0.0', true, true, false],
  ['4.0.0', false, false, false],
  ['3.14.9', true, false, false],
  ['3.16', true, true, true],
  ['three', true, false, false],
])('decides whether to require or offer version %s, forced: %s', (version, forced, required, offered) => {
  const state = appReducer(initialState, announce(version, forced));
  expect(state).toMatchObject({ semanticVersion: version, requiredUpdate: required, receiveOptionalUpdate: offered });
});

it('offers a skipped update again only for a later release', () => {
  const skipped = appReducer(appReducer(initialState, announce('3.16.0', false)), setUserSkipReceiveNotifyUpdate());
  const offeredAt = (released: number) =>
    appReducer(skipped, announce('3.16.0', false, released)).receiveOptionalUpdate;
  expect(skipped.receiveOptionalUpdate).toBe(false);
  expect([offeredAt(1), offeredAt(2)]).toEqual([false, true]);
});
