/*
 * Runs a real service inside the test process and gives tests clients that talk to it over the
 * network. A test starts the service, gets an app by signing in or as a visitor, and then sends
 * requests, uploads files or listens for events with the tokens of that session. Subscriptions and
 * sockets stay open until the app is closed, and the service is closed separately. Tests can also
 * reach into the service's database and storage directly.
 */
import { hashSync } from 'bcryptjs';
import { createClient } from 'graphql-ws';
import { io, type Socket } from 'socket.io-client';
import { WebSocket } from 'ws';
import { Service } from '../Service';
import { readSettings, type Settings } from '../settings';

// Starting a service can take long while other tests are running.
globalThis.jest?.setTimeout(30_000);

type Extensions = { pageRevision?: number };
type GraphQLResponse<Data> = {
  data: Data;
  extensions?: Extensions;
  errors?: { message: string; extensions: { code: string; statusCode: number } }[];
};
type Variables = Record<string, unknown>;
type OwnDocument = { _id: string; name: string; signedUrl: string };

/** Runs a separate service on a free port. Apps connect to it over HTTP and sockets, as in production. */
export class TestService {
  private constructor(
    readonly service: Service,
    readonly url: string,
  ) {}

  static async start(settings: Partial<Settings> = {}): Promise<TestService> {
    // Port 0 lets the system choose a free port, so the address is known only after `listen`. It
    // comes last and thus overrides a port in the given settings.
    const service = new Service({ ...readSettings({}), ...settings, port: 0 });
    return new TestService(service, await service.listen());
  }

  /** Returns an app without a signed-in user. */
  visitor(): TestApp {
    // The empty token makes the constructor leave out the authorization headers.
    return new TestApp(this.url, { token: '', refreshToken: '', idToken: '', id: '' });
  }

  signIn(email: string): Promise<TestApp> {
    return signInAt(this.url, email);
  }

  /**
   * Returns the stored record itself, so a test that changes it changes the state of the service.
   * If several documents have the name, the first one is taken.
   */
  documentNamed(name: string) {
    const found = [...this.service.database.documents.values()].find((document) => document.name === name);
    if (!found) throw new Error(`No document ${name}`);
    return found;
  }
}

/** Signs in through the identity provider's page, as the app does. */
export async function signInAt(url: string, email: string): Promise<TestApp> {
  const redirectUri = `${url}/login`;
  // The redirect must not be followed, because the code is read from its `location` header.
  const page = await fetch(`${url}/identity/authorize`, {
    method: 'POST',
    redirect: 'manual',
    body: new URLSearchParams({ redirect_uri: redirectUri, state: 'a', email, password: 'tavix' }),
  });
  // Without that header, the empty address makes `URL` throw, so the sign-in stops here.
  const code = new URL(page.headers.get('location') ?? '').searchParams.get('code');
  // Exchanges the code for tokens. This takes an app without a session, as there are no tokens
  // yet.
  const { signinWithTavix } = await new TestApp(url, { token: '', refreshToken: '', idToken: '', id: '' }).get<{
    signinWithTavix: { token: string; refreshToken: string; idToken: string; user: { _id: string } };
  }>(
    `query ($code: String!, $redirectUri: String) {
      signinWithTavix(code: $code, timezoneOffset: 0, redirectUri: $redirectUri) { token refreshToken idToken user { _id } }
    }`,
    { code, redirectUri },
  );
  const { token, refreshToken, idToken, user } = signinWithTavix;
  return new TestApp(url, { token, refreshToken, idToken, id: user._id });
}

export class TestApp {
  readonly id: string;
  readonly idToken: string;
  readonly headers: Record<string, string>;
  /**
   * Filled by `subscribe` and `connect`, and run by `close`.
   */
  private readonly closers: (() => unknown)[] = [];

  constructor(
    readonly url: string,
    private readonly session: { token: string; refreshToken: string; idToken: string; id: string },
  ) {
    this.id = session.id;
    this.idToken = session.idToken;
    this.headers = session.token
      ? { authorization: `Bearer ${session.token}`, refreshtoken: `Bearer ${session.refreshToken}` }
      : {};
  }

  /** Requests new tokens, always with the first refresh token. */
  renew() {
    // The answer is returned as it is. The app goes on using its old tokens, so a test that needs
    // the new ones must read them itself.
    return fetch(`${this.url}/auth/get-refresh-token`, {
      method: 'POST',
      body: JSON.stringify({ refreshToken: this.session.refreshToken }),
    });
  }

