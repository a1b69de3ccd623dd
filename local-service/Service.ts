/*
 * Runs the whole local backend in one process, behind one HTTP server. A request first passes the
 * host check and gets its CORS headers, then goes to GraphQL, the REST routes or the static files,
 * in this order. WebSocket upgrades take a path of their own. Services that need others get this
 * object and reach them through it. The constructor builds and seeds everything, but the port
 * opens only in `listen`.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { accountRoutes } from './account/accountRoutes';
import { identityRoutes } from './account/identityRoutes';
import { profileRoutes } from './account/profileRoutes';
import { Sessions } from './account/Sessions';
import { SignedTokens } from './account/SignedTokens';
import { CloudAccounts } from './cloud/CloudAccounts';
import { CloudDrives } from './cloud/CloudDrives';
import { dropboxRoutes } from './cloud/dropboxRoutes';
import { googleRoutes } from './cloud/googleRoutes';
import { oauthRoutes } from './cloud/oauthRoutes';
import { controlRoutes } from './control/controlRoutes';
import { FaultInjector } from './control/FaultInjector';
import { operatorRoutes } from './control/operatorRoutes';
import { RemoteConfiguration } from './control/RemoteConfiguration';
import { Database } from './database/Database';
import { uploadRoutes } from './documents/uploadRoutes';
import { Mail } from './notifications/Mail';
import { PushMessages } from './notifications/PushMessages';
import { Sockets } from './rooms/Sockets';
import { seedDatabase } from './seed/seedDatabase';
import { GraphQLServer } from './server/graphqlServer';
import { allowOrigins, hasOwnHost, isBadUrl, isFromOutside, urlOf } from './server/http';
import { LiveEvents } from './server/LiveEvents';
import { RestServer } from './server/RestServer';
import type { AllServices } from './server/services';
import { sendStaticFile } from './server/staticFiles';
import type { Settings } from './settings';
import { Storage } from './storage/Storage';
import { storageRoutes } from './storage/storageRoutes';

const routes = [
  ...accountRoutes,
  ...profileRoutes,
  ...identityRoutes,
  ...uploadRoutes,
  ...storageRoutes,
  ...oauthRoutes,
  ...googleRoutes,
  ...dropboxRoutes,
  ...operatorRoutes,
  ...controlRoutes,
];

/** The local backend: creates all services and serves them on a single port. */
export class Service implements AllServices {
  readonly database = new Database();
  /**
   * Field initializers run from top to bottom, so this must stay above `live` and `mail`, which
   * take it as an argument.
   */
  readonly faults = new FaultInjector();
  readonly live = new LiveEvents(this.faults);
  readonly push = new PushMessages();
  readonly mail = new Mail(this.faults);
  readonly remoteConfiguration = new RemoteConfiguration();
  readonly signedTokens = new SignedTokens();
  readonly cloudAccounts = new CloudAccounts();
  readonly cloudDrives: CloudDrives;
  readonly sessions: Sessions;
  readonly storage: Storage;
  readonly sockets: Sockets;
  readonly graphql: GraphQLServer;
  private readonly rest: RestServer;
  private readonly http: Server;

  constructor(readonly settings: Settings) {
    this.sessions = new Sessions(this.database, settings, this.signedTokens);
    this.storage = new Storage(settings);
    // Needs `storage`, so it can't be created before the line above.
    this.cloudDrives = new CloudDrives(this.storage);
    // The next three get a service that is still being built. While the constructor of `Sockets`
    // runs, for example, `graphql` is still undefined. They can rely on later fields only once
    // requests arrive.
    this.sockets = new Sockets(this);
    this.graphql = new GraphQLServer(this);
    this.rest = new RestServer(this, routes);
    this.http = createServer((request, response) => {
      this.answer(request, response).catch((error) => {
        // Not an error: browsers abort open requests when the user leaves the page.
        const isCutOff = response.destroyed;
        if (!isBadUrl(error) && !isCutOff) console.error(`${request.method} ${request.url}:`, error);
        // A malformed URL is the client's mistake: it gets 400 and no log entry, while other
        // errors get 500. Once the headers are sent, the status can't change any more, so the
        // response just ends.
        if (!response.headersSent) response.statusCode = isBadUrl(error) ? 400 : 500;
        response.end();
      });
    });
    this.http.on('upgrade', (request, socket, head) => {
      // An uncaught error would end the process, and all data with it.
      try {
        this.upgrade(request, socket, head);
      } catch (error) {
        if (!isBadUrl(error)) console.error(`WebSocket ${request.url}:`, error);
        socket.destroy();
      }
    });
    // By default, Node aborts requests after 5 minutes. Slow uploads of large files take longer.
    this.http.requestTimeout = 0;
    // With Node's default of 5 seconds, the server could close an idle connection just as a client reuses it.
    this.http.keepAliveTimeout = 60_000;
    this.sockets.listen(this.http);
    // Comes last because the seed gets the whole service and may use any of its fields.
    seedDatabase(this);
  }

