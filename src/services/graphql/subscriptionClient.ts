import { createClient } from 'graphql-ws';
import { PublicKey } from '@/platform/settings/configuration';
import { delay } from '../requestHelpers';
import { getState } from '../storeAccess';

const MAX_RETRY_DELAY_MS = 8000;

let isConnected = false;

export const isLiveConnected = () => isConnected;

/** The connection for all GraphQL subscriptions. It retries forever, because nothing else would restart them. */
export const subscriptionClient = createClient({
  url: PublicKey().WS_GRAPHQL_URL,
  // A function, because the session may have been renewed before a reconnect.
  connectionParams: () => {
    const { accessToken, refreshToken, xmb } = getState().authentication;
    return { authToken: `Bearer ${accessToken}`, refreshtoken: `Bearer ${refreshToken}`, 'x-mb': xmb };
  },
  retryAttempts: Number.POSITIVE_INFINITY,
  shouldRetry: () => true,
  // The default delay doubles every time, so after a long outage the app could stay disconnected for an hour.
  retryWait: (retries) => delay(Math.min(1000 * 2 ** retries, MAX_RETRY_DELAY_MS) + Math.random() * 1000),
  on: {
    connected: () => {
      isConnected = true;
    },
    closed: () => {
      isConnected = false;
    },
  },
});
