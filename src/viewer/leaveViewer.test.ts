/*
 * Sets a page that never reacts to the back button against one whose default mock leaves mayLeave
 * pending.
 */
import { openSession } from '../../jest/viewerSession';
import { mayLeave } from './leaveViewer';

afterEach(() => void jest.useRealTimers());

it('lets the user leave a document whose page is stuck, but waits for answers to its prompts', async () => {
  const { session: stuck } = await openSession({}, { handleBackButton: new Promise(() => {}) });
  const { session: asking } = await openSession();
  const decisions: [string, boolean][] = [];
  jest.useFakeTimers();
  for (const [name, session] of Object.entries({ stuck, asking })) {
    // Only a loaded viewer gets the press itself; otherwise confirmLeaving runs at once.
    session.viewer.hasLoaded = true;
    void mayLeave(session).then((isLeaving) => decisions.push([name, isLeaving]));
  }
  // Far beyond the 10-second reaction limit.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(decisions).toEqual([['stuck', true]]);
});
