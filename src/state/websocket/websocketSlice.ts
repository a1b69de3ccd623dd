import type { PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';

// Payload types differ by event, and each listener knows its own.
// biome-ignore lint/suspicious/noExplicitAny: one registry holds listeners with different payloads
type SocketListener = (payload: any) => void;

export interface SocketRegistration {
  /** An event name, or for events of a single document, the name followed by a hyphen and the document ID. */
  key: string;
  callBack: SocketListener;
  /** Set if several modules listen to the same event, so that each removes only its own listener. */
  owner?: string;
}

type SocketRemoval = string | Pick<SocketRegistration, 'key' | 'owner'>;

export interface WebsocketState {
  /** Listeners by event key and owner. The `socketListeners` middleware attaches them to the connection. */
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
    /** Attaches all registered listeners to the current connection. The middleware does that, not the reducer. */
    reconnectAllSockets: (state) => state,
  },
});

export const { addSocketsOn, removeSockets, removeAllSockets, reconnectAllSockets } = websocketSlice.actions;

export const websocketReducer = websocketSlice.reducer;
