/*
 * Compares the app's viewer with the one of `pdfjs-dist` on the same generated files, and measures
 * stored annotations in the app's viewer alone. Each reading controls a viewer through
 * `ViewerDriver`, so the same steps run on both. Nearly all times end in `waitForRender`, which
 * looks at the page itself instead of asking the viewer. `compare` repeats a reading in fresh
 * browsers and turns the medians into one table row per figure.
 */
import { type Bench, inMs, median } from './tools';
import { screenDensity, startOther, startOurs, type ViewerDriver } from './viewerDrivers';
import { drawingFile, mapFile, scanFile, storedAnnotations, textFile } from './viewerFiles';

/**
 * Values by the name of their row. NaN marks a step that wasn't rendered in time.
 */
type Figures = Record<string, number>;

const ROUNDS = 3;
const BOOK_PAGES = 300;

/**
 * Resolves to the time at which all visible pages are rendered, in full resolution unless `isBlurredFine`. Resolves to
 * NaN after a minute.
 */
function waitForRender(viewer: ViewerDriver, isBlurredFine = false): Promise<number> {
  // Gives a moment on the clock, not a duration, so that callers can subtract a start of their
  // own. This needs the browser and this process to share the machine's clock.
  return viewer.frame().evaluate(
    ([density, isFine]) =>
      new Promise<number>((resolve) => {
        // Four shares in each direction give 16 points. On a screen 375 wide, they lie at 75, 150,
        // 225 and 300.
        const shares = [0.2, 0.4, 0.6, 0.8];
        const points = shares.flatMap((x) => shares.map((y) => [x * innerWidth, y * innerHeight]));
        const under = (selector: string, [x, y]: number[], border = 0) =>
          Array.from(document.querySelectorAll(selector)).filter((element) => {
            const { left, right, top, bottom } = element.getBoundingClientRect();
            return x > left + border && x < right - border && y > top + border && y < bottom - border;
          });
        // A canvas is sharp if it has nearly as many pixels as the screen. At density 2, one shown
        // 375 wide needs more than 712 pixels. After zooming by 2.5, an old canvas of 750 pixels
        // is shown 937.5 wide, which gives 0.8 and doesn't pass.
        const isDrawn = (canvas: Element) =>
          isFine ||
          (!canvas.matches('[data-unfinished]') &&
            (canvas as HTMLCanvasElement).width / canvas.getBoundingClientRect().width > density * 0.95);
        const started = Date.now();
        // The page for `pdfjs-dist` defines this function. Where it is absent, the viewer counts
        // as idle.
        const { isBusy } = window as unknown as { isBusy?(): boolean };
        const look = () => {
          // Points less than 12 pixels from a page's edge are ignored, so gaps and margins between
          // pages need no canvas.
          const onPages = points.filter((point) => under('.page', point, 12).length > 0);
          // Needs at least one point on a page, or the empty screen before loading would count as
          // drawn. One sharp canvas at a point is enough, even if a blurred one lies under it.
          const isAllDrawn = onPages.length > 0 && onPages.every((point) => under('canvas', point).some(isDrawn));
          if (isAllDrawn && (isFine || !isBusy?.())) resolve(Date.now());
          else if (Date.now() - started > 60_000) resolve(Number.NaN);
          else requestAnimationFrame(look);
        };
        look();
      }),
    [screenDensity, isBlurredFine] as const,
  );
}

/**
 * The clock starts before `act`, so loading the file or the viewer is part of the result.
 */
async function timeUntilDrawn(viewer: ViewerDriver, act: () => Promise<unknown>): Promise<number> {
  const started = Date.now();
  await act();
  return (await waitForRender(viewer)) - started;
}

/**
 * Treats the pages as equally high. Page 250 of 300 starts at 249/300, which is 83% of the scroll
 * height.
 */
const scrollTo = (viewer: ViewerDriver, page: number) =>
  viewer.frame().evaluate(
    ([selector, share]) => {
      const element = document.querySelector(selector) as HTMLElement;
      element.scrollTop = element.scrollHeight * share;
    },
    [viewer.scroller, (page - 1) / BOOK_PAGES] as const,
  );

const inColumn = (figure: number) => (Number.isNaN(figure) ? ' never' : String(figure).padStart(6));

async function pinch(viewer: ViewerDriver): Promise<number> {
  await viewer.zoomIn();
  // The gesture itself isn't counted, because the two viewers zoom in different ways.
  const lifted = Date.now();
  return (await waitForRender(viewer)) - lifted;
}

