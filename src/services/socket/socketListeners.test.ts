/*
 * Tests the path from the listener registry in the store, through the middleware, to the current
 * connection. The connection is a bare event emitter, so emitting on it plays a message from the
 * server. The session comes from a separate stand-alone state, which means that opening a
 * connection dispatches nothing to the store, and listeners move only with reconnectAllSockets.
 */
import { configureStore, type Middleware } from '@reduxjs/toolkit';
import { io } from 'socket.io-client';
import { initialState as authentication } from '@/state/authentication/authenticationSlice';
import type { RootState } from '@/state/rootReducer';
import { addSocketsOn, reconnectAllSockets, removeSockets, websocketReducer } from '@/state/websocket/websocketSlice';
import { setStoreAccess } from '../storeAccess';
import { socket } from './socketClient';
import { socketListeners } from './socketListeners';

// Jest runs this before the imports, so the emitter has to be required inside the factory.
jest.mock('socket.io-client', () => {
  // The emitter that Socket.IO uses. Its methods check the number of arguments.
  const { Emitter } = require('@socket.io/component-emitter');
  return { io: jest.fn(() => Object.assign(new Emitter(), { close: jest.fn(), io: {}, sendBuffer: [] })) };
});

const store = configureStore({
  reducer: { websocket: websocketReducer },
  // The registry keeps callbacks in actions and state, which the serializability check would
  // complain about.
  middleware: (getDefault) =>
    getDefault({ serializableCheck: false, immutableCheck: false }).concat(socketListeners as Middleware),
});

/**
 * A function, because each call to open creates another connection.
 */
const current = () => (io as jest.Mock).mock.results.at(-1)?.value;

const open = (session = {}) => {
  setStoreAccess({
    getState: () => ({ authentication: { ...authentication, ...session } }) as RootState,
    dispatch: jest.fn(),
  });
  socket.startConnectionWithQuery();
};

test('sends the session to the server when it connects, if there is one', () => {
  const query = () => (io as jest.Mock).mock.lastCall?.[1].query;
  open();
  expect(query()).toEqual({ 'x-mb': '' });
  open({ refreshToken: 'r', xmb: 'mb' });
  expect(query()).toEqual({ refreshToken: 'r', 'x-mb': 'mb' });
});

test('moves listeners to a new connection, and sends them each valid event once', () => {
  const team = jest.fn();
  const viewer = jest.fn();
  open();
  store.dispatch(addSocketsOn([{ key: 'deleteTeam', callBack: team }]));
  store.dispatch(addSocketsOn([{ key: 'deleteTeam', callBack: viewer, owner: 'viewer' }]));
  // Registered without an owner, like the first one, so it must not replace it. If it did, the
  // next event to arrive would fail the test.
  store.dispatch(addSocketsOn([{ key: 'deleteTeam', callBack: jest.fn(() => fail('the first one holds')) }]));
  open();
  current().emit('deleteTeam', { teamId: 'one' });
  // The new connection has no listeners yet.
  expect(team).not.toHaveBeenCalled();

  store.dispatch(reconnectAllSockets());
  // The second dispatch finds listeners already attached. Unless they were removed first, 'two'
  // would arrive twice.
  store.dispatch(reconnectAllSockets());
  current().emit('deleteTeam', { teamId: 'two', members: null });
  // A numeric teamId is invalid, so neither listener gets this event. In the one before, the null
  // field is dropped and the rest delivered.
  current().emit('deleteTeam', { teamId: 2 });
  store.dispatch(removeSockets([{ key: 'deleteTeam', owner: 'viewer' }]));
  current().emit('deleteTeam', { teamId: 'three' });
  expect(team.mock.calls).toEqual([[{ teamId: 'two' }], [{ teamId: 'three' }]]);
  expect(viewer.mock.calls).toEqual([[{ teamId: 'two' }]]);
});
