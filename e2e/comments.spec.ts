/*
 * Tests the life of a comment, from typing it in the editor's iframe through sending, replying,
 * editing and deleting to the draft that is left when something gets in the way. `placeNote` opens
 * the dialog and waits for the focus, so the tests can type through the page's keyboard right
 * after it. They then compare three views: the user's own window, the windows of others, and the
 * log of `control`, which can also hold back or refuse requests to bring about rare orders of
 * events. Comments of other authors are put in with XFDF, without using the editor.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId, startAtShared } from './documentSteps';
import { pdfFile } from './files';
import { expect, test } from './fixtures';
import { readClipboard, share } from './homeSteps';
import { clara, daniel, henrik, ingrid, maya, tomas } from './people';
import { signIn, signOut, startAs, startLiveAs } from './signIn';

/** The comment editor is in an iframe. */
const field = (page: Page) =>
  page.locator('iframe[title^="Comment or add others"]').contentFrame().getByRole('textbox');

/** Types a word like the keyboards of phones, which keep each word in an IME composition until the next character. */
async function compose(page: Page, word: string) {
  // Uses the DevTools protocol, as the keyboard of Playwright has no compositions that are left
  // open. This ties the tests to Chromium.
  const keyboard = await page.context().newCDPSession(page);
  for (let end = 1; end <= word.length; end += 1) {
    const text = word.slice(0, end);
    // Replaces the composition with a longer one, so `Hi` is sent as `H`, then `Hi`. The last one
    // isn't committed here: the caller does that, or tests what happens when nobody does.
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
  }
}

/**
 * Returns only when the editor has the focus. Keys pressed earlier would go to the page instead of
 * the comment.
 */
async function placeNote(document: DocumentSteps, x: number, y: number) {
  await document.chooseTool('Comment');
  await document.page.mouse.click(x, y);
  await expect(document.page.getByRole('dialog', { name: 'New comment' })).toBeVisible();
  await expect(field(document.page)).toBeFocused();
}

test('a new comment is sent once, with an email to each mentioned user', async ({ page, openBrowser, control }) => {
  test.slow();
  const owner = await openBrowser();
  await Promise.all([startAs(page, tomas, 'Harbor & Pine'), startAs(owner, maya, 'Maya Lindqvist')]);
  await page.getByRole('tab', { name: 'Shared with me' }).click();
  const [mine, theirs] = [new DocumentSteps(page), new DocumentSteps(owner)];
  await Promise.all([mine.open(shared), theirs.open(shared)]);
  const countAnnotations = async (document: DocumentSteps) => Object.keys(await document.annotations()).length;
  await expect.poll(() => countAnnotations(mine)).toBeGreaterThan(0);
  await expect.poll(() => countAnnotations(theirs)).toBeGreaterThan(0);
  // The count is the baseline for the checks below, and is taken once both windows have loaded
  // their annotations.
  const count = await countAnnotations(theirs);
  await control.post('access', { email: henrik, documentId: sharedId, role: 'VIEWER' });
  // Marks the place in the log after which `arrived` looks, so that requests from signing in and
  // opening the document don't count.
  const [before] = (await control.log()).slice(-1);
  const arrived = async (kind: string) => (await control.log(before.n)).filter((entry) => entry.kind === kind);

  await mine.chooseToolbar('Annotate');
  await placeNote(mine, 180, 560);
  await page.keyboard.type('Never mind');
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Placing a note adds an annotation right away, so cancelling has to remove it again.
  await expect.poll(() => countAnnotations(mine)).toBe(count);

  await placeNote(mine, 180, 560);
  await expect(page.getByRole('button', { name: 'Comment', exact: true })).toBeDisabled();
  // The composition alone has to enable the button, since on phones a word may stay uncommitted
  // until the user taps it. The exact name keeps the button apart from others whose name contains
  // "comment".
  await compose(page, 'Hi');
  await expect(page.getByRole('button', { name: 'Comment', exact: true })).toBeEnabled();
  // Commits the composition, which leaves a single `Hi`.
  await page.keyboard.insertText('Hi');
  await page.keyboard.type(' @');
  // The search for users has to work with a word that is still being composed.
  await compose(page, 'lind');
  await expect(page.getByRole('button', { name: /^Mention/ })).toHaveCount(1);
  await page.getByRole('button', { name: 'Mention Maya Lindqvist' }).click();
  await expect(field(page)).toContainText(maya);
  // Starts without a space, as choosing a mention adds one: the content expected below has a space
  // between the address and `and`.
  await page.keyboard.type('and @henr');
  await expect(page.getByRole('button', { name: 'Mention Henrik Aalto' })).toBeVisible();
  // Press all keys at once, before the app can respond.
  await Promise.all(['ArrowDown', 'Enter', ...'so <b>'].map((key) => page.keyboard.press(key)));
  await page.getByRole('button', { name: 'Bold' }).click();
  await expect(page.getByRole('button', { name: 'Bold', pressed: true })).toBeVisible();
  // The word is still in composition when the button is clicked, so sending must include it.
  await compose(page, 'look');
  await page.getByRole('button', { name: 'Comment', exact: true }).click();

  await expect.poll(() => countAnnotations(theirs)).toBe(count + 1);
  // The owner's window already shows the comment, so its request is in the log. `more` would hold
  // a second one.
  const [change, ...more] = (await arrived('socket')).filter(({ name }) => name === 'annotationChanged');
  expect(more).toEqual([]);
  // The typed `<b>` stays literal text in the content, while the real formatting appears as
  // `strong` in the XFDF, escaped because it is HTML inside XML.
  expect(change.input).toMatchObject({
    comment: { content: 'Hi @maya.lindqvist@fernhill.example and @henrik.aalto@northquay.example so <b>look' },
    xfdf: expect.stringContaining('&lt;strong&gt;look&lt;/strong&gt;'),
  });
  const mentions = (await arrived('mail')).filter(({ name }) => name.includes('mentioned you'));
  expect(mentions.map(({ user }) => user)).toEqual([maya, henrik]);

  await theirs.leave();
  // Opening the document again shows that the comment was stored, and still only once.
  await theirs.open(shared);
  await expect.poll(() => countAnnotations(theirs)).toBe(count + 1);
});

