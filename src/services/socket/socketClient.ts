import { type Socket as Connection, io, type ManagerOptions, type SocketOptions } from 'socket.io-client';
import { Listeners } from '@/platform/basics/listeners';
import { PublicKey } from '@/platform/settings/configuration';
import type { BasicResponse } from '@/state/records';
import { Crashlog } from '../errors/crashlog';
import { currentUserId } from '../requests/currentUser';
import { getState } from '../storeAccess';
import { fieldsOfReceived, readPayload } from './eventPayloads';
import { SocketEvent } from './socketEvent';

// Payload types differ by event, and each listener knows its own.
// biome-ignore lint/suspicious/noExplicitAny: one type for the listeners of all events
type Listener = (...payload: any[]) => void;

/** A service that sends acknowledgements sends the first one within this time. */
const FIRST_ACK_TIMEOUT_MS = 3000;

/** Delay before reconnecting after the server has closed the connection. */
const RECONNECT_DELAY_MS = 1000;

/**
 * Validates an event's payload before calling the listener. Invalid events are reported and skipped, so that later ones
 * still arrive. `fn` lets the emitter find the original listener when it is removed.
 */
const withCheckedPayload = (event: string, listener: Listener): Listener =>
  Object.assign(
    (given: unknown) => {
      const fields = fieldsOfReceived(event);
      const payload = fields ? readPayload(fields, given) : given;
      if (fields && !payload) Crashlog.reportError(new Error(`Unreadable event: ${event}`));
      else listener(payload);
    },
    { fn: listener },
  );

/**
 * Manages the app's only Socket.IO connection. Don't keep a reference to the connection itself, because it can be
 * replaced at any time.
 */
class Socket {
  private connection?: Connection;
  /** The user whose session the connection has, or '' for guests. */
  private userId = '';
  private reconnectTimer?: ReturnType<typeof setTimeout>;
  private readonly connectListeners = new Listeners();
  /** Called when the server rejects the connection, which means that the session has ended. */
  onRejected = () => {};
  /**
   * Whether the server acknowledges messages. If not, a lost message can't be detected. Undefined until the first
   * acknowledgement or its timeout.
   */
  sendsAcknowledgements?: boolean;
  /** When the connection was lost last, by `performance.now()`. */
  lostAt = 0;

  startConnection(options: Partial<ManagerOptions & SocketOptions> = {}) {
    return io(PublicKey().SOCKET_URL, { transports: ['websocket'], forceNew: true, ...options });
  }

  closeConnection() {
    clearTimeout(this.reconnectTimer);
    // Close the transport first: the disconnect packet would cause an error if the server is closing the connection
    // too, as on sign-out.
    this.connection?.io.engine?.close();
    this.connection?.close();
  }

  /** Opens a new connection. The `socketListeners` middleware must then attach the listeners again. */
  startConnectionWithQuery() {
    this.closeConnection();
    const { refreshToken, xmb } = getState().authentication;
    this.userId = currentUserId();
    const connection = this.startConnection({ query: { ...(refreshToken && { refreshToken }), 'x-mb': xmb } });
    this.connection = connection;
    this.announce(connection);
    connection.on('connect', () => this.connected() && this.connectListeners.emit());
    connection.on('disconnect', (reason) => {
      this.lostAt = performance.now();
      this.announce(connection);
      // Socket.IO reconnects after a network failure, but not when the server has closed the connection.
      if (reason === 'io server disconnect')
        this.reconnectTimer = setTimeout(() => connection.connect(), RECONNECT_DELAY_MS);
    });
    connection.on('connect_error', () => {
      // Socket.IO doesn't retry either if the server has rejected the connection.
      if (!connection.active) this.onRejected();
    });
  }

  /** Identifies the user before buffered messages are sent, because the server ignores those from unknown users. */
  private announce(connection: Connection) {
    const userId = currentUserId();
    const waiting = connection.sendBuffer.splice(0);
    if (userId) {
      // Requests an acknowledgement, to find out early whether this server sends them.
      this.emit(SocketEvent.ADD_USER_TO_ROOM, { userId }, () => {});
      this.emit(SocketEvent.USER_LOGIN, { userId });
    }
    connection.sendBuffer.push(...waiting);
  }

  /** Subscribes to every connect and reconnect, also of later connections. Returns the unsubscribe function. */
  readonly onConnect = this.connectListeners.add;

  /**
   * `onAnswer` is called with the server's acknowledgement, or without arguments if the server doesn't send any. If the
   * first acknowledgement is late, it is called twice.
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

  /** Resolves once it is known whether the server acknowledges messages. Never, if the connection breaks before. */
  acknowledges() {
    return new Promise<boolean>((resolve) => {
      const { sendsAcknowledgements } = this;
      if (sendsAcknowledgements !== undefined) return resolve(sendsAcknowledgements);
      this.emit(SocketEvent.ADD_USER_TO_ROOM, { userId: currentUserId() }, () =>
        resolve(this.sendsAcknowledgements === true),
      );
    });
  }

  on(event: string, listener: Listener) {
    this.connection?.on(event, withCheckedPayload(event, listener));
  }

  /** Without `listener`, all listeners of the event are removed. */
  removeListener(event: string, listener?: Listener) {
    // `off` checks the number of arguments: with an undefined listener, it wouldn't remove all of them.
    if (listener) this.connection?.off(event, listener);
    else this.connection?.off(event);
  }

  off(event: string) {
    this.removeListener(event);
  }

  /**
   * False if the user has signed in since the connection was opened. The server would take their messages for a guest's
   * and reject them. Another connection follows soon.
   */
  connected() {
    return Boolean(this.connection?.connected) && this.userId === currentUserId();
  }
}

export const socket = new Socket();
