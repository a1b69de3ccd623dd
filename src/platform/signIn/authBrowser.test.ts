/*
 * Plays through a sign-in whose browser reports `dismiss` before the provider's page has finished.
 * The mocked browser captures the request's `state`, and `follow` stands for a link that opens the
 * app.
 */
import { openAuthSessionAsync } from 'expo-web-browser';
import { type EmitterSubscription, Linking } from 'react-native';
import { authBrowser } from './authBrowser';

jest.mock('expo-web-browser', () => ({
  openAuthSessionAsync: jest.fn(),
  getCustomTabsSupportingBrowsersAsync: async () => ({ browserPackages: [] }),
}));

/**
 * Points to the registered listener, and does nothing again once that subscription is removed.
 */
let follow = (_url: string) => {};
jest.spyOn(Linking, 'addEventListener').mockImplementation((_event, listener) => {
  follow = (url) => listener({ url });
  return { remove: () => (follow = () => {}) } as unknown as EmitterSubscription;
});

it('accepts the code of a sign-in page that finishes after its browser was dismissed', async () => {
  let state = '';
  jest.mocked(openAuthSessionAsync).mockImplementation(async (url) => {
    state = new URL(url).searchParams.get('state') ?? '';
    return { type: 'dismiss' } as never;
  });
  const onLateCode = jest.fn();
  const question = {
    clientId: 'app',
    authorizationEndpoint: 'https://id.example/authorize',
    returnUrl: 'tavix://login',
    onLateCode,
  };
  await expect(authBrowser.requestCode(question)).rejects.toThrow('dismiss');
  // The first link carries a foreign `state`, the second the right one but not the return URL.
  // Neither may end the listening.
  follow('tavix://login?code=foreign&state=other');
  follow(`tavix://viewer/a?code=b&state=${state}`);
  expect(onLateCode).not.toHaveBeenCalled();
  follow(`tavix://login?code=own&state=${state}`);
  // The same link again: the listener was removed at the first code, so `onLateCode` runs once.
  follow(`tavix://login?code=own&state=${state}`);
  expect(onLateCode.mock.calls).toEqual([['own']]);
});