test('a comment contains every letter that is typed as soon as its dialog opens', async ({ page }) => {
  const document = await startAtShared(page, maya);
  await document.open(shared);
  await document.chooseToolbar('Annotate');
  await document.chooseTool('Comment');
  await page.mouse.click(180, 560);
  // Clicks the editor as soon as it exists, without waiting for the focus as `placeNote` does,
  // because this early moment is what the test is about.
  await field(page).click();
  // Makes 167 characters, typed 4 ms apart, so typing goes on for about 0.7 seconds while the
  // dialog settles. The last space is cut off because the comparison of texts ignores it.
  const text = 'Just type, without waiting. '.repeat(6).trim();
  await page.keyboard.type(text, { delay: 4 });
  await expect(field(page)).toHaveText(text);
});

test('users reply to, resolve and delete comments as far as their role permits', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  test.slow();
  const [colleague, commenter] = await Promise.all([
    openBrowser(),
    openBrowser({ viewport: { width: 1024, height: 768 } }),
  ]);
  await Promise.all([
    startAs(page, maya, 'Maya Lindqvist'),
    startAs(colleague, ingrid, 'Harbor & Pine'),
    startAs(commenter, daniel, 'Harbor & Pine'),
  ]);
  for (const other of [colleague, commenter]) await other.getByRole('tab', { name: 'Shared with me' }).click();
  const pages = [page, colleague, commenter];
  // In the order of `pages`: 0 is the owner, 1 the colleague and 2 the commenter with the tablet.
  const documents = pages.map((each) => new DocumentSteps(each));
  await Promise.all(documents.map((document) => document.open(shared)));
  await Promise.all(documents.map((document) => document.button('Comments').click()));
  const [before] = (await control.log()).slice(-1);

  await colleague.getByRole('button', { name: 'Add a Reply' }).click();
  await expect(field(colleague)).toBeFocused();
  await colleague.getByRole('button', { name: 'Bold' }).click();
  await colleague.keyboard.type('Good idea');
  // Without `exact`, the name would also match "Add a Reply".
  await colleague.getByRole('button', { name: 'Reply', exact: true }).click();
  await expect(page.getByText('Good idea')).toBeVisible();
  // The two other users in the thread get an email, but not the author of the reply.
  await expect
    .poll(async () => (await control.log(before.n)).flatMap(({ kind, user }) => (kind === 'mail' ? user : [])))
    .toEqual([maya, daniel]);

  // On tablets, the thread opens next to the others. Daniel can't delete other users' comments.
  await commenter.getByText('Which picture do we want').click();
  await commenter.getByRole('button', { name: 'More', exact: true }).nth(1).click();
  await commenter.getByRole('menuitem', { name: 'Delete' }).click();
  await commenter.getByRole('button', { name: 'Confirm' }).click();
  await expect(commenter.getByText('Can not remove annotation!')).toBeVisible();
  await commenter.getByRole('button', { name: 'Ok' }).click();

  // Opens the same thread from the list. The second call shows whether the half-written reply is
  // still there after the click outside has closed it.
  const openHalfWritten = async () => {
    await documents[2].button('Comments').click();
    await commenter.getByText('Which picture do we want').click();
  };
  await openHalfWritten();
  await commenter.getByRole('button', { name: 'Add a reply' }).click();
  await expect(field(commenter)).toBeFocused();
  await commenter.keyboard.type('What if');
  await commenter.mouse.click(100, 500);
  await openHalfWritten();
  await expect(field(commenter)).toHaveText('What if');

  await page.getByRole('button', { name: 'Resolve' }).click();
  await expect(colleague.getByText('Resolved comment')).toBeVisible();
  // Taking back the resolution must reach the other user too, not just the window where it was
  // made.
  await page.getByText('Undo', { exact: true }).click();
  await expect(colleague.getByText('Resolved comment')).toBeHidden();

  await colleague.getByRole('button', { name: 'Add a Reply' }).click();
  await expect(field(colleague)).toBeFocused();
  await colleague.keyboard.type('Half a thought');
  // The role is lowered in the middle of a reply. The app asks for a reload, and the text has to
  // outlast it, even though a viewer can't send it.
  await control.post('access', { email: ingrid, documentId: sharedId, role: 'VIEWER' });
  await colleague.getByRole('button', { name: 'Reload' }).click();
  await expect(field(colleague)).toHaveText('Half a thought');

  // Starts over as a viewer, who can still read the thread.
  await colleague.reload();
  await colleague.getByRole('tab', { name: 'Shared with me' }).click();
  await documents[1].open(shared);
  await documents[1].button('Comments').click();
  await expect(colleague.getByText('Good idea')).toBeVisible();

  // Deletes the first comment of the thread, and its replies go with it. The commenter's
  // half-written reply has to stay in the editor.
  await page.getByRole('button', { name: 'More', exact: true }).first().click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(colleague.getByText('Good idea')).toBeHidden();
  await expect(field(commenter)).toHaveText('What if');
  // The comment to reply to is gone, so the reply can't be added. The user is offered the text to
  // copy, and the clipboard has to contain it in full.
  await commenter.getByRole('button', { name: 'Reply', exact: true }).click();
  await commenter.getByRole('button', { name: 'Copy text' }).click();
  await expect.poll(() => commenter.evaluate(() => navigator.clipboard.readText())).toBe('What if');
});

