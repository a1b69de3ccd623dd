import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { BaseHttpLink } from '@apollo/client/link/http';
import { GraphQLWsLink } from '@apollo/client/link/subscriptions';
import type { DocumentNode } from 'graphql';
import { map, tap } from 'rxjs';
import { fetchWithTimeout } from '@/platform/basics/fetchWithTimeout';
import { replaceNulls } from '@/platform/basics/replaceNulls';
import { serviceClock } from '@/platform/basics/serviceClock';
import { PublicKey } from '@/platform/settings/configuration';
import { getState } from '../storeAccess';
import { breadcrumbLink } from './graphqlBreadcrumbs';
import { errorLink } from './graphqlErrors';
import { limitNames } from './limitNames';
import { subscriptionClient } from './subscriptionClient';

/** Doesn't add `__typename` to queries. The app sends records back to the service, which rejects unknown fields. */
class PlainCache extends InMemoryCache {
  transformDocument(document: DocumentNode) {
    return document;
  }
}

const cache = new PlainCache();

const bearer = (token: string) => (token ? `Bearer ${token}` : '');

/**
 * Marks every response as a GraphQL result, which the client reads whatever the status: the service sends GraphQL
 * errors with any status. A response that isn't JSON fails with its status.
 */
export const graphqlFetch = (url: RequestInfo | URL, options: RequestInit = {}) => {
  const sentAt = Date.now();
  return fetchWithTimeout(String(url), options, async (response) => {
    serviceClock.adjust(response.headers.get('date'), sentAt);
    const headers = { 'content-type': 'application/graphql-response+json' };
    return new Response(await response.text(), { status: response.status, headers });
  });
};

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

/**
 * Sends `extensions` from the context with a request and passes those of the response to `onExtensions`, because Apollo
 * Client doesn't return them.
 */
const extensionsLink = new ApolloLink((operation, forward) => {
  const { extensions, onExtensions } = operation.getContext();
  operation.extensions = { ...operation.extensions, ...extensions };
  return forward(operation).pipe(tap((result) => onExtensions?.(result.extensions)));
});

const nullLink = new ApolloLink((operation, forward) => forward(operation).pipe(map(replaceNulls)));
const nameLink = new ApolloLink((operation, forward) => forward(operation).pipe(tap(limitNames)));

const isSubscription = ({ operationType }: ApolloLink.Operation) => operationType === 'subscription';

/** Turns off the cache for subscriptions, which would return empty records. `defaultOptions` can't do that. */
class StorelessClient extends ApolloClient {
  subscribe = ((options) => super.subscribe({ ...options, fetchPolicy: 'no-cache' })) as ApolloClient['subscribe'];
}

/** Creates a client with other tokens. Empty strings mean the session's; with `headersOnly`, no tokens are sent. */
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
      nullLink,
      nameLink,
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

/**
 * The default client. It reads the session's tokens for every request and caches nothing, since the data for the
 * screens is in the Redux store.
 */
export const client = clientCustomHeader('', '');
