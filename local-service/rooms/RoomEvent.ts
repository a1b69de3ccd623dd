/*
 * Describes the handlers of room events. Names and payloads are derived from `sentEvents`, so an
 * event added there won't compile until `RoomEvents` has a handler for it.
 */
import type { Socket as Connection } from 'socket.io';
import type { PayloadOf, sentEvents } from '@/services/socket/eventPayloads';
import type { RequestContext } from '../server/RequestContext';

export type RoomEventName = keyof typeof sentEvents;

export type RoomEventPayload<Name extends RoomEventName> = PayloadOf<(typeof sentEvents)[Name]>;

/** Fields returned by a handler are added to the acknowledgement. */
export type RoomEvents = {
  /**
   * Only a synchronous handler can add fields, since the promise carries no value.
   */
  [Name in RoomEventName]: (
    payload: RoomEventPayload<Name>,
    call: RequestContext<'faults' | 'live' | 'push' | 'mail' | 'signedTokens' | 'sockets' | 'storage'>,
    connection: Connection,
  ) => void | object | Promise<void>;
};