  /** Opens WebSockets of the GraphQL server. Socket.IO listens for its own. */
  private upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const { pathname } = urlOf(request);
    // The origin check comes first, so it covers Socket.IO's paths too. Those are otherwise left
    // alone here, because destroying the socket would cut off the connection that Socket.IO is
    // about to take over. Upgrades to other paths are closed.
    if (isFromOutside(request)) socket.destroy();
    else if (pathname === '/graphql') this.graphql.upgrade(request, socket, head);
    else if (!pathname.startsWith('/socket.io/')) socket.destroy();
  }

  private async answer(request: IncomingMessage, response: ServerResponse) {
    // Runs before everything else, so a request with a foreign host name reaches no route and gets
    // no CORS headers.
    if (!hasOwnHost(request)) {
      response.statusCode = 403;
      return response.end();
    }
    // Set before the branches below, so that their error responses carry the headers too. Without
    // them, a page of another origin couldn't read the status.
    allowOrigins(request, response, this.faults.hasLimitation('ownPagesOnly'));
    // Browsers send this preflight request before the real one. It ends here, so the routes don't
    // have to deal with it.
    if (request.method === 'OPTIONS') {
      response.statusCode = 204;
      return response.end();
    }
    const { pathname } = urlOf(request);
    if (pathname === '/graphql') return this.graphql.answer(request, response);
    // Only this machine may use the test endpoints, even if the service is open to the network.
    if (pathname.startsWith('/control/') && request.socket.remoteAddress !== '127.0.0.1') {
      response.statusCode = 403;
      return response.end();
    }
    // Resolves to false if no route matches. Then GET and HEAD requests look for a static file,
    // while a POST to an unknown path ends with 404.
    if (await this.rest.answer(request, response)) return;
    if (request.method === 'GET' || request.method === 'HEAD') {
      return sendStaticFile(this.settings, request, response);
    }
    response.statusCode = 404;
    response.end();
  }

  /**
   * Returns to the seeded state while the server keeps its port. Clearing the sessions tells the
   * listeners of `onEnd`, and the database still has its records at that time. The key of
   * `signedTokens` stays, so tokens signed earlier still pass the signature check.
   */
  reset() {
    this.cloudAccounts.clear();
    this.cloudDrives.clear();
    this.sessions.clear();
    this.storage.clear();
    this.remoteConfiguration.clear();
    this.faults.clear();
    this.database.clear();
    seedDatabase(this);
  }

  /** Listens on localhost only, unless `isOpenToNetwork` is set. Port 0 picks a free port. Resolves to the URL. */
  async listen(): Promise<string> {
    const { port, isOpenToNetwork } = this.settings;
    await new Promise<void>((resolve, reject) => {
      // A port that is already in use is reported by the `error` event, not by an exception. The
      // listener turns it into a rejection.
      this.http.once('error', reject).listen(port, isOpenToNetwork ? '0.0.0.0' : '127.0.0.1', resolve);
    });
    // Read from the open server, because with port 0 the settings don't tell which port was
    // picked.
    this.mail.origin = `http://localhost:${(this.http.address() as AddressInfo).port}`;
    return this.mail.origin;
  }

  async close() {
    await this.graphql.close();
    this.sockets.close();
    // `http.close` calls back only when no connection is left, and idle ones may stay for 60
    // seconds, so they are cut first. This doesn't reach connections that were upgraded to
    // WebSockets, which is why the GraphQL and socket servers are closed before.
    this.http.closeAllConnections();
    await new Promise((resolve) => this.http.close(resolve));
  }
}
