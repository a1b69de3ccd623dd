import { DocumentSteps, openTogether, shared } from './documentSteps';
import { expect, secondUser, test } from './fixtures';
import { ingrid, maya } from './people';
import { startAs } from './signIn';

test('a document opens with its marks and stands first in the list afterwards', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await document.leave();
  const titles = page.getByText(/Home Insurance Policy|Apartment Lease 2026/);
  await expect(titles.first()).toHaveText('Home Insurance Policy');
  await document.open(shared);
  await expect.poll(document.marks).not.toEqual({});
  await page.goBack();
  await expect(titles.first()).toBeVisible();
});

test('what one draws, the other sees, changes and keeps', async ({ page, browser, baseURL, control }) => {
  const colleague = await secondUser(browser, String(baseURL));
  const [mine, theirs] = await openTogether(page, colleague);
  await expect.poll(theirs.marks).toEqual(await mine.marks());
  const [before] = (await control.log()).slice(-1);

  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await expect.poll(async () => Object.keys(await mine.marks()).length).toBeGreaterThan(0);
  await expect.poll(theirs.marks).toEqual(await mine.marks());

  await theirs.page.mouse.click(80, 450);
  await theirs.drag([80, 450], [130, 480]);
  await expect.poll(mine.marks).toEqual(await theirs.marks());

  const sent = (await control.log(before.n)).filter(({ name }) => name === 'annotationChanged');
  expect(sent.map(({ user, input }) => [user, (input as { annotationAction: string }).annotationAction])).toEqual([
    [maya, 'add'],
    [ingrid, 'modify'],
  ]);

  const seen = await theirs.marks();
  await mine.leave();
  await mine.open(shared);
  await expect.poll(mine.marks).toEqual(seen);
});
