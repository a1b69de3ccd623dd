/*
 * Opens the gallery page to check that its resources load and that a dialog holds the focus. The
 * first test collects requests and errors while it visits every section, and judges them at the
 * end.
 */
import { expect, test } from './fixtures';

test('the gallery loads all controls, icons and images, and nothing from other servers', async ({ page, service }) => {
  const foreign: string[] = [];
  const failed: string[] = [];
  // The listeners come before `goto`, or the first requests would be missed. Addresses such as
  // `data:` load nothing from a server and are left out.
  page.on('request', (request) => {
    if (!request.url().startsWith(service) && request.url().startsWith('http')) foreign.push(request.url());
  });
  page.on('response', (response) => {
    if (response.status() >= 400) failed.push(response.url());
  });
  page.on('pageerror', (error) => failed.push(error.message));

  await page.goto('/gallery');
  const sections = page.getByRole('tablist').first().getByRole('tab');
  await expect(sections).toHaveCount(10);
  for (const section of await sections.all()) {
    await section.click();
    await expect(section).toHaveAttribute('aria-selected', 'true');
  }

  // Images load last.
  await expect(page.getByRole('img')).toHaveCount(69);
  // An image that is still loading or has failed has a natural width of 0, so this waits for both
  // kinds to be gone.
  await expect
    .poll(() => page.evaluate(() => [...document.images].filter((image) => !image.naturalWidth).length))
    .toBe(0);
  const faces = await page.evaluate(() => [...document.fonts].map(({ family, status }) => `${family} ${status}`));
  expect(faces).toContain('tavix-icon loaded');
  expect(faces.filter((face) => face.endsWith('error'))).toEqual([]);
  expect(foreign).toEqual([]);
  expect(failed).toEqual([]);
});

test('a dialog keeps the keyboard focus until Escape closes it', async ({ page }) => {
  await page.goto('/gallery?transitions=off');
  await page.getByRole('tab', { name: 'Dialogs' }).click();
  const button = page.getByRole('button', { name: 'Alert', exact: true });
  await button.click();
  await expect(page.getByRole('dialog')).toBeFocused();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  // After three presses of Tab, the focus must still be on something inside the dialog.
  await expect(page.getByRole('dialog').locator(':focus')).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(button).toBeFocused();
});
