import type { Socket as Connection } from 'socket.io';
import type { RequestContext } from '../server/RequestContext';

/** What it returns joins the answer to the sender. */
export type RoomEvent = (
  payload: never,
  call: RequestContext<'faults' | 'live' | 'push' | 'mail' | 'signedTokens' | 'sockets' | 'storage'>,
  connection: Connection,
) => void | object | Promise<void>;
