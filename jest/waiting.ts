/** Resolves after all pending promise callbacks have run. */
export const flushPromises = () => new Promise((resolve) => setTimeout(resolve));

/** Polls until the condition is true. Use it if the app's code waits for a timer. */
export async function waitFor(isTrue: () => boolean) {
  for (let round = 0; round < 1500 && !isTrue(); round += 1) await new Promise((resolve) => setTimeout(resolve, 10));
  expect(isTrue()).toBe(true);
}