for (const [platform, width, height, keyboard] of [
  ['ios', 375, 812, 336],
  ['android', 360, 640, 250],
] as const) {
  test(`shows a comment on its page, and while the user replies (${platform})`, async ({ page, control }) => {
    await page.setViewportSize({ width, height });
    await page.goto(`/?platform=${platform}`);
    const document = await startAtShared(page, tomas);
    await document.open(shared);
    const annotationId = 'end-of-last-page';
    // Pages count from 0 and heights from the bottom edge in XFDF, so this note is at the foot of
    // the fourth page. That is where a sheet at the bottom of the screen would most easily cover
    // it.
    const note = `<text name="${annotationId}" title="${maya}" subject="Comment" page="3" rect="200,40,220,60"><contents>Paid?</contents></text>`;
    const xfdf = `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add>${note}</add></xfdf>`;
    const payload = { documentId: sharedId, annotationId, xfdf };
    // Passes the note to the open window like a change by another user.
    await control.post('emit', { email: tomas, event: 'annotationChanged', payload });
    await document.button('Comments').click();
    const panel = page.getByRole('dialog', { name: 'Comments' });
    await panel.getByRole('button', { name: 'Next' }).click();
    const sheetTop = async () => (await panel.getByText('View all').boundingBox())?.y;
    const iconBottom = async () => {
      // Without a box, the result is NaN, which is less than nothing, so the poll goes on until
      // the icon is drawn.
      const { y = Number.NaN, height = 0 } = (await document.annotation(annotationId).boundingBox()) ?? {};
      return y + height;
    };
    // The icon has to end above the sheet. If the sheet has no box, the limit is 0 and the check
    // fails instead of passing by accident.
    await expect.poll(iconBottom).toBeLessThan((await sheetTop()) ?? 0);

    await panel.getByRole('button', { name: 'Add a Reply' }).click();
    await expect(field(page)).toBeFocused();
    // Browsers have no on-screen keyboard. On phones, it makes the room for the dialog lower, but not the window.
    await panel.evaluate((element, paddingBottom) => {
      // With 336 of 812 pixels taken on `ios` and 250 of 640 on `android`, 476 and 390 pixels are
      // left. The title, the comment and the button all have to be fully visible in the window
      // then.
      Object.assign(element.parentElement?.style ?? {}, { paddingBottom });
    }, `${keyboard}px`);
    for (const seen of ['Reply comment', 'Paid?', 'Cancel']) {
      await expect(panel.getByText(seen, { exact: true })).toBeInViewport({ ratio: 1 });
    }
  });
}

