/*
 * Tests how annotations and form values reach the other users of a document, and how they outlast
 * lost connections, restarts and a wrong clock. Most tests start with three signed-in windows: two
 * edit the document, and the third opens it only at the end, so it shows what the service has kept
 * rather than what it passed on live. In between, `control` slows down or drops a user's traffic,
 * and its log tells which changes arrived. The counts build on the three annotations that the
 * shared document starts with, and waiting for a count or a shape keeps the steps in order.
 */
import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { pdfDate } from '../src/xfdf/annotationElement';
import { DocumentSteps, expectSameAnnotations, openTogether, shared, sharedId, startAtShared } from './documentSteps';
import { type Control, expect, type OpenBrowser, test } from './fixtures';
import { killAndRestart, setHidden } from './homeSteps';
import { ingrid, maya, tomas } from './people';
import { expectHome } from './signIn';

// Each test opens three browser windows.
test.slow();

/** Opens a document for two users and signs in a third, who hasn't opened it yet. */
async function startThree(page: Page, openBrowser: OpenBrowser) {
  const [colleague, latecomer] = await Promise.all([openBrowser(), openBrowser()]);
  const [[mine, theirs], late] = await Promise.all([openTogether(page, colleague), startAtShared(latecomer, tomas)]);
  // Both windows must have loaded the document's three annotations first, because the tests count
  // on from there.
  await Promise.all([mine.expectAnnotationCount(3), theirs.expectAnnotationCount(3)]);
  return [mine, theirs, late];
}

/** Draws a rectangle that both users see, and returns its name. */
async function drawForBoth(mine: DocumentSteps, theirs: DocumentSteps) {
  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  // The fourth annotation is the new one, after the three that were there before.
  await theirs.expectAnnotationCount(4);
  // The document's own annotations have names that start with `seed`, so the remaining name is
  // that of the rectangle. It is read from the other window, but the tests use it to find the
  // shape in both.
  const [name = ''] = Object.keys(await theirs.annotations()).filter((each) => !each.startsWith('seed'));
  return name;
}

/** Selects and moves the rectangle that `drawForBoth` has drawn. */
async function moveRectangle(document: DocumentSteps) {
  await document.page.keyboard.press('Escape');
  // The rectangle spans (80, 420) to (180, 500), so this point is on its left edge. The drag then
  // moves it by 30 to the right and 20 down, which puts that edge at x = 110. A caller therefore
  // can't select the rectangle at the same point again once its window shows the move.
  await document.page.mouse.click(80, 450);
  await document.drag([80, 450], [110, 470]);
}

/** Checks that a user who opens the document now sees the same annotations as those who already had it open. */
async function expectSameFor(latecomer: DocumentSteps, ...documents: DocumentSteps[]) {
  await latecomer.open(shared);
  // Changes may still be on their way, so the whole comparison is repeated until it passes. Each
  // attempt reads the latecomer's state again, since that window can receive changes too. Both the
  // exported annotations and those on the page have to match.
  await expect(async () => {
    const [held, drawn] = await Promise.all([latecomer.exportAnnotations(), latecomer.annotations()]);
    for (const document of documents) {
      expect(await document.exportAnnotations()).toEqual(held);
      expect(await document.annotations()).toEqual(drawn);
    }
  }).toPass({ timeout: 15_000 });
}

/** Returns each change once, even if it was sent again because its response got lost. */
async function changesSent(control: Control) {
  const sent = (await control.log()).filter(({ name }) => name === 'annotationChanged');
  const changes = sent.map(({ user, input }) => {
    const { annotationAction, changeId } = input as { annotationAction: string; changeId: string };
    return [changeId, [user, annotationAction]] as const;
  });
  // A map keeps the place of a key's first entry, so the order of the log is kept. For example, an
  // add with ID 1, the same add again and a modify with ID 2 become one add and one modify.
  return [...new Map(changes).values()];
}

