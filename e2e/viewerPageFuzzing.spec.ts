/*
 * Feeds the viewer one generated annotation per seed, first as commands of another user and then
 * inside a file. The number of annotations is compared before and after a save, so one that is
 * lost or doubled on the way makes a test fail.
 */
import { expect } from '@playwright/test';
import { addRandomAnnotation, randomAnnotation } from './randomAnnotations';
import { makeFile } from './viewedFiles';
import { test, type Viewer } from './viewerPage';

/**
 * Enough seeds for every annotation type. To look for more errors, use other seeds. A test that times out has found
 * one, too.
 */
const seeds = Array.from({ length: 19 }, (_, index) => index + 1);

const countListed = async (viewer: Viewer) => ((await viewer.call('getAnnotationListOnPage', 1)) as unknown[]).length;

test('random annotations of another user are drawn, listed and saved', async ({ viewer }) => {
  await viewer.open(await makeFile(1));
  const command = `<xfdf><add>${seeds.map(randomAnnotation).join('')}</add></xfdf>`;
  await viewer.call('importAnnotationCommand', [command], false);
  // Waits for the drawn elements before the list is asked for.
  await expect(viewer.frame.locator('[data-annotation]')).toHaveCount(seeds.length);
  expect(await countListed(viewer)).toBe(seeds.length);
  await viewer.show(await viewer.save());
  expect(await countListed(viewer)).toBe(seeds.length);
});

test('random annotations of a file are listed and saved', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    for (const seed of seeds) addRandomAnnotation(file, seed);
  });
  await viewer.open(bytes);
  expect(await countListed(viewer)).toBe(seeds.length);
  // From here on, the count is that of the saved copy.
  await viewer.show(await viewer.save());
  expect(await countListed(viewer)).toBe(seeds.length);
});
