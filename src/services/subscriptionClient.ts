import { createClient } from 'graphql-ws';
import { PublicKey } from '@/platform/configuration';
import { delay } from './requestHelpers';
import { getState } from './storeAccess';

const MAX_RETRY_DELAY_MS = 8000;

/** One connection for all live updates. It must outlast any outage, since nothing else would revive them. */
export const subscriptionClient = createClient({
  url: PublicKey().WS_GRAPHQL_URL,
  // Asked at every attempt: the session may have been renewed meanwhile.
  connectionParams: () => {
    const { accessToken, refreshToken, xmb } = getState().authentication;
    return { authToken: `Bearer ${accessToken}`, refreshtoken: `Bearer ${refreshToken}`, 'x-mb': xmb };
  },
  retryAttempts: Number.POSITIVE_INFINITY,
  shouldRetry: () => true,
  // The usual pauses double each time: after an hour without network the next attempt would be another hour away.
  retryWait: (retries) => delay(Math.min(1000 * 2 ** retries, MAX_RETRY_DELAY_MS) + Math.random() * 1000),
});
