import type { Middleware } from '@reduxjs/toolkit';
import type { RootState } from '@/state/rootReducer';
import { reconnectAllSockets, type WebsocketState } from '@/state/websocket/websocketSlice';
import { socket } from './socketClient';

type Registry = WebsocketState['listSocket'];

const listEntries = (registry: Registry) =>
  Object.entries(registry).flatMap(([key, listeners]) =>
    Object.entries(listeners).map(([owner, callBack]) => ({ key, owner, callBack })),
  );

function updateListeners(before: Registry, after: Registry) {
  for (const { key, owner, callBack } of listEntries(before)) {
    if (after[key]?.[owner] !== callBack) socket.removeListener(key, callBack);
  }
  for (const { key, owner, callBack } of listEntries(after)) {
    if (before[key]?.[owner] !== callBack) socket.on(key, callBack);
  }
}

/** Removes all listeners first: a new connection has none, but one that has reconnected may still have them. */
function reattachListeners(registry: Registry) {
  Object.keys(registry).forEach((key) => {
    socket.removeListener(key);
  });
  for (const { key, callBack } of listEntries(registry)) {
    socket.on(key, callBack);
  }
}

/** Attaches the listeners registered in the store to the Socket.IO connection, and removes unregistered ones. */
export const socketListeners: Middleware<object, RootState> = (store) => (next) => (action) => {
  const before = store.getState().websocket.listSocket;
  const result = next(action);
  const after = store.getState().websocket.listSocket;
  if (reconnectAllSockets.match(action)) {
    reattachListeners(after);
  } else if (before !== after) {
    updateListeners(before, after);
  }
  return result;
};
