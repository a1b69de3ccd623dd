import { getOperationAST } from 'graphql';
import { client } from '@/services/graphqlClient';
import { socket } from '@/services/socketClient';
import { setStoreAccess } from '@/services/storeAccess';
import { authenticationSuccess } from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { createRootSaga } from '@/state/rootSaga';
import { flushPromises, waitFor } from './waiting';

export { flushPromises, waitFor };

type Variables = Record<string, unknown>;
type Answer = object | ((variables: Variables) => unknown);

/**
 * What the service was asked, by the name of the operation or event, and what it answers. An Error is thrown, a function
 * is called.
 */
export class FakeService {
  readonly calls: { name: string; variables: Variables }[] = [];
  readonly emitted: unknown[][] = [];
  /** With which its answers say what pages they mean. */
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

  /** The variables of every call of that name. */
  variablesOf = (name: string) => this.calls.filter((call) => call.name === name).map(({ variables }) => variables);
}

/** As the GraphQL client throws it. */
export const graphqlError = (code: string, statusCode = 400, message = code) =>
  Object.assign(new Error(message), { errors: [{ message, extensions: { code, statusCode } }] });

export const user = { _id: 'me', email: 'maya@fernhill.example', name: 'Maya' };

/** A store that runs some features' workers for a signed-in user. */
export async function startFeature(...watchers: (() => Generator)[]) {
  const { store, persistor } = createAppStore(createRootSaga(watchers));
  setStoreAccess(store);
  while (!persistor.getState().bootstrapped) await flushPromises();
  store.dispatch(authenticationSuccess({ accessToken: 't', currentUser: user }));
  return store;
}