test('another user sees each undo and redo once', { tag: '@plain' }, async ({ page, openBrowser, control }) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  await control.post('slow', { maxMs: 300 });
  const name = await drawForBoth(mine, theirs);
  // Looks at the other user's window, so each check below also proves that the step has got
  // through to it.
  const shape = () => theirs.annotation(name).innerHTML();
  const drawn = await shape();
  await moveRectangle(mine);
  await expect.poll(shape).not.toBe(drawn);
  const moved = await shape();

  // The first undo takes back the move, the second the drawing itself. Each step waits for the
  // other window, so a step that had no effect there would fail before the next one could hide it.
  await mine.button('Undo').click();
  await expect.poll(shape).toBe(drawn);
  await mine.button('Undo').click();
  await theirs.expectAnnotationCount(3);
  await mine.button('Redo').click();
  await expect.poll(shape).toBe(drawn);
  await mine.button('Redo').click();
  await expect.poll(shape).toBe(moved);
  // In order: drawn, moved, move undone, drawing undone, drawing redone, move redone. An undo or
  // redo that was sent as two changes would make this list longer.
  expect(await changesSent(control)).toEqual(
    ['add', 'modify', 'modify', 'delete', 'add', 'modify'].map((action) => [maya, action]),
  );
  await expectSameFor(late, mine, theirs);
});

test('annotations drawn offline arrive once, and only in their document', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  await Promise.all([mine.chooseToolbar('Draw'), theirs.chooseToolbar('Draw')]);
  await control.post('slow', { maxMs: 300 });
  // From here on, the first user's rectangle and line are made without a connection, while the
  // other user's shapes get through.
  await control.post('drop', { email: maya, forMs: 3000 });
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await theirs.draw('Ellipse', [200, 420], [300, 500]);
  // Drawn and undone while the other user is offline.
  await theirs.draw('Arrow', [60, 560], [160, 600]);
  await theirs.button('Undo').click();
  await mine.draw('Line', [200, 560], [300, 600]);
  await mine.leave();
  await mine.open('Home Insurance Policy');
  // Three from the document, the rectangle, the ellipse and the line; the arrow was undone. The
  // first user has another document open at this point, so the offline shapes have to be sent
  // without returning to theirs.
  await theirs.expectAnnotationCount(6);
  // Changes still waiting for the shared document must not show up in the one that is open now.
  expect(await mine.exportAnnotations()).toEqual([]);

  await mine.leave();
  await mine.open(shared);
  await mine.expectAnnotationCount(6);
  await expectSameFor(late, mine, theirs);
});

test('annotations sync both ways after the app was offline in the background', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  await Promise.all([mine.chooseToolbar('Draw'), theirs.chooseToolbar('Draw')]);
  await theirs.draw('Rectangle', [80, 420], [180, 500]);
  await mine.expectAnnotationCount(4);
  // The window is hidden before its connection drops, so it misses both the deletion and the
  // ellipse that follow.
  await setHidden(page, true);
  await control.post('drop', { email: maya, forMs: 1000 });
  await theirs.page.keyboard.press('Escape');
  await theirs.page.mouse.click(80, 450);
  await theirs.page.keyboard.press('Delete');
  await theirs.expectAnnotationCount(3);
  await theirs.draw('Ellipse', [200, 420], [300, 500]);
  await setHidden(page, false);
  // Nothing is drawn in the returning window until it has caught up. That covers the way in, and
  // the line below covers the way out: 3 + ellipse + line = 5.
  await expectSameAnnotations(mine, theirs);
  await mine.draw('Line', [60, 560], [160, 600]);
  await theirs.expectAnnotationCount(5);
  await expectSameFor(late, mine, theirs);
});