  /** Returns the whole response, including errors. */
  async request<Data>(
    query: string,
    variables: Variables = {},
    extensions?: Extensions,
  ): Promise<GraphQLResponse<Data>> {
    const response = await fetch(`${this.url}/graphql`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...this.headers },
      body: JSON.stringify({ query, variables, extensions }),
    });
    return response.json() as Promise<GraphQLResponse<Data>>;
  }

  /**
   * Turns the first error into an exception whose message is the error code, if there is one, so
   * tests can compare codes. Data that came along with an error is dropped. Use `request` to see
   * both.
   */
  async get<Data>(query: string, variables?: Variables): Promise<Data> {
    const { data, errors } = await this.request<Data>(query, variables);
    if (errors) throw new Error(errors[0].extensions?.code ?? errors[0].message);
    return data;
  }

  /** Returns the user's own documents, most recently opened first. */
  async ownDocuments(count = 1): Promise<OwnDocument[]> {
    const { getDocuments } = await this.get<{ getDocuments: { documents: OwnDocument[] } }>(
      `query ($count: Int!) {
        getDocuments(input: { tab: MY_DOCUMENT, query: { minimumQuantity: $count } }) { documents { _id name signedUrl } }
      }`,
      { count },
    );
    return getDocuments.documents;
  }

  /** Uploads a file without the checks that the app makes first. */
  async upload(content: BlobPart, name: string, type = 'application/pdf'): Promise<string> {
    const body = new FormData();
    body.append('files', new File([content], name, { type }));
    // The headers contain no content type, because `fetch` must set it itself together with the
    // boundary of the form parts.
    const answer = await fetch(`${this.url}/document/upload`, { method: 'POST', headers: this.headers, body });
    // One file was sent, so only the first entry of the answer matters.
    const [{ document }] = (await answer.json()) as [{ document: { _id: string } }];
    return document._id;
  }

  /** Returns an array to which all events of the subscription are added, with their `extensions`. */
  async subscribe<Data>(query: string, variables: Variables): Promise<Data[]> {
    // The caller gets this same array, which keeps growing after the promise has resolved. Tests
    // therefore look at it again later, for example with `waitFor`.
    const heard: Data[] = [];
    const client = createClient({
      url: `${this.url.replace('http', 'ws')}/graphql`,
      webSocketImpl: WebSocket,
      connectionParams: {
        authToken: this.session.token,
        refreshtoken: this.session.refreshToken,
        'x-mb': hashSync(`${this.id}tavix-mobile`, 4),
      },
    });
    this.closers.push(() => client.dispose());
    // Listens before subscribing, so that the event can't be missed. It must be awaited only after
    // `subscribe`, because the client connects with its first subscription and the wait would
    // otherwise never end.
    const connected = new Promise((resolve) => client.on('connected', resolve));
    client.subscribe<Data>(
      { query, variables },
      {
        // Messages without data are left out. As errors are ignored below, a failed subscription
        // shows only as an array that stays empty.
        next: ({ data, extensions }) => data && heard.push({ ...data, extensions }),
        error: () => {},
        complete: () => {},
      },
    );
    await connected;
    // The protocol doesn't acknowledge subscriptions. After another request, the service must have processed it.
    await this.request('{ __typename }');
    return heard;
  }

  async connect(): Promise<Socket> {
    // Without `forceNew`, several apps in one test could share a connection and with it the
    // session of the first one.
    const socket = io(this.url, {
      transports: ['websocket'],
      forceNew: true,
      query: { refreshToken: this.session.refreshToken, 'x-mb': '' },
    });
    this.closers.push(() => socket.disconnect());
    // Waits for the outcome, so the caller gets a connected socket or the connection error.
    await new Promise<void>((resolve, reject) => {
      socket.on('connect', resolve);
      socket.on('connect_error', reject);
    });
    // Some backends ignore connections that haven't named their user.
    if (this.id) socket.emit('addUserToRoom', { userId: this.id });
    return socket;
  }

  /**
   * Closes the connections one after another, in the order in which they were opened.
   */
  async close() {
    for (const close of this.closers) await close();
  }
}

/**
 * Calls `look` about every 10 milliseconds until it returns something truthy. Results such as 0 or
 * an empty string count as not ready yet. An error thrown by `look` ends the wait at once.
 */
export async function waitFor<Value>(look: () => Value | undefined | false, forMs = 10_000): Promise<Value> {
  const end = Date.now() + forMs;
  for (;;) {
    const value = look();
    if (value) return value;
    // Checked after looking, so `look` runs at least once even with a limit of 0. The message
    // contains the source text of the function, which shows what was awaited.
    if (Date.now() > end) throw new Error(`Waited in vain: ${look}`);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
}
