/*
 * Writes with a simulated pen while other contacts touch the screen, and compares the stored
 * stroke with the one that was sent. The orders describe what a hand does before and during a
 * stroke, and each of the four settings runs through all of them in one document, so a step has to
 * end with no contact left. Pen and touches share one input session, and the number of contacts is
 * remembered between calls to find the type of the next touch event.
 */
import { expect } from '@playwright/test';
import { makeFile } from './viewedFiles';
import { test, type Viewer } from './viewerPage';

test.use({ hasTouch: true, viewport: { width: 400, height: 800 } });

type Point = [x: number, y: number];

/** A zigzag, because points on a straight line aren't stored. */
const stroke = Array.from({ length: 12 }, (_, index): Point => [index * 15, (index % 2) * 12]);

/** Uses a pen and touches at the same time. Coordinates are relative to an element of the viewer. */
async function handOn(viewer: Viewer, selector: string) {
  const input = await viewer.page.context().newCDPSession(viewer.page);
  const { x: left, y: top } = (await viewer.frame.locator(selector).first().boundingBox()) ?? { x: 0, y: 0 };
  let count = 0;
  // The stroke starts 60 pixels to the right of the element's corner and 60 below it.
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', [x, y]: Point) =>
    input.send('Input.dispatchMouseEvent', {
      type,
      x: left + 60 + x,
      y: top + 60 + y,
      button: 'left',
      buttons: 1,
      pointerType: 'pen',
    });
  const touch = async (...points: Point[]) => {
    // Nothing touches the screen and nothing should, so there is no event to send.
    if (points.length + count === 0) return;
    // More contacts than before are a start, and none are an end. One point and then two gives
    // touchStart twice, while two and two again gives touchMove.
    const type = points.length === 0 ? 'touchEnd' : points.length > count ? 'touchStart' : 'touchMove';
    count = points.length;
    // The place in the list is the identity of a contact, so callers have to keep their order.
    const touchPoints = points.map(([x, y], id) => ({ id, x: left + x, y: top + y }));
    await input.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  return {
    touch,
    /** Draws `stroke`, and calls `meanwhile` in the middle. */
    async write(meanwhile: () => Promise<unknown>) {
      await pen('mousePressed', stroke[0]);
      // Five moves come before the interruption and six after it, so a stroke that is cut in two
      // or starts late loses points.
      for (const point of stroke.slice(1, 6)) await pen('mouseMoved', point);
      await meanwhile();
      for (const point of stroke.slice(6)) await pen('mouseMoved', point);
      await pen('mouseReleased', stroke[11]);
    },
  };
}

const onText: Point = [150, 124];
const beside: Point = [260, 160];
/** Moves all contacts up, and the second one also to the right. */
const slide = (contacts: Point[], by: number) =>
  [1, 2, 3, 4].map((step) => contacts.map(([x, y], index): Point => [x + index * step * 15, y - step * by]));
/** Long enough for a long press. */
const rest = 'rest';

/** What else touches the screen before the pen writes, and while it does. */
const orders: [title: string, before: (Point[] | 'rest')[], during: (Point[] | 'rest')[]][] = [
  ['a hand rests', [[onText], rest], []],
  ['a hand comes later', [], [[onText], rest]],
  ['a hand is lifted', [[onText]], [[]]],
  ['a hand scrolls', [[beside], ...slide([beside], 20), rest], slide([[260, 80]], 15)],
  ['two contacts rest', [[onText, beside]], [rest]],
  ['two contacts come later', [], [[onText, beside], ...slide([onText, beside], 10), []]],
  ['two fingers zoom', [[onText, beside], ...slide([onText, beside], 5)], slide([onText, beside], 15)],
];

for (const [setting, drawsWithFinger, useStylusAsPen, tool] of [
  ['finger and pen', true, false, 'Free hand'],
  ['only the pen', false, false, 'Free hand'],
  ['finger and pen without a tool', true, true, undefined],
  ['only the pen without a tool', false, true, undefined],
] as const) {
  test(`a pen writes whole strokes, whatever else touches the screen: ${setting}`, async ({ viewer }) => {
    const toolbar = { id: 'tools', name: 'Tools', icon: '', items: ['AnnotationCreateFreeHand'] };
    await viewer.open(await makeFile(), { useStylusAsPen, annotationToolbars: [toolbar] });
    await viewer.page.evaluate(
      (message) => document.querySelector('iframe')?.contentWindow?.postMessage(message, '*'),
      { type: 'penMode', drawsWithFinger },
    );
    if (tool) await viewer.press(tool);
    const hand = await handOn(viewer, '.viewport');
    const touch = async (steps: (Point[] | 'rest')[]) => {
      for (const step of steps) await (step === rest ? viewer.page.waitForTimeout(500) : hand.touch(...step));
    };
    const zoom = () => viewer.frame.evaluate(() => (document.querySelector('.page')?.clientWidth ?? 0) / 400);
    // Takes away the events of opening and choosing a tool, so that the steps below see just their
    // own.
    await viewer.pendingEvents();
    for (const [title, before, during] of orders) {
      await test.step(title, async () => {
        await touch(before);
        await hand.write(() => touch(during));
        // Lifts what is still down. It does nothing if the step has already lifted its contacts.
        await touch([[]]);
        const { xfdfCommand } = await viewer.event('onExportAnnotationCommand');
        // Takes the last gesture of the command, without the tags around it.
        const [, written = ''] = [...String(xfdfCommand).matchAll(/<gesture>(.*?)<\/gesture>/g)].at(-1) ?? [];
        const points = written.split(';').map((point) => point.split(',').map(Number));
        const [[left, top]] = points;
        const scale = await zoom();
        // Converts the stored points back to pixels from the start of the stroke. In PDF, y grows
        // upward, so it is subtracted from the first one. At a zoom of 2, a point 7.5 to the right
        // becomes 15.
        const drawn = points.map(([x, y]) => [Math.round((x - left) * scale), Math.round((top - y) * scale)]);
        expect(String(drawn)).toBe(String(stroke));
        // One stroke must give one command, so nothing may be pending after it.
        expect(await viewer.pendingEvents()).toEqual([]);
        await expect(viewer.frame.locator('.text-selection')).toHaveCount(0);
      });
    }
    const before = await zoom();
    // The second contact moves 60 pixels to the right while the first stays, so their distance
    // grows from about 116 to 174, or by half. Touch zoom has to work again after all the strokes.
    await touch([[onText, beside], ...slide([onText, beside], 0), []]);
    await expect.poll(zoom).toBeGreaterThan(before * 1.2);
  });
}

test('a second touch or a resting hand adds nothing to a signature', async ({ viewer }) => {
  const toolbar = { id: 'tools', name: 'Tools', icon: '', items: ['AnnotationCreateSignature'] };
  await viewer.open(await makeFile(), { annotationToolbars: [toolbar] });
  await viewer.press('Signature');
  await viewer.call('saveSignature', []);
  // The panel slides in. A trial click waits until it has stopped.
  await viewer.frame.getByLabel('Sign here').click({ trial: true });
  const hand = await handOn(viewer, '.signature-pad');
  await hand.touch([300, 130]);
  // A second contact arrives in the middle of the stroke while the first one still rests.
  await hand.write(() => hand.touch([300, 130], [20, 130]));
  await hand.touch();
  // Now two fingers touch and move without the pen, which must add nothing either.
  await hand.touch([60, 60]);
  await hand.touch([60, 60], [300, 130]);
  await hand.touch([70, 60], [310, 130]);
  await hand.touch();
  await viewer.press('Save');
  await viewer.press('Signature');
  await viewer.press('Signature');
  const [width, height] = await viewer.frame
    .locator('.signature-row img')
    .evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight]);
  // The image has twice the size of `stroke`.
  expect(width).toBeGreaterThan(300);
  // The stroke is 12 pixels high, so its image has about 24. A mark at 130, where the hand rests,
  // would be far below the stroke and make the image much higher.
  expect(height).toBeLessThan(40);
});
