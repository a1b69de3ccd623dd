import type { Socket as Connection } from 'socket.io';
import type { Call } from '../server/Call';

/** What it returns joins the answer to the sender. */
export type RoomEvent = (
  payload: never,
  call: Call<'fate' | 'live' | 'push' | 'mail' | 'signedTokens' | 'sockets' | 'storage'>,
  connection: Connection,
) => void | object | Promise<void>;