test("late responses to earlier comments don't affect the one being written", async ({ page, control }) => {
  test.slow();
  // Registered before the app's own listener, to be able to delay the viewer's responses.
  await page.addInitScript(() => {
    let late: MessageEvent[] | undefined;
    const hold = (event: MessageEvent) => {
      // Until `holdAnswers` is fired, `late` is undefined and messages pass as usual. Other kinds
      // of messages pass even after that.
      if (!late || event.data?.type !== 'result') return;
      event.stopImmediatePropagation();
      late.push(event);
    };
    window.addEventListener('message', hold, true);
    window.addEventListener('holdAnswers', () => {
      late = [];
    });
    window.addEventListener('releaseAnswers', () => {
      const answers = late ?? [];
      // Must be reset before the messages are fired again. Otherwise `hold` would catch them and
      // add them to the very list that the loop runs through, which would then never end.
      late = undefined;
      for (const { data, source } of answers) window.dispatchEvent(new MessageEvent('message', { data, source }));
    });
  });
  const tell = (name: string) => page.evaluate((event) => window.dispatchEvent(new Event(event)), name);
  const document = await startAtShared(page, tomas);
  await document.open(shared);
  await document.chooseToolbar('Annotate');
  const dialog = page.getByRole('dialog', { name: 'New comment' });
  // Callers pass a different height for each note, so that a click doesn't hit an earlier one.
  const write = async (text: string, y: number) => {
    await placeNote(document, 180, y);
    await page.keyboard.type(text);
  };
  const send = () => dialog.getByRole('button', { name: 'Comment' }).click();
  const [before] = (await control.log()).slice(-1);
  const sent = async () =>
    (await control.log(before.n)).flatMap(({ name, input, status }) =>
      name === 'annotationChanged' ? [[(input as { comment: { content: string } }).comment.content, status]] : [],
    );

  // Both requests wait for the release and are then refused, at a time when the third comment is
  // being written.
  await control.post('next', { name: 'annotationChanged', code: 'no_permission', isHeld: true, times: 2 });
  for (const [text, y] of [
    ['One', 560],
    ['Two', 480],
  ] as const) {
    await write(text, y);
    await send();
    await expect(dialog).toBeHidden();
  }
  await write('Three', 400);
  await control.post('release');
  await page.getByRole('button', { name: 'Copy text' }).click();
  // The refused texts are offered together, with an empty line between them. "Three" isn't among
  // them, since it is still in the editor.
  await expect.poll(() => readClipboard(page)).toBe('One\n\nTwo');

  await tell('holdAnswers');
  // The viewer's answer is held back, so sending stops halfway and can be cancelled. The answer
  // then arrives when "Four" is in the dialog, and must neither send "Three" nor close the dialog
  // on the new text.
  await send();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog).toBeHidden();
  await write('Four', 320);
  await tell('releaseAnswers');
  await send();
  await expect(dialog).toBeHidden();
  // The two refused comments and the last one. "Three" is missing because it was cancelled before
  // it reached the service.
  await expect.poll(sent).toEqual([
    ['One', 403],
    ['Two', 403],
    ['Four', 200],
  ]);

  await document.button('Comments').click();
  await control.post('next', { name: 'annotationChanged', code: 'no_permission', isHeld: true });
  const answer = async () => {
    await page.getByRole('button', { name: 'Add a Reply' }).click();
    await expect(field(page)).toBeFocused();
  };
  await answer();
  await page.keyboard.type('Five');
  await page.getByRole('button', { name: 'Reply', exact: true }).click();
  // Opens an empty reply before the refusal arrives. As there is nothing in it to overwrite, the
  // refused text returns to the editor, unlike "One" and "Two", which came back while "Three" was
  // being written.
  await answer();
  await control.post('release');
  await expect(field(page)).toHaveText('Five');
});

