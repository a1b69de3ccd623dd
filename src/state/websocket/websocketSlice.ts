import type { PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';

// Every event has a payload of its own, which its listener knows.
// biome-ignore lint/suspicious/noExplicitAny: listeners of different payloads lie in one table
type SocketListener = (payload: any) => void;

export interface SocketRegistration {
  /** An event's name, or such a name, a hyphen and a document id. */
  key: string;
  callBack: SocketListener;
  /** Where two places listen to one event, each names itself and removes only its own listener. */
  owner?: string;
}

type SocketRemoval = string | Pick<SocketRegistration, 'key' | 'owner'>;

export interface WebsocketState {
  /** One listener for each owner of an event's key. A middleware keeps the connection in step. */
  listSocket: Record<string, Record<string, SocketListener>>;
}

const NO_OWNER = '';

export const initialState: WebsocketState = { listSocket: {} };

const websocketSlice = createAppSlice({
  name: 'websocket',
  initialState,
  reducers: {
    addSocketsOn({ listSocket }, { payload }: PayloadAction<SocketRegistration[]>) {
      for (const { key, callBack, owner = NO_OWNER } of payload) {
        listSocket[key] = { [owner]: callBack, ...listSocket[key] };
      }
    },
    removeSockets({ listSocket }, { payload }: PayloadAction<SocketRemoval[]>) {
      for (const removal of payload) {
        const { key, owner = NO_OWNER } = typeof removal === 'string' ? { key: removal } : removal;
        if (!listSocket[key]) continue;
        delete listSocket[key][owner];
        if (Object.keys(listSocket[key]).length === 0) delete listSocket[key];
      }
    },
    removeAllSockets: () => initialState,
    /** Puts the registered listeners on the present connection; the registry itself stays. */
    reconnectAllSockets: (state) => state,
  },
});

export const { addSocketsOn, removeSockets, removeAllSockets, reconnectAllSockets } = websocketSlice.actions;

export const websocketReducer = websocketSlice.reducer;
