import { type Socket as Connection, io, type ManagerOptions, type SocketOptions } from 'socket.io-client';
import { PublicKey } from '@/platform/configuration';
import { Listeners } from '@/platform/listeners';
import type { BasicResponse } from '@/state/records';
import { Crashlog } from './crashlog';
import { readPayload, receivedEvents } from './eventPayloads';
import { SocketEvent } from './socketEvent';
import { getState } from './storeAccess';

// Every event has a payload of its own, which its listener knows.
// biome-ignore lint/suspicious/noExplicitAny: one road for all events
type Listener = (...payload: any[]) => void;

/** A service that confirms anything has done so by then. */
const FIRST_ACK_TIMEOUT_MS = 3000;

/** So long it takes to come back to a service that has ended the connection itself. */
const RECONNECT_DELAY_MS = 1000;

/**
 * Passes on what an event's listener can read, and reports the rest: one broken message must not stop the others. The
 * emitter finds the listener by `fn`, as it does for those that run once.
 */
const withCheckedPayload = (event: string, listener: Listener): Listener =>
  Object.assign(
    (given: unknown) => {
      // Some names end in a hyphen and a document id.
      const fields = receivedEvents[event.split('-')[0]];
      const payload = fields ? readPayload(fields, given) : given;
      if (fields && !payload) Crashlog.reportError(new Error(`Unreadable event: ${event}`));
      else listener(payload);
    },
    { fn: listener },
  );

/** Holds the one live connection. It can be replaced at any time, so nobody else may keep it. */
class Socket {
  private connection?: Connection;
  private reconnectTimer?: ReturnType<typeof setTimeout>;
  private readonly connectListeners = new Listeners();
  /** The service wants nothing more to do with this session. Without a connection it can't say so in any other way. */
  onRejected = () => {};
  /**
   * Whether this service says when a message has arrived. Without that, a lost one can't be told from the others. Known
   * with its first word, or when none comes.
   */
  sendsAcknowledgements?: boolean;
  /** When a connection was last found to be gone. */
  lostAt = 0;

  startConnection(options: Partial<ManagerOptions & SocketOptions> = {}) {
    return io(PublicKey().SOCKET_URL, { transports: ['websocket'], forceNew: true, ...options });
  }

  closeConnection() {
    clearTimeout(this.reconnectTimer);
    // First the transport: a farewell to a server that is closing it too, as at a sign-out, would be an error.
    this.connection?.io.engine?.close();
    this.connection?.close();
  }

  /** Listeners stay with the old connection until the registry puts them on the new one. */
  startConnectionWithQuery() {
    this.closeConnection();
    const { refreshToken, xmb } = getState().authentication;
    const connection = this.startConnection({ query: { ...(refreshToken && { refreshToken }), 'x-mb': xmb } });
    this.connection = connection;
    this.announce(connection);
    connection.on('connect', () => this.connectListeners.emit());
    connection.on('disconnect', (reason) => {
      this.lostAt = Date.now();
      this.announce(connection);
      // A lost network is tried again by itself. A farewell isn't: if the session has ended, the door says so.
      if (reason === 'io server disconnect')
        this.reconnectTimer = setTimeout(() => connection.connect(), RECONNECT_DELAY_MS);
    });
    connection.on('connect_error', () => {
      // The same goes for a refusal at the door.
      if (!connection.active) this.onRejected();
    });
  }

  /**
   * Says who this is, ahead of all that waits for the next connection: the service takes nothing in the name of somebody
   * whom it doesn't know, and gives nobody's messages to others.
   */
  private announce(connection: Connection) {
    const userId = getState().authentication.currentUser._id;
    const waiting = connection.sendBuffer.splice(0);
    if (userId) {
      // Whether it is answered tells as soon as can be what to expect of this service.
      this.emit(SocketEvent.ADD_USER_TO_ROOM, { userId }, () => {});
      this.emit(SocketEvent.USER_LOGIN, { userId });
    }
    connection.sendBuffer.push(...waiting);
  }

  /** Runs at every connection and reconnection, also of a connection that replaces this one. */
  readonly onConnect = this.connectListeners.add;

  /**
   * `onAnswer` runs when the message has arrived. The service may not say how it went, or nothing ever: then it has the
   * message as soon as it is sent. One that was only slow is heard all the same: `onAnswer` then runs once more.
   */
  emit<Answer extends object = BasicResponse>(
    event: string,
    payload?: unknown,
    onAnswer?: (answer?: Answer | null) => void,
  ) {
    const { connection } = this;
    if (!onAnswer) {
      connection?.emit(event, payload);
      return;
    }
    connection?.emit(event, payload, (given?: Answer | null) => {
      this.sendsAcknowledgements = true;
      onAnswer(given);
    });
    if (this.sendsAcknowledgements) return;
    const endWaiting = () => {
      if (this.sendsAcknowledgements || connection !== this.connection || !this.connected()) return;
      this.sendsAcknowledgements = false;
      onAnswer();
    };
    if (this.sendsAcknowledgements === undefined) setTimeout(endWaiting, FIRST_ACK_TIMEOUT_MS);
    else endWaiting();
  }

  on(event: string, listener: Listener) {
    this.connection?.on(event, withCheckedPayload(event, listener));
  }

  /** Without a listener, all of the event's are taken off. */
  removeListener(event: string, listener?: Listener) {
    // It counts its arguments: given an undefined listener, it would take off only one.
    if (listener) this.connection?.off(event, listener);
    else this.connection?.off(event);
  }

  off(event: string) {
    this.removeListener(event);
  }

  connected() {
    return Boolean(this.connection?.connected);
  }
}

export const socket = new Socket();
