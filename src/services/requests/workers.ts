import { call, put, race, take } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
import { dispatch } from '@/services/storeAccess';
import { setCurrentScreen } from '@/state/app/appSlice';
import type { RouteName } from '@/state/navigation/routeName';

// Each makes another worker of a worker. Inside they `call` it: a worker that was given up would go on after a `yield*`
// into one whose last steps yield, and report a success.

type Worker<Args extends unknown[]> = (...args: Args) => Generator;

export type FlagSetter = (isUp: boolean) => { type: string };

const workersUnder = new Map<FlagSetter, number>();

function count(setFlag: FlagSetter, change: 1 | -1) {
  const workers = (workersUnder.get(setFlag) ?? 0) + change;
  workersUnder.set(setFlag, workers);
  return workers;
}

/** Raises a flag meanwhile. It falls when the last of the workers under it ends. */
export const covered = <Args extends unknown[]>(setFlag: FlagSetter, worker: Worker<Args>) =>
  function* coveredWorker(...args: Args) {
    count(setFlag, 1);
    yield put(setFlag(true));
    try {
      yield call(worker, ...args);
    } finally {
      if (count(setFlag, -1) === 0) yield put(setFlag(false));
    }
  };

/** The same for what isn't a worker. Nothing ends it for certain, as a sign-out ends workers, so it doesn't count. */
export async function coverMeanwhile<Value>(setFlag: FlagSetter, work: () => Promise<Value>) {
  dispatch(setFlag(true));
  try {
    return await work();
  } finally {
    if (!workersUnder.get(setFlag)) dispatch(setFlag(false));
  }
}

/** Tells the user when it fails. */
export const told = <Args extends unknown[]>(
  worker: Worker<Args>,
  options?: Omit<Parameters<typeof handleError>[0], 'error'>,
) =>
  function* toldWorker(...args: Args) {
    try {
      yield call(worker, ...args);
    } catch (error) {
      handleError({ error, ...options });
    }
  };

/** Ends when the user leaves these screens: what comes later would stand on another one. */
export const whileOn = <Args extends unknown[]>(screens: RouteName[], worker: Worker<Args>) => {
  const isLeft = (action: { type: string }) =>
    setCurrentScreen.match(action) && !(screens as string[]).includes(action.payload);
  return function* screenWorker(...args: Args) {
    yield race([call(worker, ...args), take(isLeft)]);
  };
};