async function readBook(viewer: ViewerDriver, letter: Uint8Array, book: Uint8Array): Promise<Figures> {
  const first = await timeUntilDrawn(viewer, async () => {
    await viewer.prepare();
    await viewer.show(letter);
  });
  const waiting = await timeUntilDrawn(viewer, () => viewer.show(book));
  const next: number[] = [];
  // Eleven steps, from page 2 to page 12, of which the median is reported.
  for (let page = 2; page <= 12; page++) next.push(await timeUntilDrawn(viewer, () => scrollTo(viewer, page)));
  const jump = await timeUntilDrawn(viewer, () => scrollTo(viewer, 250));
  // Properties are evaluated in order, so the memory is read after the pinch and includes the
  // enlarged pages.
  return {
    'first page, viewer included': first,
    'first page of 300, viewer waiting': waiting,
    'next page': median(next),
    'page 250 of 300': jump,
    'sharp after a pinch': await pinch(viewer),
    'memory at the end, MB': viewer.memory(),
  };
}

async function readDrawing(viewer: ViewerDriver, drawing: Uint8Array): Promise<Figures> {
  await viewer.prepare();
  const started = Date.now();
  // Not awaited yet, because the first blurred rendering may appear before `show` resolves.
  const shown = viewer.show(drawing);
  const something = await waitForRender(viewer, true);
  await shown;
  return {
    '40,000 curves, until something is seen': something - started,
    '40,000 curves, until all is seen': (await waitForRender(viewer)) - started,
  };
}

/** Measures documents with a single complex page. */
async function readSheet(viewer: ViewerDriver, name: string, sheet: Uint8Array): Promise<Figures> {
  await viewer.prepare();
  return {
    [`${name}, first page`]: await timeUntilDrawn(viewer, () => viewer.show(sheet)),
    [`${name}, sharp after a pinch`]: await pinch(viewer),
  };
}

/**
 * Alternates between the two viewers, so that other load on the machine affects both. Starts a new browser for each
 * round.
 */
async function compare(service: string, read: (viewer: ViewerDriver) => Promise<Figures>) {
  // The first list holds the figures of the app's viewer by round, the second those of the other.
  const rounds: Figures[][] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    for (const [index, start] of [startOurs, startOther].entries()) {
      const viewer = await start(service);
      rounds[index].push(await read(viewer));
      await viewer.close();
    }
  }
  const names = Object.keys(rounds[0][0]);
  return Object.fromEntries(
    names.map((name) => {
      // With three rounds, one timeout is sorted last and the middle value is still a number. Two
      // timeouts make the median NaN, which is printed as "never".
      const [ours, other] = rounds.map((figures) => Math.round(median(figures.map((round) => round[name]))));
      // 300 ms against 400 ms gives 0.75, so a value below 1 is in favour of the app's viewer.
      const ratio = Number.isNaN(ours / other) ? '' : (ours / other).toFixed(2);
      return [name, `${inColumn(ours)} ${inColumn(other)}   ${ratio}`];
    }),
  );
}

/** Measures how long it takes to import stored annotations, and how smoothly pages with them scroll. */
async function importAnnotations(service: string, book: Uint8Array) {
  const { viewer, ...shown } = await startOurs(service);
  await viewer.open(book);
  const take = async (count: number) => {
    const started = Date.now();
    await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', storedAnnotations(count, 50));
    return Date.now() - started;
  };
  // One import after the other in the same viewer. If the time grew in step with the count, the
  // second would take 50 times as long.
  const [few, many] = [await take(100), await take(5000)];
  const frames = await viewer.frame.evaluate(async () => {
    const sheet = document.querySelector('.viewport') as HTMLElement;
    const times: number[] = [];
    let last = performance.now();
    for (let frame = 0; frame < 240; frame++) {
      sheet.scrollTop += 40;
      // One step of 40 pixels for each frame, so a slow frame shows as a long gap between two
      // callbacks.
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      times.push(now - last);
      last = now;
    }
    return times.sort((a, b) => a - b);
  });
  await shown.close();
  // The 240 times are sorted. Index 120 is the median, and only two frames were slower than the
  // one at index 237.
  return {
    '100 stored annotations imported': inMs(few),
    '5,000 stored annotations imported': `${inMs(many)}, ${(many / few).toFixed(1)} times as long`,
    'a frame while scrolling over them, median': inMs(frames[120]),
    'a frame while scrolling over them, one in a hundred': inMs(frames[237]),
  };
}

export const viewerBench: Bench = async ({ service, report }) => {
  // The files are made once, before any clock starts, and both viewers get the same bytes.
  const [letter, book, drawing, map, scan] = await Promise.all([
    textFile(1),
    textFile(BOOK_PAGES),
    drawingFile(40_000),
    mapFile(6000),
    scanFile(),
  ]);
  const title = 'Viewer, in milliseconds: ours, the one of pdfjs-dist, their ratio';
  // The comparisons are awaited one by one while the object is built, so no two of them run at the
  // same time.
  report(title, {
    ...(await compare(service, (viewer) => readBook(viewer, letter, book))),
    ...(await compare(service, (viewer) => readDrawing(viewer, drawing))),
    ...(await compare(service, (viewer) => readSheet(viewer, 'a map', map))),
    ...(await compare(service, (viewer) => readSheet(viewer, 'a scan', scan))),
  });
  report('Viewer: stored annotations', await importAnnotations(service, book));
};
