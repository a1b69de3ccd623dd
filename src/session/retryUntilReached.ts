import { delay, take } from 'redux-saga/effects';
import { extractError } from '@/services/errors/extractError';
import { isTemporaryFailure } from '@/services/requests/runMutation';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { changeStatusConnected } from '@/state/app/appSlice';
import type { ExtractedError } from '@/state/records';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';

const FIRST_RETRY_DELAY_MS = 1000;
const MAX_RETRY_DELAY_MS = 30_000;

type Outcome<Answer> = { response: Answer; failure?: undefined } | { response?: undefined; failure: ExtractedError };

export function* waitForConnection() {
  while (!(yield* typedSelect(getIsConnectInternet))) yield take(changeStatusConnected.type);
}

/**
 * Retries a request until the server accepts or rejects it, with increasing delays. It never gives up, because the
 * lists only load after the session check and would show placeholders forever.
 */
export function* retryUntilReached<Answer>(request: () => Promise<Answer>): SagaGenerator<Outcome<Answer>> {
  for (let pause = FIRST_RETRY_DELAY_MS; ; pause = Math.min(2 * pause, MAX_RETRY_DELAY_MS)) {
    yield* waitForConnection();
    try {
      return { response: yield* typedCall(request) };
    } catch (error) {
      const failure = extractError(error);
      if (!isTemporaryFailure(error)) return { failure };
    }
    yield delay(pause);
  }
}
