/*
 * Takes users without a Zurava through their first sign-in, where they join one, request access to
 * one or create their own. Each path ends when home shows the name of the expected Zurava. On the
 * way, the tests restart the app, let a request fail or lose its response, and check that the user
 * can carry on.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { button, killAndRestart } from './homeSteps';
import { henrik, leo, priya } from './people';
import { expectHome, signIn, start, startAs } from './signIn';

const expectIdle = (page: Page) => expect(page.getByRole('progressbar', { name: 'Loading' })).toHaveCount(0);

/**
 * Stops after signing in and doesn't wait for home, because these users land in the onboarding
 * first.
 */
async function begin(page: Page, email: string) {
  await start(page);
  await signIn(page, email);
}

test('a new user joins a Zurava, even after leaving the onboarding halfway', async ({ page, control }) => {
  test.slow();
  await begin(page, priya);
  await expect(page.getByText('Get started by joining your team')).toBeVisible();
  await expectIdle(page);
  await page.goBack();
  // The restart returns a new page, so the variable must be replaced before any further step.
  page = await killAndRestart(page);
  // The first "Join" runs into this error, "Ok" dismisses it, and the second "Join" must succeed.
  await control.post('next', { name: 'joinOrganization', statusCode: 500, message: 'Not now' });
  await button(page, 'Join').click();
  await button(page, 'Ok').click();
  await button(page, 'Join').click();
  await expect(page.getByText("You're now a member")).toBeVisible();
  await button(page, 'Get Started').click();
  await expect(page.getByText('Get notified on-the-go')).toBeVisible();
  page = await killAndRestart(page);
  await expectHome(page, 'Harbor & Pine');
});

test('users who must request access to a Zurava start in one of their own', async ({ page, control }) => {
  await control.post('people', { email: 'rita.moss@castell.example', name: 'Rita Moss', password: 'tavix' });
  await begin(page, 'rita.moss@castell.example');
  await button(page, 'Request Access').click();
  await expect(page.getByText('Your request has been submitted')).toBeVisible();
  await button(page, 'Get Started').click();
  await button(page, 'Yes, notify me').click();
  await expectHome(page, "Rita Moss's Zurava");
});

test('a new user creates one Zurava even if the response is lost, and invites other users', async ({
  page,
  openBrowser,
  control,
}) => {
  test.slow();
  await begin(page, leo);
  await page.getByRole('textbox').fill('Marchetti Boats');
  await page.getByText('Work', { exact: true }).click();
  await button(page, 'Next').click();
  await button(page, 'Skip').click();
  for (const email of [henrik, priya]) {
    await page.getByPlaceholder('Search other collaborators').fill(email);
    await page.getByRole('button', { name: /Henrik|Priya/ }).click();
  }
  // Searching for somebody who was already picked must show "Added" instead of offering them
  // again.
  await page.getByPlaceholder('Search other collaborators').fill(priya);
  await expect(page.getByText('Added')).toBeVisible();
  await button(page, 'Clear').click();
  // Unticks one of the two people, so 2 - 1 = 1 remains and the button below reads "Invite 1
  // people".
  await page.getByRole('checkbox', { name: 'Priya Nair' }).click();
  await button(page, 'Invite 1 people').click();
  // The Zurava is created but the app never hears of it, so it must reach home without creating
  // another.
  await control.post('next', { name: 'createOrganization', losesAnswer: true });
  await button(page, 'Get Started').click();
  await button(page, 'Maybe later').click();
  await expectHome(page, 'Marchetti Boats');
  await page.reload();
  await expectHome(page, 'Marchetti Boats');

  const mails = (await control.log()).filter(({ kind }) => kind === 'mail');
  // The unticked person must get no mail. This check also guarantees that `mails[0]` exists below.
  expect(mails.map(({ user }) => user)).toEqual([henrik]);
  const invited = await openBrowser();
  await startAs(invited, henrik, 'Henrik Aalto');
  await invited.goto((mails[0].input as { link: string }).link);
  await expectHome(invited, 'Marchetti Boats');
});
