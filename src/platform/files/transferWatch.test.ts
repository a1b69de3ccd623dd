/*
 * Takes a watched transfer from the foreground to the background and back, with fake timers and a
 * mocked app state.
 */
import { watchTransfer } from './transferWatch';

/**
 * Jest moves the mock below above this line, and lets its factory use outer variables only if
 * their names begin with "mock".
 */
const mockApp = { state: 'active', notify: () => {} };
jest.mock('../appState', () => ({
  getAppState: () => mockApp.state,
  onAppStateChange: (listener: () => void) => {
    mockApp.notify = listener;
    return () => {};
  },
}));

function switchTo(state: string) {
  mockApp.state = state;
  mockApp.notify();
}

it('only counts time without progress while the app is in the foreground', () => {
  jest.useFakeTimers();
  const { signal, onProgress } = watchTransfer({}, 60_000);
  jest.advanceTimersByTime(50_000);
  switchTo('background');
  // Progress in the background mustn't start the timer again, or the next 300 seconds would abort
  // the transfer.
  onProgress(1, 2);
  jest.advanceTimersByTime(300_000);
  switchTo('active');
  // The return started a full 60 seconds: 50 pass here, and the last 10 abort.
  jest.advanceTimersByTime(50_000);
  expect(signal.aborted).toBe(false);
  jest.advanceTimersByTime(10_000);
  expect(signal.aborted).toBe(true);
  jest.useRealTimers();
});
