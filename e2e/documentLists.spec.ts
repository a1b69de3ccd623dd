/*
 * Checks what the document lists show when answers are slow, late, rejected or missed, and that
 * tabs, sorting and scrolling give the right rows. Faults are planned through `control` before the
 * action that sends the request, because the planned answer goes to the next request of that name.
 * The tests then drive the page as a user does and compare names on the screen. The scrolling and
 * recovery tests also change data through `service` without the page. The recovery test counts
 * requests from the service's log.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { type Control, expect, test } from './fixtures';
import { button } from './homeSteps';
import { clara, henrik, maya, tomas } from './people';
import { expectHome, startAs } from './signIn';

const tab = (page: Page, name: string) => page.getByText(name, { exact: true }).first();
const menuOf = (page: Page, name: string) => button(page, `More actions for ${name}`);
/**
 * Must run before the page sends the request. Three seconds leave the test time to change tabs or
 * workspaces while the answer is still on its way.
 */
const slowly = (control: Control, name: string) => control.post('next', { name, delayMs: 3000 });

test('a slow list finishes loading while another tab is open', async ({ page, control }) => {
  await slowly(control, 'getDocuments');
  await startAs(page, maya, 'Maya Lindqvist');
  // Leaves the first tab while its documents are still delayed. The answer then arrives for a tab
  // that is not on show, and must still be there on the return.
  await tab(page, 'Starred').click();
  await expect(page.getByText('Tax Return 2025 – Draft')).toBeVisible();
  await expect(page.getByText('Lisbon Itinerary')).toBeHidden();
  await tab(page, 'My Documents').click();
  await expect(page.getByText('Lisbon Itinerary')).toBeVisible();
});

test('a late response for one workspace never appears in the next', async ({ page, control }) => {
  await slowly(control, 'getOrganizationDocuments');
  // Registered before the sign-in, because `waitForRequest` only sees requests sent after it is
  // called. It isn't awaited until the other workspace is open. Requests without a body have null
  // as post data, which counts as no match.
  const harborDocuments = page.waitForRequest((request) => !!request.postData()?.includes('getOrganizationDocuments'));
  await startAs(page, clara, 'Harbor & Pine');
  await tab(page, 'Harbor & Pine').click();
  await page.getByText('Castell Legal').last().click();
  await expect(page.getByText('No files here!')).toBeVisible();
  // Waits until the delayed body has arrived completely. Without this, the last check could pass
  // simply because the old documents were not there yet.
  await (await (await harborDocuments).response())?.finished();
  await tab(page, 'Shared with me').click();
  await tab(page, 'My Documents').click();
  await expect(page.getByText('No files here!')).toBeVisible();
});

