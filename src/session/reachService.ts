import { delay, take } from 'redux-saga/effects';
import { ERROR_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { changeStatusConnected } from '@/state/app/appSlice';
import type { ExtractedError } from '@/state/records';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';

const FIRST_PAUSE = 1000;
const MAX_RETRY_DELAY = 30_000;

type Outcome<Answer> = { answer: Answer; failure?: undefined } | { answer?: undefined; failure: ExtractedError };

export function* untilConnected() {
  while (!(yield* typedSelect(getIsConnectInternet))) yield take(changeStatusConnected.type);
}

/**
 * Repeats a request that didn't reach the service, ever more slowly. The lists wait for a checked session, so giving up
 * would leave their placeholders up for good.
 */
export function* reachService<Answer>(request: () => Promise<Answer>): SagaGenerator<Outcome<Answer>> {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, MAX_RETRY_DELAY)) {
    yield* untilConnected();
    try {
      return { answer: yield* typedCall(request) };
    } catch (error) {
      const failure = extractError(error);
      if (failure.statusCode !== 0 || failure.code === ERROR_CODE.INVALID_IP_ADDRESS) return { failure };
    }
    yield delay(pause);
  }
}
