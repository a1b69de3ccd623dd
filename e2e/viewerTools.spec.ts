import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { test, type Viewer } from './viewerPage';

async function makeFile(): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.Helvetica);
  for (let number = 1; number <= 4; number++) {
    const page = file.addPage([400, 500]);
    page.drawText('Some words that can be marked', { x: 60, y: 380, size: 16, font });
  }
  return file.save();
}

const tools: [button: string, tool: string, element: string][] = [
  ['Highlight', 'TextHighlight', 'highlight'],
  ['Underline', 'TextUnderline', 'underline'],
  ['Squiggly', 'TextSquiggly', 'squiggly'],
  ['Strikeout', 'TextStrikeout', 'strikeout'],
  ['Free hand', 'FreeHand', 'ink'],
  ['Rectangle', 'Rectangle', 'square'],
  ['Ellipse', 'Ellipse', 'circle'],
  ['Line', 'Line', 'line'],
  ['Arrow', 'Arrow', 'line'],
  ['Check mark', 'CheckMark', 'tick'],
  ['Cross', 'Cross', 'cross'],
  ['Polyline', 'Polyline', 'polyline'],
  ['Polygon', 'Polygon', 'polygon'],
  ['Cloud', 'PolygonCloud', 'polygon'],
];

const allTools = {
  annotationToolbars: [
    { id: 'tools', name: 'Tools', icon: 'PDFCore_Draw', items: tools.map(([, tool]) => `AnnotationCreate${tool}`) },
    'PDFCore_View',
  ],
};

const commandOf = async (viewer: Viewer) => String((await viewer.event('onExportAnnotationCommand')).xfdfCommand);

test('every tool draws its own kind of mark', async ({ viewer }) => {
  await viewer.open(await makeFile(), allTools);
  for (const [button, , element] of tools) {
    await viewer.press(button);
    if (element.startsWith('poly')) {
      for (const corner of [
        [60, 200],
        [160, 200],
        [110, 280],
      ] as const)
        await viewer.tap(1, [...corner]);
      await viewer.press('Done');
    } else {
      await viewer.drag(1, [70, 114], [160, 116]);
    }
    const command = await commandOf(viewer);
    expect(command).toContain(`<add><${element} `);
    expect(command).toMatch(/title="maya@example.com"/);
    expect(command).toMatch(/creationdate="D:\d{14}Z"/);
  }
});

test('a mark is moved, resized, restyled and deleted, and every change goes out', async ({ viewer }) => {
  await viewer.open(await makeFile(), allTools);
  await viewer.press('Rectangle');
  await viewer.drag(1, [100, 200], [200, 260]);
  expect(await commandOf(viewer)).toContain('rect="100,240,200,300"');
  await viewer.chooseToolbar('Tools', 'View');
  await viewer.tap(1, [100, 230]);
  await viewer.drag(1, [150, 230], [170, 240]);
  expect(await commandOf(viewer)).toContain('rect="120,230,220,290"');
  await viewer.drag(1, [220, 270], [260, 290]);
  expect(await commandOf(viewer)).toContain('rect="120,210,260,290"');
  await viewer.frame.getByRole('menuitem', { name: 'Style' }).click();
  await viewer.press('Colour #4692FC');
  expect(await commandOf(viewer)).toContain('color="#4692FC"');
  await viewer.frame.getByRole('menuitem', { name: 'Delete' }).click();
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ action: 'delete' });
});

test('fingers scroll, pinch and pick words', async ({ viewer }) => {
  await viewer.open(await makeFile(), allTools);
  await viewer.chooseToolbar('Tools', 'View');
  const session = await viewer.page.context().newCDPSession(viewer.page);
  const touch = (type: string, ...points: [number, number][]) =>
    session.send('Input.dispatchTouchEvent', {
      type: type as 'touchStart',
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    });
  const widthOfPage = async () => (await viewer.frame.locator('.page').first().boundingBox())?.width ?? 0;
  const scrolled = () => viewer.frame.locator('.viewport').evaluate((element) => element.scrollTop);

  await touch('touchStart', [180, 500]);
  for (let step = 1; step <= 10; step++) await touch('touchMove', [180, 500 - step * 20]);
  await touch('touchEnd');
  await expect.poll(scrolled).toBeGreaterThan(100);

  const width = await widthOfPage();
  await touch('touchStart', [160, 400], [200, 400]);
  for (let step = 1; step <= 5; step++) await touch('touchMove', [160 - step * 8, 400], [200 + step * 8, 400]);
  // The sheet follows the fingers before they rest.
  expect(await widthOfPage()).toBeGreaterThan(width * 2.5);
  await touch('touchEnd');
  await viewer.frame.locator('.viewport').press('Control+0');
  await expect.poll(widthOfPage).toBeCloseTo(width, 0);

  await viewer.frame.locator('.viewport').evaluate((element) => element.scrollTo(0, 0));
  const page = await viewer.frame.locator('.page').first().boundingBox();
  if (!page) throw new Error('No page');
  const scale = page.width / 400;
  await touch('touchStart', [page.x + 75 * scale, page.y + 115 * scale]);
  await viewer.frame.getByRole('menuitem', { name: 'Copy' }).waitFor();
  await touch('touchEnd');
  await viewer.frame.getByRole('menuitem', { name: 'Copy' }).click();
  expect(await viewer.event('request')).toEqual({ request: 'copyText', given: ['Some'] });
});