test('folders are sorted in the chosen order', async ({ page }) => {
  await startAs(page, maya, 'Maya Lindqvist');
  // Matches whole names only, in page order, so that `toHaveText` with a list checks the number
  // and the order of the folders at once.
  const folders = page.getByText(/^(Travel|Home|Studies)$/);
  await expect(folders).toHaveText(['Travel', 'Home', 'Studies']);
  await page.getByRole('button', { name: 'Sort folders' }).click();
  await page.getByRole('radio', { name: 'Name' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(folders).toHaveText(['Home', 'Studies', 'Travel']);
});

/**
 * Pairs each workspace with its tabs, and each tab with a text it must show. The order matters
 * twice: the keys are the expected order of the tabs, and the last workspace is the one that must
 * still be selected after the reload.
 */
const workspaces: [string, Record<string, string>][] = [
  [
    'Harbor & Pine',
    {
      'My Documents': 'Salary Review',
      'Shared with me': 'Files shared with you will appear here.',
      'Harbor & Pine': 'Boathouse Café – Concept',
      Teams: 'Moodboard Lobby',
      Starred: 'No starred files or folders.',
    },
  ],
  ['Clara Jensen', { 'My Documents': 'No files here!', 'Shared with me': 'Files shared', Starred: 'No starred files' }],
  [
    'Castell Legal',
    {
      'My Documents': 'No files here!',
      'Shared with me': 'Files shared',
      'Castell Legal': 'Power of Attorney',
      Starred: 'No starred files',
    },
  ],
];

test('each workspace shows its own tabs and documents, and stays selected after a reload', {
  tag: '@plain',
}, async ({ page }) => {
  await startAs(page, clara, 'Harbor & Pine');
  for (const [index, [workspace, tabs]] of workspaces.entries()) {
    // The first workspace is already open after the sign-in. For the others, the button named
    // after the current workspace opens the choice: at index 1, that is "Harbor & Pine", and
    // "Clara Jensen" is chosen from there.
    if (index > 0) {
      await button(page, workspaces[index - 1][0]).click();
      await page.getByRole('button', { name: new RegExp(`^${workspace}`) }).click();
      await expectHome(page, workspace);
    }
    await expect(page.getByRole('tablist').first().getByRole('tab')).toHaveText(Object.keys(tabs));
    for (const [name, content] of Object.entries(tabs)) {
      await page.getByRole('tab', { name, exact: true }).click();
      await expect(page.getByText(content)).toBeVisible();
    }
  }
  await page.reload();
  await expectHome(page, 'Castell Legal');
});

/** Scrolls to the end as fast as the page can render, and returns all document names on the way. */
const readToTheEnd = (page: Page, count: number) =>
  page.evaluate(async (count) => {
    // Gathers names across frames, so rows may leave the page once they have been seen. A set
    // keeps the order of insertion, so the result also tells in which order the rows appeared. If
    // fewer than `count` names exist, the loop goes on until the test times out.
    const seen = new Set<string>();
    while (seen.size < count) {
      const rows = [...document.querySelectorAll('[aria-label^="More actions for"]')];
      const names = rows.map((row) => String(row.getAttribute('aria-label')));
      // The set would hide a row that is drawn twice in the same frame, so this is checked before
      // the names are added.
      if (new Set(names).size < names.length) throw new Error(`Drawn twice: ${names}`);
      for (const name of names) seen.add(name);
      rows.at(-1)?.scrollIntoView();
      await new Promise(requestAnimationFrame);
    }
    return [...seen];
  }, count);

test('users can scroll through 300 documents, each shown once and in order', async ({ page, service }) => {
  const documents = await (await signInAt(service, henrik)).ownDocuments(300);
  // Labels leave out the extension: "Plan.pdf" becomes "More actions for Plan".
  const wanted = documents.map(({ name }) => `More actions for ${name.replace(/\.pdf$/, '')}`);
  await startAs(page, henrik, 'Henrik Aalto');
  await expect(button(page, wanted[0])).toBeVisible();
  expect(await readToTheEnd(page, wanted.length)).toEqual(wanted);
  await button(page, 'Show as a grid').click();
  // Reading only goes downwards, so the first document must be on screen again before the second
  // pass.
  await expect(button(page, wanted[0])).toBeVisible();
  expect(await readToTheEnd(page, wanted.length)).toEqual(wanted);
});

const ZURAVAS_LIST = `query ($orgId: ID!) {
  getOrganizationDocuments(input: { orgId: $orgId, tab: ORGANIZATION, query: { searchKey: "Fire" } }) {
    documents { _id }
  }
}`;

test('a list recovers from rejected requests and missed updates without extra requests', async ({
  page,
  control,
  service,
}) => {
  await startAs(page, clara, 'Harbor & Pine');
  await expect(menuOf(page, 'Salary Review')).toBeVisible();
  const start = (await control.log()).at(-1)?.n;
  await control.post('slow', { maxMs: 1000 });
  // Planned just before the tab is opened, so that the first request of the list takes it and the
  // retry succeeds.
  await control.post('next', { name: 'getOrganizationDocuments', statusCode: 500, message: 'Not now' });
  await page.getByRole('tab', { name: 'Harbor & Pine' }).click();
  await button(page, 'Ok').click();
  await button(page, 'Try again').click();
  await expect(menuOf(page, 'Fire Safety Report')).toBeVisible();

  // Another user deletes a document while this one is offline.
  const colleague = await signInAt(service, tomas);
  const { orgsOfUser } = await colleague.get<{ orgsOfUser: { organization: { _id: string } }[] }>(
    '{ orgsOfUser { organization { _id } } }',
  );
  const { getOrganizationDocuments } = await colleague.get<{
    getOrganizationDocuments: { documents: { _id: string }[] };
  }>(ZURAVAS_LIST, { orgId: orgsOfUser[0].organization._id });
  // Cuts the connection before the deletion, so that the row can only disappear through a refetch.
  await control.post('drop', { email: clara, forMs: 1000 });
  await colleague.get('mutation ($id: ID!) { deleteDocument(input: { documentId: $id }) { statusCode } }', {
    id: getOrganizationDocuments.documents[0]._id,
  });
  await expect(menuOf(page, 'Fire Safety Report')).toBeHidden();
  await expect(menuOf(page, 'Client Brief Ferreira')).toBeVisible();

  // Waits for pending loads to end, since a request that is sent later would be missing from the
  // count.
  await expect(page.getByLabel(/^Loading/)).toHaveCount(0);
  await expect(page.getByRole('progressbar')).toHaveCount(0);
  const asked = (await control.log(start)).filter(({ name, user }) => name.endsWith('Documents') && user === clara);
  // Opening the tab, the retry, and the refetch after reconnecting.
  expect(asked).toHaveLength(3);
});