test('undoing an offline deletion keeps the changes that another user made meanwhile', async ({
  page,
  openBrowser,
  control,
}) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  const name = await drawForBoth(mine, theirs);
  // Long enough to last for the whole offline part. Posting 0 further down ends it early.
  await control.post('drop', { email: maya, forMs: 60_000 });
  const drawn = await theirs.annotation(name).innerHTML();
  await moveRectangle(theirs);
  await expect.poll(() => theirs.annotation(name).innerHTML()).not.toBe(drawn);
  const moved = await theirs.annotation(name).innerHTML();

  await page.keyboard.press('Escape');
  // The other user has already moved the rectangle, but this window is offline and still shows it
  // at its old place, so the old edge is the one to click.
  await page.mouse.click(80, 450);
  await page.keyboard.press('Delete');
  await mine.expectAnnotationCount(3);
  await mine.button('Undo').click();
  await mine.expectAnnotationCount(4);
  await control.post('drop', { email: maya, forMs: 0 });
  // The undo brought back the rectangle as this window knew it, at its old place. Once online, it
  // must take on the other user's move instead of overwriting it.
  await expect.poll(() => mine.annotation(name).innerHTML()).toBe(moved);
  await expectSameFor(late, mine, theirs);
});

test('two undo steps made offline restore the annotation for everybody', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  const name = await drawForBoth(mine, theirs);
  const shape = (document: DocumentSteps) => document.annotation(name).innerHTML();
  const drawn = await shape(theirs);
  await moveRectangle(mine);
  await expect.poll(() => shape(theirs)).not.toBe(drawn);
  // The rectangle is still selected after the drag, so no other click is needed.
  await page.keyboard.press('Delete');
  await theirs.expectAnnotationCount(3);

  await control.post('drop', { email: maya, forMs: 60_000 });
  await mine.button('Undo').click();
  await mine.expectAnnotationCount(4);
  // The first undo restores the rectangle where it was when deleted, the second moves it back.
  // Neither reaches the other user before the connection returns, so both steps have to be sent
  // then, in an order that ends with the original shape.
  await mine.button('Undo').click();
  await expect.poll(() => shape(mine)).toBe(drawn);
  await control.post('drop', { email: maya, forMs: 0 });
  await theirs.expectAnnotationCount(4);
  await expect.poll(() => shape(theirs)).toBe(drawn);
  await expectSameFor(late, mine, theirs);
});

/** Later than the annotations of the local service, whose dates are hours before its start. */
const start = Date.now();

/**
 * Builds a change for one square as XFDF. `second` is added to `start` to date the change,
 * independently of when it is sent. For example, a `left` of 100 gives the rectangle
 * 100,200,140,240.
 */
const square = (name: string, author: string, second: number, left: number, action = 'modify') => {
  const date = pdfDate(new Date(start + second * 1000));
  const annotation = `<square name="${name}" page="0" title="${author}" color="#2A7DE1" width="2" date="${date}" rect="${left},200,${left + 40},240"/>`;
  return `<?xml version="1.0" encoding="UTF-8" ?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><${action}>${annotation}</${action}></xfdf>`;
};

