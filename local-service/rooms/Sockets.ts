import type { Server as HttpServer } from 'node:http';
import { type Socket as Connection, Server } from 'socket.io';
import { readPayload, sentEvents } from '@/services/eventPayloads';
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

/** A plain service knows somebody only once they have said who they are. */
type ConnectionData = { session: Session | null; isNamed?: boolean };

const isRoomEvent = (name: string): name is RoomEventName => Object.hasOwn(roomEvents, name);

type Acknowledgement = { message: string; statusCode: number; code?: string };

/** The live connections of open apps. Who somebody is follows from the connection, never from what a message says. */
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
      // Refused at the door, the client goes on trying, as it does when the network is gone.
      allowRequest: (request, answer) => {
        const { searchParams } = new URL(request.url ?? '/', 'http://localhost');
        const session = this.service.sessions.byRefreshToken(searchParams.get('refreshToken') ?? '');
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

  /** Without a token somebody may still follow a link that is open to anyone. */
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
    // One after the other, as they were sent, however slowly each is answered.
    let before = Promise.resolve();
    connection.onAny((name: string, payload: unknown, confirm?: (answer: Acknowledgement) => void) => {
      before = before.then(() => {
        if (name === 'addUserToRoom') connection.data.isNamed = true;
        const call = new RequestContext(this.service, originOf(connection.request), this.sessionOf(connection));
        return this.receive(name, payload, call, connection, confirm);
      });
    });
  }

  private readable = (payload: unknown) =>
    this.service.faults.hasLimitation('bareFields') ? withoutExtensionFields(payload) : payload;

  /** Says how it went, unless fate lets the message vanish on its way. */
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
      // At once where that can be: nobody may hear of the next change before this answer, which tells of those so far.
      answer = { ...done, ...(result instanceof Promise ? await result : result) };
    } catch (error) {
      const { code, message, statusCode } = error instanceof ServiceError ? error : new ServiceError('internal_error');
      answer = { message, statusCode, code };
      if (!(error instanceof ServiceError)) console.error(`Socket event ${name}:`, error);
    }
    faults.log({ kind: 'socket', name, user: call.email, input: given, status: answer.statusCode });
    if (!plan?.drop && !plan?.losesAnswer && !faults.hasLimitation('confirmsNothing')) confirm?.(answer);
  }

  /** All devices of a person, or all but the one of the given session. */
  emitToUser(personId: string, event: string, payload: unknown, exceptSessionId = '') {
    for (const connection of this.connections()) {
      const session = this.sessionOf(connection);
      if (session?.personId === personId && session.id !== exceptSessionId) this.emitTo(connection, event, payload);
    }
  }

  /**
   * Everybody who has the document open, except the connection that it came from. What the document holds goes only to
   * those who may still read it; that access has changed is told to all.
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
      // Else the transport is cut, as a lost network would: the app's client then connects again by itself.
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
