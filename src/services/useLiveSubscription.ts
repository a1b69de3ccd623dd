import type { DocumentNode } from 'graphql';
import { useEffect, useRef, useState } from 'react';
import { Crashlog } from '@/services/crashlog';
import { client } from '@/services/graphqlClient';
import {
  getAccessToken,
  getFetchTokenSuccessState,
  getRefreshTokenState,
} from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import type { AtPageRevision } from '@/xfdf/pageSteps';

interface LiveSubscription<Data> {
  operation: DocumentNode;
  /** Whose changes are followed: a person, a Zurava or a team. Nothing is followed without one. */
  keyId?: string;
  toVariables: (keyId: string) => Record<string, unknown>;
  /** May read anything of the present draw: the newest one is called. */
  onData: (data: Data, pages: AtPageRevision) => void;
}

/**
 * The id to follow. Another one is taken up only while the session is verified; until then the running subscription
 * stays, and the change is made up for.
 */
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

let gathered: (() => void)[] | undefined;

/** What can't be followed holds up nothing that came with it. */
function runSafely(event: () => void) {
  try {
    event();
  } catch (error) {
    Crashlog.reportError(error);
  }
}

/** Events that follow each other closely are handed on together: drawn one by one, a hundred would take seconds. */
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

/** Holds one live subscription for as long as there is a session and something to follow. */
export function useLiveSubscription<Data>({ operation, keyId, toVariables, onData }: LiveSubscription<Data>) {
  const subscribedId = useSubscribedId(keyId);
  const latest = useRef({ toVariables, onData });
  useEffect(() => {
    latest.current = { toVariables, onData };
  });

  useEffect(() => {
    if (!subscribedId) return;
    let isOpen = true;
    const subscription = client
      .subscribe<Data>({ query: operation, variables: latest.current.toVariables(subscribedId) })
      .subscribe({
        next: ({ data, extensions }) =>
          data && batchEvent(() => isOpen && latest.current.onData(data as Data, { ...extensions })),
        error: Crashlog.reportError,
      });
    return () => {
      isOpen = false;
      subscription.unsubscribe();
    };
  }, [subscribedId, operation]);
}
