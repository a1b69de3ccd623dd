/** What the phone's web views show: pages in a Chromium, each with a way for texts to the app and back. */

import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { type Browser, chromium, type Page } from '@playwright/test';
import type { Device } from './screen';
import type { NativeView } from './views';

const TIMEOUT_MS = 1_000;
const TAP_MS = 10_000;

/** A page that is busy, or has just been closed, has no answer. */
const soon = <Answer>(answer: Promise<Answer>) =>
  Promise.race([answer.catch(() => undefined), wait(TIMEOUT_MS, undefined, { ref: false })]);

interface App {
  /** What a page says to it. */
  hear(view: NativeView, text: string, address: string): void;
  /** The page is loaded: only then can the app speak to it. */
  notice(view: NativeView, address: string): void;
  /** The system has ended the page. */
  lose(view: NativeView): void;
}

export function createWebPages({ width, height }: Device, pathOf: (address: string) => string, app: App) {
  /** By the view's tag; nothing for one that went before it was open. */
  const pages = new Map<number, Promise<Page | undefined>>();
  let browser: Promise<Browser> | undefined;
  let chosen = '';
  let shown: NativeView[] = [];

  async function openPage() {
    browser ??= chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell' });
    return (await browser).newPage({ viewport: { width, height }, hasTouch: true });
  }

  async function load(view: NativeView) {
    const page = await openPage();
    page.on('filechooser', (chooser) => chooser.setFiles(chosen));
    await page.exposeFunction('tellPhone', (text: string) => app.hear(view, text, page.url()));
    await page.addInitScript('window.ReactNativeWebView = { postMessage: (text) => tellPhone(text) }');
    const { uri, html } = view.props.newSource;
    await page.goto(html ? 'about:blank' : uri.startsWith('file:') ? pathToFileURL(pathOf(uri)).href : uri);
    if (html) await page.setContent(html);
    app.notice(view, page.url());
    return page;
  }

  /** `kind`: of the elements that count, or that hold those with the text. */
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
    /** Those on the screen, after every change of it. */
    show(views: NativeView[]) {
      shown = views;
      for (const view of views) {
        if (view.props.newSource && !pages.has(view.tag))
          pages.set(
            view.tag,
            load(view).catch(() => undefined),
          );
      }
      for (const [tag, opening] of pages) {
        if (views.some((view) => view.tag === tag)) continue;
        pages.delete(tag);
        void opening.then((page) => page?.close());
      }
    },
    /** Their views stay empty: only new ones show anything again. */
    async endAll() {
      for (const view of shown) {
        const page = await pages.get(view.tag);
        pages.set(view.tag, Promise.resolve(undefined));
        await page?.close();
        app.lose(view);
      }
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

    /** The answer to the next page that asks for a file, by its path on this machine. */
    choose(path: string) {
      chosen = path;
    },
    see: async (text: string) => !!(await find(text)),
    async tap(text: string) {
      const target = await find(text, ':is(button, label)');
      if (!target) return false;
      // A page may go with the very tap.
      return target.tap({ timeout: TAP_MS }).then(
        () => true,
        (error) => /closed/.test(error.message),
      );
    },
    /** A finger's way over the topmost page: "x,y x,y". */
    async draw(way: string) {
      const page = await [...pages.values()].at(-1);
      const [start, ...others] = way.split(' ').map((point) => point.split(',').map(Number) as [number, number]);
      if (!page) return false;
      await page.mouse.move(...start);
      await page.mouse.down();
      for (const point of others) await page.mouse.move(...point, { steps: 4 });
      await page.mouse.up();
      return true;
    },
    /** By the keyboard, into the field of a page that has the focus. */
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
    /** What can be pressed or read out on the pages. */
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
