import { call } from 'redux-saga/effects';
import type { SagaGenerator } from '@/state/typedEffects';

interface Item {
  /** What the service has confirmed, to which a refused change goes back. */
  confirmed: unknown;
  showNewest: () => Generator;
  /** Settles when the newest change has its answer. */
  answered: Promise<void>;
}

/** By name, the items with a change under way. */
const items = new Map<string, Item>();

interface Change<Value, Answer> {
  /** Names the thing and its place, as in "role of … in …". */
  item: string;
  from: Value;
  to: Value;
  /** Must bear to be done twice, and leave another document that was opened meanwhile alone. */
  show: (value: Value) => Generator;
  /** Gets what the service has confirmed by then, which an earlier change may have altered. */
  mutate: (confirmed: Value) => SagaGenerator<Answer>;
}

/**
 * Shows a change at once and has the service make it; fails, after taking it back, when that does. Changes of one item
 * are sent one after the other, so that the last choice is the one that stays. Bind the trigger with `eachInSession`:
 * nobody would take back the change of a worker that was given up.
 */
export function* optimisticUpdate<Value, Answer>({
  item: name,
  from,
  to,
  show,
  mutate,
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
    const answer: Answer = yield call(mutate, item.confirmed as Value);
    item.confirmed = to;
    return answer;
  } catch (error) {
    if (isNewest()) yield call(show, item.confirmed as Value);
    throw error;
  } finally {
    resolveAnswered();
    if (isNewest()) items.delete(name);
  }
}

/** For whoever has read something anew: the answer may be older than what is shown already. */
export function* reapplyOptimisticUpdates() {
  for (const { showNewest } of items.values()) yield call(showNewest);
}
