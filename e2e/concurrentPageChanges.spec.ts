/*
 * Puts up to three users on one shared document and checks that changes crossing each other end in
 * the same pages and annotations for all. Two users open the document at the start; the third
 * opens it during the final comparison and so shows what the server holds. The tests queue a fate
 * for a coming request with control.post('next'), act in both windows, and let held requests go
 * with 'release'. A fate has to be queued before the click that sends its request.
 */
import type { Page } from '@playwright/test';
import { type DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { pdfFile } from './files';
import { expect, type OpenBrowser, test } from './fixtures';
import { ingrid, maya, tomas } from './people';

// Each test opens three browser windows, and some responses are delayed.
test.slow();

/** Tall enough for all pages, which are identified by their text. */
const viewport = { width: 375, height: 2400 };
test.use({ viewport });

const [summer, background, schedule, costs] = ['Summer', 'Background', 'Schedule', 'Costs'];

async function openThree(page: Page, openBrowser: OpenBrowser) {
  const others = await Promise.all([1, 2].map(() => openBrowser({ viewport })));
  const people = [maya, tomas, ingrid];
  // Promise.all keeps the order of its input, so the documents match the order of the people, and
  // the fixture's own page is first.
  const documents = await Promise.all([page, ...others].map((each, index) => startAtShared(each, people[index])));
  // The third user is signed in but leaves the document closed, because expectSame needs a viewer
  // without earlier state.
  await Promise.all(documents.slice(0, 2).map((document) => document.open(shared)));
  return documents;
}

/**
 * Compares number and order of the pages. allInnerTexts doesn't wait for anything, so toPass
 * repeats the reading until the viewer has caught up.
 */
const expectPages = (document: DocumentSteps, ...words: string[]) =>
  expect(async () => {
    const pages = await document.frame.locator('.spoken-words').allInnerTexts();
    // A page becomes the expected word that its text starts with, or its first 20 characters if
    // none fits, which keeps a failure message short.
    expect(pages.map((text) => words.find((word) => text.startsWith(word)) ?? text.slice(0, 20))).toEqual(words);
  }).toPass({ timeout: 20_000 });

/** Checks that all users see the same pages and annotations, also one who opens the document only now. */
async function expectSame(documents: DocumentSteps[], ...words: string[]) {
  const [mine, theirs, latecomer] = documents;
  await latecomer.open(shared);
  for (const document of documents) await expectPages(document, ...words);
  // The latecomer's export is the reference. The other viewers may still be receiving changes, so
  // they are polled until they equal it.
  const held = await latecomer.exportAnnotations();
  await expect.poll(mine.exportAnnotations).toEqual(held);
  await expect.poll(theirs.exportAnnotations).toEqual(held);
}

/**
 * Leaves the Pages panel open, so that a following click on Delete or Insert applies to the
 * selection. Numbers count from 1 in the current page order.
 */
async function choosePages(document: DocumentSteps, ...numbers: number[]) {
  await document.button('Pages').click();
  for (const number of numbers) await document.button(`Select page ${number}`).click();
}

const closePages = ({ frame }: DocumentSteps) =>
  frame.getByRole('region', { name: 'Pages' }).getByRole('button', { name: 'Close' }).click();

const crossed = 'Somebody else changed the pages at the same moment. Please try again.';

/**
 * The label goes into the test title, and the options are spread into the queued request.
 */
const fates = [
  ['prompt', {}],
  ['late', { delayMs: 2500 }],
  ['lost', { losesAnswer: true }],
] as const;

for (const [response, fate] of fates) {
  test(`a page that two users delete at the same time is deleted once, with a ${response} response`, async ({
    page,
    openBrowser,
    control,
  }) => {
    const documents = await openThree(page, openBrowser);
    const [mine, theirs] = documents;
    await Promise.all([choosePages(mine, 1), choosePages(theirs, 1)]);
    // Hold the requests on the server, so that both deletions are sent before either is applied.
    await control.post('next', { name: 'sendManipulationChanged', times: 2, isHeld: true, ...fate });
    await Promise.all([mine.button('Delete').click(), theirs.button('Delete').click()]);
    await Promise.all([closePages(mine), closePages(theirs)]);
    await control.post('release');
    const told = () => Promise.all([mine, theirs].map((document) => document.page.getByText(crossed).count()));
    // Sorting makes it irrelevant which user wins: [0, 1] means that exactly one of them is told.
    // This isn't checked when the answer is lost.
    if (!('losesAnswer' in fate)) await expect.poll(async () => (await told()).sort()).toEqual([0, 1]);
    // One page is gone. If both deletions of page 1 were applied one after the other, Background
    // would be gone, too.
    await expectSame(documents, background, schedule, costs);
  });

  test(`a redaction and another user's page changes are both saved, with a ${response} response`, {
    tag: response === 'late' ? '@plain' : [],
  }, async ({ page, openBrowser, control }) => {
    const documents = await openThree(page, openBrowser);
    const [mine, theirs] = documents;
    const words = () => mine.frame.locator('.spoken-words').first().innerText();
    const before = await words();
    await choosePages(theirs, 4);
    await theirs.button('Delete').click();
    // The redaction starts after the other user's deletion has arrived in this viewer.
    await expectPages(mine, summer, background, schedule);

    await mine.chooseToolbar('Redact');
    await mine.chooseTool('Redact text');
    const { x = 0, y = 0, width = 0, height = 0 } = (await mine.annotation('seed-highlight').boundingBox()) ?? {};
    // Drags along the middle of the highlight, 2 pixels inside its ends. A box at x 40, y 100 with
    // size 120 by 20 gives a drag from (42, 110) to (158, 110).
    await mine.drag([x + 2, y + height / 2], [x + width - 2, y + height / 2]);
    await mine.button('Apply').click();
    await control.post('next', { name: '/document/v2/sync-file-s3', ...fate });
    await page.getByRole('button', { name: 'Apply', exact: true }).click();
    await closePages(theirs);

    await theirs.page.getByRole('button', { name: 'Reload' }).click({ timeout: 30_000 });
    await theirs.expectOpen();
    await expect(page.getByText('Syncing data to get your file updated')).toBeHidden();
    const after = await words();
    // A redaction removes text from the page itself, so the text must be shorter than before.
    expect(after.length).toBeLessThan(before.length);
    await expectSame(documents, summer, background, schedule);
    for (const { frame } of documents) expect(await frame.locator('.spoken-words').first().innerText()).toBe(after);
  });

  test(`a file can't be inserted if another user deletes a page first, with a ${response} response`, async ({
    page,
    openBrowser,
    control,
  }) => {
    const documents = await openThree(page, openBrowser);
    const [mine, theirs] = documents;
    await Promise.all([choosePages(mine, 1), choosePages(theirs, 3)]);
    await mine.button('Insert').click();
    // Delay saving, so that a page is deleted after the file was uploaded.
    await control.post('next', { name: '/document/v2/sync-file-s3', isHeld: true, ...fate });
    // Both waits start before the click that causes the events, since an event that comes earlier
    // would be missed.
    const storing = page.waitForRequest('**/document/v2/sync-file-s3');
    const chooser = page.waitForEvent('filechooser');
    await mine.frame.getByRole('menuitem', { name: /file/i }).click();
    await (await chooser).setFiles(await pdfFile('Annex.pdf'));
    await storing;
    await theirs.button('Delete').click();
    // The deletion must be in the server's log before the held saving is released, otherwise the
    // order that this test is about isn't certain.
    await expect
      .poll(async () => (await control.log()).filter(({ name }) => name === 'sendManipulationChanged'))
      .toHaveLength(1);
    await control.post('release');

    await expect(page.getByText(crossed)).toBeVisible({ timeout: 30_000 });
    await expectSame(documents, summer, background, costs);
  });
}

test('a comment draft follows its page when others are deleted, even after a reload', {
  tag: '@plain',
}, async ({ page: first, openBrowser, control }) => {
  const documents = await openThree(first, openBrowser);
  // The roles are swapped here: the first window deletes pages, and the second one holds the
  // draft.
  const [theirs, mine] = documents;
  const { page } = mine;
  const field = page.locator('iframe[title^="Comment or add others"]').contentFrame().getByRole('textbox');
  const { y = 0 } = (await mine.frame.locator('.page').nth(2).boundingBox()) ?? {};
  await mine.chooseToolbar('Annotate');
  await mine.chooseTool('Comment');
  await page.mouse.click(100, y + 300);
  // Typed keys go to the focused element, so the field must have the focus first.
  await expect(field).toBeFocused();
  await page.keyboard.type('Until when?');

  await choosePages(theirs, 1);
  await theirs.button('Delete').click();
  await expectPages(mine, background, schedule, costs);
  await control.post('access', { email: tomas, documentId: sharedId, role: 'VIEWER' });
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(field).toHaveText('Until when?');
  // The Pages panel is still open from the first deletion. Page 1 is now Background.
  await theirs.button('Select page 1').click();
  await theirs.button('Delete').click();
  await expectPages(mine, schedule, costs);
  await page.getByRole('button', { name: 'Comment', exact: true }).click();
  // The draft began on the third page, index 2. Two deletions before it move it to index 1 and
  // then 0. The s flag lets the pattern span line breaks.
  await expect.poll(mine.exportAnnotations).toEqual([expect.stringMatching(/page="0".*Until when/s)]);
  await expect.poll(theirs.exportAnnotations).toHaveLength(1);
  await expectSame(documents, schedule, costs);
});
