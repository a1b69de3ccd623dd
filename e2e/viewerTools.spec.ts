/*
 * Checks in the whole app that annotations drawn by one user reach another one unchanged, and that
 * drawing works while a message is shown. The shared document starts with three annotations, and
 * the expected counts build on that. useEveryTool adds one annotation per tool, at places that
 * don't overlap, so a missing or doubled one shows in the count.
 */
import { type DocumentSteps, expectSameAnnotations, openTogether, shared, startAtShared } from './documentSteps';
import { expect, test } from './fixtures';
import { maya } from './people';

/** Uses every tool of "Annotate", "Draw" and "Fill and Sign", except images and signatures. */
async function useEveryTool(document: DocumentSteps) {
  const { mouse, keyboard } = document.page;
  await document.chooseToolbar('Annotate');
  const lines = { Highlight: 379, Underline: 391, Squiggly: 402, Strikeout: 413 };
  for (const [tool, y] of Object.entries(lines)) await document.draw(tool, [60, y], [180, y]);
  await document.draw('Free hand', [60, 500], [90, 520], [120, 490]);
  await document.chooseTool('Text');
  await mouse.click(60, 540);
  // The standard PDF fonts' Latin encoding lacks some of these letters.
  await keyboard.type('Tiếng Việt');

  // Nothing confirms the typed text, so changing the toolbar has to finish it.
  await document.chooseToolbar('Draw');
  for (const [index, tool] of ['Rectangle', 'Ellipse', 'Line', 'Arrow'].entries()) {
    const x = 150 + index * 45;
    await document.draw(tool, [x, 490], [x + 30, 520]);
  }
  for (const [index, tool] of ['Polyline', 'Polygon', 'Cloud'].entries()) {
    await document.chooseTool(tool);
    const x = 150 + index * 60;
    // Three corners make a triangle 40 wide and 30 high. The number of corners is open, so “Done”
    // ends the shape.
    for (const [toSide, down] of [
      [0, 0],
      [40, 0],
      [20, 30],
    ])
      await mouse.click(x + toSide, 540 + down);
    await document.button('Done').click();
  }

  await document.chooseToolbar('Fill and Sign');
  for (const [index, tool] of ['Date', 'Check mark', 'Cross'].entries()) {
    await document.chooseTool(tool);
    await mouse.click(60 + index * 90, 600);
  }
}

test('annotations of every tool look the same for other users and after reopening the document', {
  tag: '@plain',
}, async ({ page, openBrowser, control }) => {
  test.slow();
  const colleague = await openBrowser();
  const [mine, theirs] = await openTogether(page, colleague);
  await theirs.expectAnnotationCount(3);

  await useEveryTool(mine);
  // Six annotations come from the first toolbar, seven from the second and three from the third: 3
  // + 16 = 19.
  await theirs.expectAnnotationCount(19);
  await expectSameAnnotations(mine, theirs);
  const drawn = await mine.annotations();
  const sent = (await control.log()).filter(({ name }) => name === 'annotationChanged');
  expect(sent.map(({ input }) => (input as { annotationAction: string }).annotationAction)).toEqual(
    Array(16).fill('add'),
  );

  await theirs.leave();
  await theirs.open(shared);
  await expect.poll(theirs.annotations).toEqual(drawn);
});

test('a stroke beside a message is drawn, and closes the message', async ({ page }) => {
  const document = await startAtShared(page, maya);
  await document.open(shared);
  await document.expectAnnotationCount(3);
  await document.chooseToolbar('Annotate');
  // The tool is chosen before the download, so that the stroke can be the first action after the
  // message appears.
  await document.chooseTool('Free hand');
  await document.download();
  const message = page.getByText('Download successfully');
  await expect(message).toBeVisible();
  await document.drag([60, 500], [90, 520], [120, 490]);
  // The short limit ties the closing to the stroke rather than to the message running out later.
  await expect(message).toBeHidden({ timeout: 1000 });
  await document.expectAnnotationCount(4);
});
