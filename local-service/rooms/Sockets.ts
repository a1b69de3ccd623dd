import type { Server as HttpServer } from 'node:http';
import { type Socket as Connection, Server } from 'socket.io';
import { readPayload, sentEvents } from '@/services/socket/eventPayloads';
import { StoredFile } from '@/xfdf/pageSteps';
import type { Session } from '../account/Sessions';
import { withoutExtensionFields } from '../control/limitations';
import { documentRole } from '../database/access';
import { fail, ServiceError } from '../database/errors';
import type { Person } from '../database/records';
import { originOf } from '../server/http';
import { done } from '../server/operations';
import { RequestContext } from '../server/RequestContext';
import type { AllServices, RoomMessage, ServiceName } from '../server/services';
import { releaseDriveLocks } from './driveSync';
import type { RoomEventName } from './RoomEvent';
import { endStoring, roomEvents } from './roomEvents';
import { documentRoom } from './roomNames';

/** With the limitation `waitsForName`, a connection has no user until `isNamed` is set. */
type ConnectionData = { session: Session | null; isNamed?: boolean };

const isRoomEvent = (name: string): name is RoomEventName => Object.hasOwn(roomEvents, name);

type Acknowledgement = { message: string; statusCode: number; code?: string };

/** Socket connections of all apps. The user is always taken from the connection, never from a message. */
export class Sockets {
  private server: Server | null = null;

  constructor(private readonly service: AllServices) {
    service.sessions.onEnd((session) => this.disconnect((connection) => connection.data.session === session));
  }

  listen(http: HttpServer) {
    this.server = new Server(http, {
      transports: ['websocket'],
      cors: { origin: true },
      maxHttpBufferSize: 50_000_000,
      destroyUpgrade: false,
      // A rejected handshake looks like a network failure, so the client keeps trying to reconnect.
      allowRequest: (request, answer) => {
        // Not parsed as a URL: errors thrown here would end the process.
        const query = new URLSearchParams(request.url?.split('?')[1]);
        const session = this.service.sessions.byRefreshToken(query.get('refreshToken') ?? '');
        answer(null, !this.service.faults.isConnectionBlocked(session?.personId));
      },
    });
    this.server.use(async (connection, next) => {
      try {
        connection.data = { session: await this.identify(connection) } satisfies ConnectionData;
        next();
      } catch (error) {
        next(error as Error);
      }
    });
    this.server.on('connection', (connection) => this.handleConnection(connection));
  }

  /** Returns null for guests, who may still open documents by link. */
  private async identify({ handshake }: Connection): Promise<Session | null> {
    const refreshToken = String(handshake.query.refreshToken ?? '');
    if (!refreshToken) return null;
    const session = this.service.sessions.byRefreshToken(refreshToken);
    if (!session) throw new ServiceError('unauthorized');
    await this.service.sessions.checkXmb(session, String(handshake.query['x-mb'] ?? ''));
    return session;
  }

  private handleConnection(connection: Connection) {
    connection.on('disconnect', () => {
      endStoring(this.service, connection.id);
      releaseDriveLocks(this.service, connection.id);
    });
    // Process events in the order they were sent, however long each takes.
    let before = Promise.resolve();
    connection.onAny((name: string, payload: unknown, confirm?: (answer: Acknowledgement) => void) => {
      before = before
        .then(() => {
          if (name === 'addUserToRoom') connection.data.isNamed = true;
          const call = new RequestContext(this.service, originOf(connection.request), this.sessionOf(connection));
          return this.receive(name, payload, call, connection, confirm);
        })
        // An uncaught error would end the process, and all data with it.
        .catch((error) => console.error(`Socket event ${name}:`, error));
    });
  }

  private readable = (payload: unknown) =>
    this.service.faults.hasLimitation('bareFields') ? withoutExtensionFields(payload) : payload;

