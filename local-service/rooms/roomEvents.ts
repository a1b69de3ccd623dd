import type { Socket as Connection } from 'socket.io';
import type { Call } from '../server/Call';

export type RoomEvent = (payload: never, call: Call, connection: Connection) => unknown;

/** What the app tells over its socket, by event name. */
export const roomEvents: Record<string, RoomEvent> = {
  // The connection has announced its person already; these two only say it again.
  addUserToRoom: () => {},
  userLogin: () => {},
};