test('editing a comment keeps its line breaks, spaces and special characters', async ({ page, control }) => {
  const styledComment = '<p>a  b &amp; c &lt; d &lt;b&gt;</p><ol><li data-list="bullet">e</li></ol>';
  // The JSON goes into an attribute in double quotes, so its quotes and markup have to be
  // character references. For example, `<` becomes `&#60;`.
  const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  // Three kinds of content: formatted text in the custom data with empty contents, plain contents
  // alone, and 48,000 characters that exceed what the editor takes.
  const notes = {
    ours: `<contents/><trn-custom-data bytes="${escaped(JSON.stringify({ styledComment }))}"/>`,
    others: '<contents>f  g\n\nh</contents>',
    endless: `<contents>${'Endless\n'.repeat(6000)}</contents>`,
  };
  const document = await startAtShared(page, tomas);
  await document.open(shared);
  for (const [annotationId, content] of Object.entries(notes)) {
    // The note has the signed-in user as its author, as the test goes on to edit it.
    const note = `<text name="${annotationId}" title="${tomas}" subject="Comment" page="0" rect="9,9,33,33">${content}</text>`;
    const xfdf = `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add>${note}</add></xfdf>`;
    const payload = { documentId: sharedId, annotationId, xfdf };
    await control.post('emit', { email: tomas, event: 'annotationChanged', payload });
  }
  await document.button('Comments').click();
  const edit = async (text: string) => {
    await page.getByText('View all').click();
    await page.getByText(text).first().click();
    await page.getByRole('button', { name: 'More', exact: true }).click();
    await page.getByRole('menuitem', { name: 'Edit' }).click();
  };
  const rewrite = async (text: string) => {
    await edit(text);
    await expect(field(page)).toBeFocused();
    // Undo right after opening must not take away the text that the editor was filled with.
    await page.keyboard.press('Control+Z');
    return field(page).innerHTML();
  };
  // Finding the comment by text ignores repeated spaces, so it is the comparison of the HTML that
  // proves they were kept. The editor adds a `span` to the list item, which is removed first.
  expect((await rewrite('a  b & c < d <b>')).replace(/<span.*?<\/span>/, '')).toBe(styledComment);
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Each line becomes a paragraph, and the empty line one with just a break.
  expect(await rewrite('f  g')).toBe('<p>f  g</p><p><br></p><p>h</p>');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await edit('Endless');
  await expect(page.getByText('This comment is too long to be edited')).toBeVisible();
});

test('a comment draft survives the upload of its file, and appears in no other document', async ({ page, control }) => {
  await startAs(page, clara, 'Harbor & Pine');
  const document = new DocumentSteps(page);
  // Holds both uploads, so the comments are written on documents that the service hasn't stored
  // yet.
  await control.post('next', { name: 'uploadDocumentToPersonal', isHeld: true, times: 2 });
  const write = async (text: string) => {
    await document.expectOpen();
    await document.chooseToolbar('Annotate');
    await placeNote(document, 180, 400);
    await page.keyboard.type(text);
  };
  await share(page, await pdfFile('One.pdf'));
  await write('In one');
  await share(page, await pdfFile('Two.pdf'));
  await page.getByRole('button', { name: 'Confirm' }).click();
  // The dialog of the first document has to be gone, or `write` could take it for the new one.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await write('In two');
  await control.post('release');
  // A connection is made once an upload has finished. The draft has to still be there then, and
  // not be replaced by "In one".
  await expect.poll(async () => (await control.log()).some(({ name }) => name === 'connection')).toBe(true);
  await expect(field(page)).toHaveText('In two');
});

