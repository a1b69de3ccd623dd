/*
 * Checks that `useLiveSubscription` drops an event whose field is empty but delivers the next one
 * with content. `client.subscribe` is mocked, so the test sends events itself through the captured
 * `next`.
 */
import { renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { client } from '@/services/graphql/graphqlClient';
import { authenticationSuccess } from '@/state/authentication/authenticationSlice';
import { startFeature } from '../../../jest/featureStore';
import { useLiveSubscription } from './useLiveSubscription';

it('ignores events without content', async () => {
  const events: ((event: { data: unknown }) => void)[] = [];
  const subscribe = ({ next }: { next: (typeof events)[number] }) => {
    events.push(next);
    return { unsubscribe() {} };
  };
  jest.spyOn(client, 'subscribe').mockReturnValue({ subscribe } as never);
  const store = await startFeature();
  // Without a session the hook doesn't subscribe, which would leave `events` empty and `send`
  // undefined.
  store.dispatch(authenticationSuccess({ refreshToken: 'r', fetchTokenSuccess: true }));
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const onData = jest.fn();
  const subscription = { operation: {} as never, keyId: 'me', toVariables: () => ({}), onData };
  renderHook(() => useLiveSubscription<'newNotification'>(subscription), { wrapper });
  const [send] = events;
  send({ data: { newNotification: undefined } });
  expect(onData).not.toHaveBeenCalled();
  // Needs no timer: the dropped event never reached `batchEvent`, so no batch is open and this one
  // runs at once.
  send({ data: { newNotification: { _id: 'n' } } });
  expect(onData).toHaveBeenCalledTimes(1);
});
