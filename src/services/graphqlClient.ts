import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { BaseHttpLink } from '@apollo/client/link/http';
import { GraphQLWsLink } from '@apollo/client/link/subscriptions';
import type { DocumentNode } from 'graphql';
import { tap } from 'rxjs';
import { PublicKey } from '@/platform/configuration';
import { fetchWithTimeout } from '@/platform/fetchWithTimeout';
import { breadcrumbLink } from './graphqlBreadcrumbs';
import { errorLink } from './graphqlErrors';
import { getState } from './storeAccess';
import { subscriptionClient } from './subscriptionClient';

/** Adds no "__typename" to the selections: records go back to the service as they came, and it refuses unknown fields. */
class PlainCache extends InMemoryCache {
  transformDocument(document: DocumentNode) {
    return document;
  }
}

const cache = new PlainCache();

const bearer = (token: string) => (token ? `Bearer ${token}` : '');

/** The service sends its errors with any status, so the body alone decides; without JSON it counts as unreachable. */
export const graphqlFetch = (address: RequestInfo | URL, options: RequestInit = {}) =>
  fetchWithTimeout(String(address), options, async (response) => {
    const headers = { 'content-type': 'application/json' };
    return new Response(await response.text(), { status: 200, headers });
  });

const headerLink = (accessToken: string, refreshToken: string, headersOnly: boolean) =>
  new SetContextLink(({ headers }) => {
    const session = getState().authentication;
    const tokens = {
      authorization: bearer(accessToken || session.accessToken),
      refreshtoken: bearer(refreshToken || session.refreshToken),
    };
    return {
      headers: { ...headers, ...(headersOnly ? {} : tokens), 'x-mb': session.xmb, 'x-mobile': 'mobile' },
    };
  });

/** What goes along beside a request, and comes back beside its answer, which the client would keep to itself. */
const extensionsLink = new ApolloLink((operation, forward) => {
  const { extensions, onExtensions } = operation.getContext();
  operation.extensions = { ...operation.extensions, ...extensions };
  return forward(operation).pipe(tap((result) => onExtensions?.(result.extensions)));
});

const isSubscription = ({ operationType }: ApolloLink.Operation) => operationType === 'subscription';

/** The client's settings have no place for subscriptions, and the cache would return their records empty. */
class StorelessClient extends ApolloClient {
  subscribe = ((options) => super.subscribe({ ...options, fetchPolicy: 'no-cache' })) as ApolloClient['subscribe'];
}

/**
 * A client for one call with other tokens than the session's, or with none at all. Empty texts mean the session's.
 */
export const clientCustomHeader = (accessToken: string, refreshToken: string, headersOnly = false) =>
  new StorelessClient({
    cache,
    devtools: { enabled: false },
    queryDeduplication: false,
    defaultOptions: {
      query: { fetchPolicy: 'no-cache' },
      watchQuery: { fetchPolicy: 'no-cache' },
      mutate: { fetchPolicy: 'no-cache' },
    },
    link: ApolloLink.from([
      errorLink,
      ApolloLink.split(
        isSubscription,
        new GraphQLWsLink(subscriptionClient),
        ApolloLink.from([
          headerLink(accessToken, refreshToken, headersOnly),
          breadcrumbLink,
          extensionsLink,
          new BaseHttpLink({ uri: PublicKey().GRAPHQL_URL, fetch: graphqlFetch }),
        ]),
      ),
    ]),
  });

/** Every call reads the session at the moment it is sent, and nothing is kept: the store holds what screens show. */
export const client = clientCustomHeader('', '');
