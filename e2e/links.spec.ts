import { DocumentSteps } from './documentSteps';
import { expect, test } from './fixtures';
import { expectHome, signIn, signOut, start, startAs } from './signIn';

const clara = 'clara.jensen@harborpine.example';

test('somebody who was signed out while reading is asked to sign in by the first tool, and reads on', async ({
  page,
  context,
}) => {
  test.slow();
  await startAs(page, clara, 'Harbor & Pine');
  const document = new DocumentSteps(page);
  await document.open('Salary Review');
  const other = await context.newPage();
  await start(other);
  await expectHome(other, 'Harbor & Pine');
  await signOut(other);

  await document.chooseToolbar('Draw');
  await document.button('Rectangle').click();
  await expect(page.getByText('seconds')).toBeVisible();
  await signIn(page, clara);
  await document.expectOpen();
  await document.chooseToolbar('Draw');
  await document.draw('Rectangle', [100, 300], [200, 400]);
  await document.expectMarkCount(1);
  await page.reload();
  await document.open('Salary Review');
  await document.expectMarkCount(1);
});
