/*
 * Taps each opener twice, 300 ms apart, and checks that exactly one dialog opens and that Escape
 * closes it, first on Home and then inside an open document.
 */
import type { Locator } from '@playwright/test';
import { DocumentSteps } from './documentSteps';
import { expect, test } from './fixtures';
import { button } from './homeSteps';
import { maya } from './people';
import { expectHome, signIn } from './signIn';

test('a double tap opens a menu or panel, and its second tap has no effect', async ({ page }) => {
  test.slow();
  // With transitions, because only then does the app ignore the second tap of a double tap.
  await page.goto('/');
  await signIn(page, maya);
  await expectHome(page, 'Maya Lindqvist');
  const heldTaps = page.getByTestId('heldTaps');
  const expectOpensOnce = async (opener: Locator, name: string) => {
    // Taps must no longer be held back from the previous transition, or the first tap would be
    // ignored too.
    await expect(heldTaps).toHaveCount(0);
    const box = await opener.boundingBox();
    // The middle of the opener: a box at x 20 that is 40 wide gives 40. Both taps use this point,
    // whatever covers it by then.
    const [x, y] = [(box?.x ?? 0) + (box?.width ?? 0) / 2, (box?.y ?? 0) + (box?.height ?? 0) / 2];
    await page.touchscreen.tap(x, y);
    await page.waitForTimeout(300);
    await page.touchscreen.tap(x, y);
    await expect(heldTaps).toHaveCount(0);
    const opened = page.getByRole('dialog', { name, exact: true });
    await expect(opened).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(1);
    await page.keyboard.press('Escape');
    await expect(opened).toBeHidden();
  };
  await expectOpensOnce(button(page, 'More actions for Apartment Lease 2026'), 'Actions');
  await expectOpensOnce(button(page, 'Upload'), 'Upload');

  const document = new DocumentSteps(page);
  await document.open('Lisbon Itinerary');
  await expectOpensOnce(document.button('Comments'), 'Comments');
  await expectOpensOnce(document.button('More'), 'Actions');
});
