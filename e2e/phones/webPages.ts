/** Simulates the phone's web views with pages in Chromium, which exchange messages with the app. */

import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { type Browser, chromium, type Page } from '@playwright/test';
import type { Device } from './screen';
import type { NativeView } from './views';

const TIMEOUT_MS = 1_000;
const TAP_MS = 10_000;

/** Resolves to undefined if the page is busy or has been closed. */
const soon = <Answer>(answer: Promise<Answer>) =>
  Promise.race([answer.catch(() => undefined), wait(TIMEOUT_MS, undefined, { ref: false })]);

interface App {
  /** The page has sent a message. */
  hear(view: NativeView, text: string, url: string): void;
  /** The page has loaded. The app can't send messages earlier. */
  notice(view: NativeView, url: string): void;
  /** The system has killed the page's process. */
  lose(view: NativeView): void;
}

type Message = Parameters<App['hear']>;

export function createWebPages(platform: string, { width, height }: Device, pathOf: (url: string) => string, app: App) {
  /** Pages by the tag of their view. Resolves to undefined if the page couldn't be loaded or was killed. */
  const pages = new Map<number, Promise<Page | undefined>>();
  let browser: Promise<Browser> | undefined;
  let chosen = '';
  let shown: NativeView[] = [];
  /** Web views that are part of the window. */
  let attached: NativeView[] = [];
  /** Messages that the app hasn't received yet, oldest first. */
  let messages: Message[] = [];

  /** Passes on the messages. On Android, those of a web view wait until it is part of the window (`View.post`). */
  function deliver() {
    const isReady = ([{ tag }]: Message) => platform === 'ios' || attached.some((view) => view.tag === tag);
    const ready = messages.filter(isReady);
    messages = messages.filter((message) => !ready.includes(message));
    for (const message of ready) app.hear(...message);
  }

  async function openPage() {
    browser ??= chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell' });
    return (await browser).newPage({ viewport: { width, height }, hasTouch: true });
  }

  async function load(view: NativeView) {
    const page = await openPage();
    page.on('filechooser', (chooser) => chooser.setFiles(chosen));
    await page.exposeFunction('tellPhone', (text: string) => {
      messages.push([view, text, page.url()]);
      deliver();
    });
    await page.addInitScript('window.ReactNativeWebView = { postMessage: (text) => tellPhone(text) }');
    const { uri, html } = view.props.newSource;
    await page.goto(html ? 'about:blank' : uri.startsWith('file:') ? pathToFileURL(pathOf(uri)).href : uri);
    if (html) await page.setContent(html);
    app.notice(view, page.url());
    return page;
  }

  /** Finds a visible element by its label or text. `kind` is a selector for the element or its ancestor. */
  async function find(text: string, kind = '') {
    const exact = JSON.stringify(text);
    for (const opening of pages.values()) {
      const page = await soon(opening);
      const found = page
        ?.locator(
          ['[aria-label=%]', ':text-is(%)', ' :text-is(%)']
            .map((fit) => `${kind}${fit.replace('%', exact)}:visible`)
            .join(),
        )
        .last();
      if (found && (await soon(found.isVisible()))) return found;
    }
  }

  return {
    /** Called with all web views, including hidden ones, after each change of the screen. */
    show(views: NativeView[], hidden: NativeView[], detached: NativeView[]) {
      // On iOS, React Native removes hidden views, which ends their pages.
      shown = platform === 'ios' ? views.filter((view) => !hidden.includes(view)) : views;
      attached = shown.filter((view) => !detached.includes(view));
      // The app is still rendering.
      setTimeout(deliver);
      // iOS starts a web view only when its screen becomes part of the window.
      for (const view of platform === 'ios' ? attached : shown) {
        if (view.props.newSource && !pages.has(view.tag))
          pages.set(
            view.tag,
            load(view).catch(() => undefined),
          );
      }
      for (const [tag, opening] of pages) {
        if (shown.some((view) => view.tag === tag)) continue;
        pages.delete(tag);
        // At the end, the browser may close the page first. Playwright then throws an error.
        void opening.then((page) => page?.close()).catch(() => {});
      }
    },
    /** Kills all pages. Their views stay empty, so the app must create new ones. Resolves to false if none exist. */
    async endAll() {
      let hasEnded = false;
      for (const view of shown) {
        const page = await pages.get(view.tag);
        if (!page) continue;
        pages.set(view.tag, Promise.resolve(undefined));
        await page.close();
        app.lose(view);
        hasEnded = true;
      }
      return hasEnded;
    },
    async run({ tag }: NativeView, script: string) {
      await (await pages.get(tag))?.evaluate(script).catch(() => {});
    },

    /** Converts an image, as the phone's system does. Returns a data URL. */
    async convertImage(image: Buffer, type: string) {
      const page = await openPage();
      const converted = await page.evaluate(
        async ([source, wanted]) => {
          const drawn = Object.assign(new Image(), { src: source });
          await drawn.decode();
          const { naturalWidth, naturalHeight } = drawn;
          const canvas = Object.assign(document.createElement('canvas'), {
            width: naturalWidth,
            height: naturalHeight,
          });
          canvas.getContext('2d')?.drawImage(drawn, 0, 0);
          return canvas.toDataURL(wanted);
        },
        [`data:;base64,${image.toString('base64')}`, type],
      );
      await page.close();
      return converted;
    },

    /** Sets the file for the next file input, as a path on this machine. */
    choose(path: string) {
      chosen = path;
    },
    see: async (text: string) => !!(await find(text)),
    async tap(text: string) {
      const target = await find(text, ':is(button, label)');
      if (!target) return false;
      // The tap may close the page.
      return target.tap({ timeout: TAP_MS }).then(
        () => true,
        (error) => /closed/.test(error.message),
      );
    },
    /** Draws on the open document. The path has the form "x,y x,y". */
    async draw(way: string) {
      const opened = await Promise.all([...pages.values()].map(soon));
      const contents = await Promise.all(opened.map((page) => page && soon(page.locator('.viewport .page').count())));
      const page = opened.findLast((_page, index) => contents[index]);
      const [start, ...others] = way.split(' ').map((point) => point.split(',').map(Number) as [number, number]);
      if (!page) return false;
      await page.mouse.move(...start);
      await page.mouse.down();
      for (const point of others) await page.mouse.move(...point, { steps: 4 });
      await page.mouse.up();
      return true;
    },
    /** Types into the focused field of a page. */
    async write(text: string) {
      for (const opening of pages.values()) {
        const page = await soon(opening);
        if (!(await page?.evaluate(() => document.activeElement?.matches('[contenteditable], textarea, input'))))
          continue;
        await page?.keyboard.type(text);
        return true;
      }
      return false;
    },
    /** Returns all visible accessibility labels. */
    async describe() {
      const texts = [...pages.values()].map(async (opening) =>
        (await opening)?.evaluate(() =>
          [...document.querySelectorAll<HTMLElement>('[aria-label]')]
            .filter((element) => element.offsetParent)
            .map((element) => element.getAttribute('aria-label')),
        ),
      );
      return (await Promise.all(texts.map(soon))).flat().join('\n');
    },
    close: async () => (await browser)?.close(),
  };
}