test('the next user of a device gets neither the comment draft nor the redaction areas of the last one', async ({
  page,
  control,
}) => {
  test.slow();
  await startLiveAs(page, control, maya, 'Maya Lindqvist');
  const document = new DocumentSteps(page);
  await document.open(shared);
  await document.chooseToolbar('Redact');
  await document.draw('Redact area', [60, 400], [200, 440]);
  const area = document.frame.locator('.redaction-areas > div');
  await expect(area).toHaveCount(1);
  await placeNote(document, 180, 560);
  await page.keyboard.type('Too expensive?');
  // Ends the session from the service while the dialog is open, so the user has no chance to send
  // or discard the draft.
  await control.post('emit', { email: maya, event: 'userLogout' });

  await signIn(page, tomas, 'tavix', 'Continue');
  await expect(page.getByText('Still with us?')).toBeHidden();
  // The same document opens for the next user, so leftovers of the last one would be visible at
  // once.
  await document.expectOpen();
  await expect(area).toHaveCount(0);
  await document.chooseToolbar('Annotate');
  await placeNote(document, 180, 560);
  await expect(field(page)).toHaveText('');
  await page.getByRole('button', { name: 'Cancel' }).click();

  await document.leave();
  await signOut(page);
  await signIn(page, maya);
  await document.open(shared);
  // The draft was kept for its author: it reappears when the document is opened, without placing a
  // note again.
  await expect(field(page)).toHaveText('Too expensive?');
});

test("malformed and very long comments don't keep users from reading the others", async ({
  page,
  openBrowser,
  service,
  control,
}) => {
  const [mine, late] = [await startAtShared(page, maya), await openBrowser()];
  await mine.open(shared);
  const sender = await signInAt(service, ingrid);
  const socket = await sender.connect();
  // The JSON contains double quotes, so the attribute is in single ones. Only `<` is escaped, so
  // `data` must contain neither `&` nor a single quote.
  const note = (name: string, content: string, data: object) =>
    `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add><text name="${name}" title="${ingrid}" subject="Comment" page="0" rect="9,9,33,33"><contents>${content}</contents><trn-custom-data bytes='${JSON.stringify(data).replaceAll('<', '&lt;')}'/></text></add></xfdf>`;
  // An ID that isn't a string is refused. `constructor` is a valid string, but also the name of a
  // property that plain JavaScript objects inherit, and its styled comment is a number. The last
  // comment has 280,000 characters of HTML.
  const changes: [unknown, string][] = [
    [{ a: 1 }, note('odd', 'No id', {})],
    ['constructor', note('constructor', 'Odd data', { styledComment: 5 })],
    ['endless', note('endless', '', { styledComment: '<p>Endless</p>'.repeat(20_000) })],
  ];
  for (const [annotationId, xfdf] of changes) {
    socket.emit('annotationChanged', { roomId: sharedId, annotationId, xfdf });
  }
  const statuses = async () =>
    (await control.log()).flatMap(({ name, status }) => (name === 'annotationChanged' ? status : []));
  // In the order of sending: the first is refused, and the other two are accepted in spite of
  // their odd data.
  await expect.poll(statuses).toEqual([400, 200, 200]);
  await sender.close();

  // Opens the document only now, so this window loads the comments from the service, while the
  // first one received them live. Both have to cope with them.
  const theirs = await startAtShared(late, tomas);
  await theirs.open(shared);
  for (const document of [mine, theirs]) {
    await document.button('Comments').click();
    await document.page.getByRole('dialog').getByText('View all').click();
    await expect(document.page.getByText('Odd data')).toBeVisible();
    await document.page.getByText('Show more').click();
  }
});