test('ten users who annotate at the same time end up with the same document', async ({
  page,
  openBrowser,
  service,
  control,
}) => {
  const [mine, theirs, late] = await startThree(page, openBrowser);
  await control.post('slow', { maxMs: 300 });
  const others = await Promise.all(
    Array.from({ length: 8 }, async (_, index) => {
      // The eight connections share two accounts in turn. With the two windows, that makes ten
      // participants.
      const email = [tomas, ingrid][index % 2];
      const socket = await (await signInAt(service, email)).connect();
      // Each connection joins the document's room before it sends a change to it.
      await socket.emitWithAck('connection', { roomId: sharedId, user: {} });
      const send = (annotationId: string, xfdf: string) =>
        socket.emitWithAck('annotationChanged', { roomId: sharedId, annotationId, xfdf });
      return { index, email, send, socket };
    }),
  );
  /** Each user draws an annotation, changes it and a shared one, and half of them delete theirs. */
  const work = others.map(async ({ index, email, send }) => {
    const own = `own-${index}`;
    await send(own, square(own, email, index, 40 + index * 30, 'add'));
    for (let round = 1; round <= 5; round += 1) {
      // As 5 and 8 have no common factor, `(index * 5) % 8` gives the eight users eight different
      // seconds within a round, and rounds are 8 seconds apart. All 40 changes of this annotation
      // thus have different dates, from 8 to 47, and there is a single latest one: that of index 3
      // in round 5. The dates don't follow the order of the users, so the order of arrival can
      // differ from that of the dates.
      await send('seed-frame', square('seed-frame', ingrid, round * 8 + ((index * 5) % 8), 60 + index * 20 + round));
      await send(own, square(own, email, index + round, 50 + index * 30 + round));
    }
    // Users 1, 3, 5 and 7 delete their annotation, which leaves four.
    if (index % 2) await send(own, `<xfdf><delete><id>${own}</id></delete></xfdf>`);
  });
  await Promise.all([mine.chooseToolbar('Draw'), theirs.chooseToolbar('Draw')]);
  await control.post('drop', { email: maya, forMs: 500 });
  for (let round = 0; round < 3; round += 1) {
    await mine.draw('Rectangle', [60 + round * 80, 440], [110 + round * 80, 480]);
    await theirs.draw('Ellipse', [60 + round * 80, 540], [110 + round * 80, 580]);
    // Takes back the user's own rectangle, although others have changed the document since. None
    // of the three rectangles remains.
    await mine.button('Undo').click();
  }
  await Promise.all(work);
  for (const { socket } of others) socket.disconnect();
  // 3 from the document, 4 of the 8 new ones, and 3 ellipses.
  await mine.expectAnnotationCount(10);
  await theirs.expectAnnotationCount(10);
  await expectSameFor(late, mine, theirs);
  // This color comes from `square`, so the changes of the other connections have reached this
  // window.
  expect(await mine.annotation('seed-frame').innerHTML()).toContain('#2A7DE1');
});

test('annotations made offline or without a session are sent once the user returns', async ({ page, control }) => {
  let mine = await startAtShared(page, maya);
  await mine.open(shared);
  await mine.expectAnnotationCount(3);
  await mine.chooseToolbar('Draw');
  await control.post('drop', { email: maya, forMs: 60_000 });
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await mine.expectAnnotationCount(4);
  // The rectangle hasn't been sent yet, so it has to outlast the end of the app on the device. The
  // restart returns a new page, which needs new steps.
  page = await killAndRestart(page);
  mine = new DocumentSteps(page);
  await control.post('drop', { email: maya, forMs: 0 });
  await expectHome(page, 'Maya Lindqvist');
  await mine.open(shared);
  await mine.expectAnnotationCount(4);

  await mine.chooseToolbar('Annotate');
  await mine.chooseTool('Text');
  await page.mouse.click(80, 520);
  await page.keyboard.type('Until when?');
  // The session ends while the text is still being typed, so the text has to wait until the user
  // has signed in again.
  await control.post('expire', { email: maya, revoked: true });
  await control.post('drop', { email: maya, forMs: 0 });
  await expect(page.getByText('Still with us?')).toBeVisible();
  await page.getByRole('button', { name: 'Continue', exact: true }).click();
  // One add for the rectangle from before the restart and one for the text. Repeated sending
  // doesn't count here, as `changesSent` merges it.
  await expect.poll(() => changesSent(control)).toEqual([maya, maya].map((each) => [each, 'add']));
});

test('text that is being typed is sent when the app goes to the background', { tag: '@plain' }, async ({
  page,
  control,
}) => {
  let mine = await startAtShared(page, maya);
  await mine.open(shared);
  await mine.chooseToolbar('Annotate');
  await mine.chooseTool('Text');
  await page.mouse.click(80, 520);
  await page.keyboard.type('Until when?');
  // Nothing has ended the typing, such as a click elsewhere, so hiding the app has to be what
  // sends the text.
  await setHidden(page, true);
  await expect.poll(() => changesSent(control)).toEqual([[maya, 'add']]);
  page = await killAndRestart(page);
  mine = new DocumentSteps(page);
  await mine.open(shared);
  await mine.expectAnnotationCount(4);
});

