import type { DocumentNode } from 'graphql';
import { useEffect, useRef, useState } from 'react';
import { Listeners } from '@/platform/basics/listeners';
import { Crashlog } from '@/services/errors/crashlog';
import { client } from '@/services/graphql/graphqlClient';
import {
  getAccessToken,
  getFetchTokenSuccessState,
  getRefreshTokenState,
} from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import type { LiveUpdates } from './liveUpdates';

interface LiveSubscription<Field extends keyof LiveUpdates> {
  operation: DocumentNode;
  /** ID of the user, Zurava or team to subscribe to. Without it, there is no subscription. */
  keyId?: string;
  toVariables: (keyId: string) => Record<string, unknown>;
  /** Can use current props and state: the latest version of the callback is called. */
  onData: (data: Pick<LiveUpdates, Field>, pages: AtPageRevision) => void;
}

/** Returns the ID to subscribe to. If `keyId` changes, the old subscription stays until the session is verified. */
function useSubscribedId(keyId?: string) {
  const accessToken = useAppSelector(getAccessToken);
  const refreshToken = useAppSelector(getRefreshTokenState);
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const [subscribedId, setFollowedId] = useState<string>();
  const wantedId = accessToken && refreshToken && keyId ? keyId : undefined;
  const canChange = !subscribedId || !wantedId || isVerified;
  if (canChange && subscribedId !== wantedId) setFollowedId(wantedId);
  return canChange ? wantedId : subscribedId;
}

const BATCH_DELAY_MS = 100;
const FIRST_RETRY_DELAY_MS = 1000;
const MAX_RETRY_DELAY_MS = 60_000;
/** A subscription that the server rejects ends earlier. */
const ACCEPTED_AFTER_MS = 2000;

/** Notified after the server has accepted a subscription that it had ended. Events may have been missed until then. */
export const onResubscribed = new Listeners();

let gathered: (() => void)[] | undefined;

/** Runs an event's callback. An error is reported and doesn't affect the other events of the batch. */
function runSafely(event: () => void) {
  try {
    event();
  } catch (error) {
    Crashlog.reportError(error);
  }
}

/**
 * Batches events that arrive within a short time, after running the first one at once. Rendering a hundred events one
 * by one would take seconds.
 */
function batchEvent(event: () => void) {
  if (gathered) {
    gathered.push(event);
    return;
  }
  gathered = [];
  setTimeout(() => {
    const events = gathered ?? [];
    gathered = undefined;
    if (events.length === 0) return;
    batchEvent(() => events.forEach(runSafely));
  }, BATCH_DELAY_MS);
  runSafely(event);
}

/**
 * Subscribes again after a growing delay whenever the server has ended the subscription. The client does that itself
 * only if the network fails. Returns the unsubscribe function.
 */
function keepSubscribed(subscribe: (onEnd: () => void) => { unsubscribe(): void }) {
  let delayMs = FIRST_RETRY_DELAY_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const onAccepted = () => {
    delayMs = FIRST_RETRY_DELAY_MS;
    batchEvent(onResubscribed.emit);
  };
  const retry = () => {
    timer = setTimeout(onAccepted, ACCEPTED_AFTER_MS);
    subscription = subscribe(onEnd);
  };
  const onEnd = () => {
    clearTimeout(timer);
    timer = setTimeout(retry, delayMs);
    delayMs = Math.min(delayMs * 2, MAX_RETRY_DELAY_MS);
  };
  let subscription = subscribe(onEnd);
  return () => {
    clearTimeout(timer);
    subscription.unsubscribe();
  };
}

/** Keeps a GraphQL subscription open while there is a session and a `keyId`. */
export function useLiveSubscription<Field extends keyof LiveUpdates>({
  operation,
  keyId,
  toVariables,
  onData,
}: LiveSubscription<Field>) {
  const subscribedId = useSubscribedId(keyId);
  const latest = useRef({ toVariables, onData });
  useEffect(() => {
    latest.current = { toVariables, onData };
  });

  useEffect(() => {
    if (!subscribedId) return;
    let isOpen = true;
    const unsubscribe = keepSubscribed((onEnd) =>
      client
        .subscribe<Pick<LiveUpdates, Field>>({ query: operation, variables: latest.current.toVariables(subscribedId) })
        .subscribe({
          next({ data, extensions }) {
            // The server may send an event without content, or an error in its place.
            if (!data || !Object.values(data).every(Boolean)) return;
            batchEvent(() => isOpen && latest.current.onData(data as Pick<LiveUpdates, Field>, { ...extensions }));
          },
          // Also called after an error, which `errorLink` has reported.
          complete: onEnd,
        }),
    );
    return () => {
      isOpen = false;
      unsubscribe();
    };
  }, [subscribedId, operation]);
}
