import { getOperationAST } from 'graphql';
import { client } from '@/services/graphql/graphqlClient';
import { socket } from '@/services/socket/socketClient';
import { setStoreAccess } from '@/services/storeAccess';
import { authenticationSuccess } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { createRootSaga } from '@/state/rootSaga';
import { flushPromises, waitFor } from './waiting';

export { flushPromises, waitFor };

type Variables = Record<string, unknown>;
type Answer = object | ((variables: Variables) => unknown);

/**
 * Mocks the GraphQL client and the socket. Records all calls and returns the given responses by operation or event
 * name. If a response is an Error, it is thrown; if it is a function, it is called.
 */
export class FakeService {
  readonly calls: { name: string; variables: Variables }[] = [];
  readonly emitted: unknown[][] = [];
  /** Page revision that responses refer to. */
  pageRevision?: number;
  private answers: Record<string, Answer> = {};

  constructor() {
    const respond = async (document: Parameters<typeof getOperationAST>[0], variables: Variables = {}) => {
      const name = getOperationAST(document)?.name?.value ?? '';
      this.calls.push({ name, variables });
      const respondWith = this.answers[name];
      if (!respondWith) throw new Error(`Nothing is answered to ${name}`);
      const data =
        typeof respondWith === 'function'
          ? await (respondWith as (variables: Variables) => unknown)(variables)
          : respondWith;
      if (data instanceof Error) throw data;
      return { data };
    };
    jest.spyOn(client, 'query').mockImplementation((async ({
      query,
      variables,
      context,
    }: Parameters<typeof client.query>[0]) => {
      const respondWith = await respond(query, variables as Variables);
      context?.onExtensions?.({ pageRevision: this.pageRevision });
      return respondWith;
    }) as typeof client.query);
    jest
      .spyOn(client, 'mutate')
      .mockImplementation((({ mutation, variables }: Parameters<typeof client.mutate>[0]) =>
        respond(mutation, variables as Variables)) as typeof client.mutate);
    socket.sendsAcknowledgements = true;
    jest.spyOn(socket, 'connected').mockReturnValue(true);
    jest.spyOn(socket, 'emit').mockImplementation((...event) => {
      this.emitted.push(event);
      const [name, payload, onAnswer] = event;
      const respondWith = this.answers[name];
      if (respondWith)
        onAnswer?.((typeof respondWith === 'function' ? respondWith(payload as Variables) : respondWith) as never);
    });
  }

  respondWith(answers: Record<string, Answer>) {
    Object.assign(this.answers, answers);
  }

  /** Returns the variables of all calls with this name. */
  variablesOf = (name: string) => this.calls.filter((call) => call.name === name).map(({ variables }) => variables);
}

/** Creates an error like those that the GraphQL client throws. */
export const graphqlError = (code: string, statusCode = 400, message = code) =>
  Object.assign(new Error(message), { errors: [{ message, extensions: { code, statusCode } }] });

export const user = { _id: 'me', email: 'maya@fernhill.example', name: 'Maya' };

/** Creates a store with a signed-in user and runs the given sagas. */
export async function startFeature(...watchers: (() => Generator)[]) {
  const { store, persistor } = createAppStore(createRootSaga(watchers));
  setStoreAccess(store);
  while (!persistor.getState().bootstrapped) await flushPromises();
  store.dispatch(authenticationSuccess({ accessToken: 't', currentUser: user }));
  return store;
}
