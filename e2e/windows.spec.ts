/*
 * Walks through every tour on a phone and a tablet and looks for controls that can't be reached in
 * one of the device's windows. Each stop is opened, examined in all windows and closed if it has a
 * way to close, so the stops of a tour share one page and run in order.
 */
import { expect, test } from './fixtures';
import { findUnreachableControls } from './reachableControls';
import { tours } from './tours';

/** The app starts in the first window. The others are a rotated phone, and halves and thirds of a tablet's screen. */
const devices = {
  phone: [
    { width: 320, height: 568 },
    { width: 844, height: 390 },
  ],
  tablet: [
    { width: 1080, height: 810 },
    { width: 507, height: 768 },
    { width: 320, height: 768 },
  ],
};

for (const [device, windows] of Object.entries(devices)) {
  test.describe(`on a ${device}`, () => {
    test.use({ viewport: windows[0] });

    for (const { title, begin, stops } of tours) {
      test(`every control of ${title} can be reached in every window`, async ({ page, control }) => {
        test.slow();
        await begin(page);
        page.setDefaultTimeout(10_000);
        // Faults are collected over all stops, so that one run reports them together.
        const faults: string[] = [];
        for (const [name, open, close] of stops({ control, isTablet: device === 'tablet' })) {
          await test.step(name, async () => {
            await open(page);
            const found = await findUnreachableControls(page, windows);
            faults.push(...found.map((fault) => `${name}, ${fault}`));
            await close?.(page);
          });
        }
        expect(faults).toEqual([]);
      });
    }
  });
}