  /** Runs the event's handler and acknowledges the event, unless a planned fault prevents it. */
  private async receive(
    name: string,
    given: unknown,
    call: RequestContext<ServiceName>,
    connection: Connection,
    confirm?: (answer: Acknowledgement) => void,
  ) {
    const { faults } = this.service;
    const plan = faults.consume(name);
    await faults.delay(plan);
    let answer: Acknowledgement = done;
    try {
      if (plan?.code) throw new ServiceError(plan.code, plan.message, plan.statusCode);
      if (!isRoomEvent(name)) throw new ServiceError('not_found', `Nobody listens to ${name}.`);
      const payload = readPayload(sentEvents[name], this.readable(given)) ?? fail('invalid_input');
      const result = plan?.drop ? undefined : roomEvents[name](payload as never, call, connection);
      // Don't await synchronous results: the response lists all changes so far, so no newer change may be sent before
      // it.
      answer = { ...done, ...(result instanceof Promise ? await result : result) };
    } catch (error) {
      const { code, message, statusCode } = error instanceof ServiceError ? error : new ServiceError('internal_error');
      answer = { message, statusCode, code };
      if (!(error instanceof ServiceError)) console.error(`Socket event ${name}:`, error);
    }
    faults.log({ kind: 'socket', name, user: call.email, input: given, status: answer.statusCode });
    if (!plan?.drop && !plan?.losesAnswer && !faults.hasLimitation('confirmsNothing')) confirm?.(answer);
  }

  /** Sends an event to all devices of a user, except for the given session. */
  emitToUser(personId: string, event: string, payload: unknown, exceptSessionId = '') {
    for (const connection of this.connections()) {
      const session = this.sessionOf(connection);
      if (session?.personId === personId && session.id !== exceptSessionId) this.emitTo(connection, event, payload);
    }
  }

  /**
   * Sends an event to everyone who has the document open, except the sender. Users who have lost access receive it only
   * with `toAll`, which is meant for changes of access.
   */
  emitToRoom(documentId: string, event: string, payload: unknown, { sender, toAll }: RoomMessage = {}) {
    const document = this.service.database.documents.get(documentId);
    for (const connection of this.connections()) {
      if (connection === sender || !connection.rooms.has(documentRoom(documentId))) continue;
      if (toAll || (document && documentRole(this.service.database, this.personOf(connection), document))) {
        this.emitTo(connection, event, payload);
      }
    }
  }

  private emitTo(connection: Connection, event: string, payload: unknown) {
    const { faults } = this.service;
    const isOwnNews = Object.values<unknown>(StoredFile).includes((payload as { type?: unknown } | null)?.type);
    if (faults.hasLimitation('bareFields') && isOwnNews) return;
    for (let times = faults.hasLimitation('tellsTwice') ? 2 : 1; times > 0; times -= 1) {
      connection.emit(event, this.readable(payload));
    }
  }

  private sessionOf({ data }: Connection): Session | null {
    const { session, isNamed } = data as ConnectionData;
    return isNamed || !this.service.faults.hasLimitation('waitsForName') ? session : null;
  }

  private personOf(connection: Connection): Person | null {
    return this.service.database.people.get(this.sessionOf(connection)?.personId ?? '') ?? null;
  }

  connections(): Connection[] {
    return [...(this.server?.sockets.sockets.values() ?? [])];
  }

  list() {
    return this.connections().map((connection) => ({
      personId: (connection.data as ConnectionData).session?.personId,
      documentIds: [...connection.rooms].flatMap((room) => (room.startsWith('document ') ? room.slice(9) : [])),
    }));
  }

  disconnect(isMeant: (connection: Connection) => boolean) {
    for (const connection of this.connections()) {
      if (!isMeant(connection)) continue;
      // By default, close only the transport: clients take that for a network failure and reconnect by themselves.
      if (this.service.faults.hasLimitation('endsConnections')) connection.disconnect(true);
      else connection.conn.close();
    }
  }

  closeConnections(personId?: string) {
    this.disconnect((connection) => !personId || (connection.data as ConnectionData).session?.personId === personId);
  }

  close() {
    this.server?.close();
  }
}
