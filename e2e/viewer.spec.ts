import { DocumentSteps, expectSameAnnotations, openTogether, shared } from './documentSteps';
import { expect, test } from './fixtures';
import { ingrid, maya } from './people';
import { startAs } from './signIn';

test('a document opens with its annotations, and moves to the top of the list', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open('Home Insurance Policy');
  await document.leave();
  const titles = page.getByText(/Home Insurance Policy|Apartment Lease 2026/);
  await expect(titles.first()).toHaveText('Home Insurance Policy');
  await document.open(shared);
  await expect.poll(document.annotations).not.toEqual({});
  await page.goBack();
  await expect(titles.first()).toBeVisible();
});

test('another user sees a new annotation at once and can change it', async ({ page, openBrowser, control }) => {
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  await Promise.all([mine.expectAnnotationCount(3), theirs.expectAnnotationCount(3)]);
  const [before] = (await control.log()).slice(-1);

  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await theirs.expectAnnotationCount(4);
  await expectSameAnnotations(mine, theirs);

  await theirs.page.mouse.click(80, 450);
  await theirs.drag([80, 450], [130, 480]);
  const sent = async () =>
    (await control.log(before.n))
      .filter(({ name }) => name === 'annotationChanged')
      .map(({ user, input }) => [user, (input as { annotationAction: string }).annotationAction]);
  await expect.poll(sent).toEqual([
    [maya, 'add'],
    [ingrid, 'modify'],
  ]);
  await expectSameAnnotations(mine, theirs);

  const seen = await theirs.annotations();
  await mine.leave();
  await mine.open(shared);
  await expect.poll(mine.annotations).toEqual(seen);
});
