/** Lets everything happen that waits for no answer. */
export const flushPromises = () => new Promise((resolve) => setTimeout(resolve));

/** For what waits for a timer of the app. */
export async function waitFor(isTrue: () => boolean) {
  for (let round = 0; round < 1500 && !isTrue(); round += 1) await new Promise((resolve) => setTimeout(resolve, 10));
  expect(isTrue()).toBe(true);
}
