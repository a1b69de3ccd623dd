import { call } from 'redux-saga/effects';
import type { SagaGenerator } from '@/state/typedEffects';

interface Item {
  /** The last value confirmed by the server, restored if a change is rejected. */
  confirmed: unknown;
  showNewest: () => Generator;
  /** Resolves when the newest change has a response. */
  answered: Promise<void>;
}

/** Items with pending changes, by name. */
const items = new Map<string, Item>();

interface Change<Value, Answer> {
  /** Unique name of the changed value, such as "role of … in …". */
  item: string;
  from: Value;
  to: Value;
  /** Shows a value. May run twice, and must not change another document that was opened meanwhile. */
  show: (value: Value) => Generator;
  mutate: () => SagaGenerator<Answer>;
  /** Returns what the server holds after the change, if that can differ from `to`. */
  readConfirmed?: (answer: Answer) => Value;
}

/**
 * Shows a change at once and sends it to the server. If that fails, it restores the previous value and throws. Changes
 * of the same item are sent in order, so that the last one wins. Start the saga with `takeEveryInSession`: a cancelled
 * saga couldn't roll back its change.
 */
export function* optimisticUpdate<Value, Answer>({
  item: name,
  from,
  to,
  show,
  mutate,
  readConfirmed,
}: Change<Value, Answer>): SagaGenerator<Answer> {
  const showChange = () => show(to);
  const item = items.get(name) ?? { confirmed: from, showNewest: showChange, answered: Promise.resolve() };
  const previousResponse = item.answered;
  let resolveAnswered = () => {};
  item.answered = new Promise((resolve) => {
    resolveAnswered = resolve;
  });
  item.showNewest = showChange;
  items.set(name, item);
  const isNewest = () => item.showNewest === showChange;
  try {
    yield call(showChange);
    yield call(() => previousResponse);
    const answer: Answer = yield call(mutate);
    item.confirmed = readConfirmed ? readConfirmed(answer) : to;
    if (readConfirmed && isNewest()) yield call(show, item.confirmed as Value);
    return answer;
  } catch (error) {
    if (isNewest()) yield call(show, item.confirmed as Value);
    throw error;
  } finally {
    resolveAnswered();
    if (isNewest()) items.delete(name);
  }
}

/** Shows pending changes again. Call this after refetching data, because the response may not contain them yet. */
export function* reapplyOptimisticUpdates() {
  for (const { showNewest } of items.values()) yield call(showNewest);
}