test('annotations made with a clock two days ahead are stored with the right time', { tag: '@plain' }, async ({
  page,
  openBrowser,
  control,
}) => {
  // Applies to the first window only. The colleague's window and the test itself keep the real
  // time.
  await page.clock.setSystemTime(Date.now() + 2 * 24 * 3600_000);
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  await Promise.all([mine.expectAnnotationCount(3), theirs.expectAnnotationCount(3)]);
  await mine.chooseToolbar('Draw');
  await mine.draw('Rectangle', [80, 420], [180, 500]);
  await theirs.expectAnnotationCount(4);
  // The rectangle was sent online and this ellipse has to wait, so both ways of sending are tested
  // with the wrong clock.
  await control.post('drop', { email: maya, forMs: 2000 });
  await mine.draw('Ellipse', [80, 520], [180, 600]);
  await theirs.expectAnnotationCount(5);

  await page.reload();
  await mine.open(shared);
  await mine.expectAnnotationCount(5);
  const dates = (await theirs.exportAnnotations()).map((each) => /\sdate="D:(\d{8})/.exec(each)?.[1] ?? '');
  // Cuts the eight digits of the day out of `D:YYYYMMDD…`, in the test's own time. Such digits
  // sort by date as text, so the last one is the latest. Had a time of the wrong clock been
  // stored, it would be two days later.
  expect(dates.sort().at(-1)).toBe(pdfDate().slice(2, 10));
});

test('annotations that the server has lost are sent again if the app crashes while the user draws', async ({
  page,
  control,
}) => {
  let mine = await startAtShared(page, maya);
  await mine.open(shared);
  await mine.expectAnnotationCount(3);
  await mine.chooseToolbar('Draw');
  await control.post('next', { name: 'annotationChanged', drop: true, times: 8 });
  // `x` runs from 40 to 285 in steps of 35, which makes eight rectangles, 10 apart. That is as
  // many as the requests to be dropped.
  for (let x = 40; x < 320; x += 35) await mine.draw('Rectangle', [x, 420], [x + 25, 500]);
  await expect.poll(async () => (await changesSent(control)).length).toBe(8);
  page = await killAndRestart(page);
  mine = new DocumentSteps(page);
  await expectHome(page, 'Maya Lindqvist');
  await mine.open(shared);
  // The three from the document and the eight rectangles, which after the restart can only come
  // from what the app kept on the device.
  await mine.expectAnnotationCount(11);
});

test('a form field keeps its latest value when an earlier one is sent again', async ({ page, control }) => {
  const mine = await startAtShared(page, maya);
  await mine.open('Evening Class Registration');
  const fill = async (value: string) => {
    // Matches the start of the name only, because the field's value becomes part of it, as in
    // `First name: Mia`. Selecting the old value before typing replaces it.
    await mine.button(/^First name/).focus();
    for (const key of ['Enter', 'ControlOrMeta+a']) await page.keyboard.press(key);
    await page.keyboard.type(value);
    await page.keyboard.press('Enter');
    await expect(mine.button(`First name: ${value}`)).toBeAttached();
  };
  await control.post('next', { name: 'annotationChanged', drop: true });
  await fill('Mia');
  await fill('Maya');
  // Counts log entries rather than changes, unlike `changesSent`, since the repeated one is what
  // the test waits for.
  const sent = async () => (await control.log()).filter(({ name }) => name === 'annotationChanged').length;
  await expect.poll(sent).toBe(2);
  // Makes the app send the lost first value again, after the second one has arrived. The third
  // entry shows that this has happened, and only then does reopening the document tell which value
  // won.
  await control.post('drop', { email: maya });
  await expect.poll(sent).toBe(3);
  await mine.leave();
  await mine.open('Evening Class Registration');
  await expect(mine.button('First name: Maya')).toBeAttached();
});
