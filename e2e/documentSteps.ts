import { readFile } from 'node:fs/promises';
import { expect, type FrameLocator, type Page } from '@playwright/test';
import { button, openTab } from './homeSteps';
import { ingrid, maya } from './people';
import { startAs } from './signIn';

/** Maya's document, which is shared with most users. It has three annotations. */
export const shared = 'Summer House Renovation';
export const sharedId = '65f0a1b2c3d4000000000046';

/** Actions on an open document. The viewer is in an iframe. */
export class DocumentSteps {
  readonly frame: FrameLocator;

  constructor(readonly page: Page) {
    this.frame = page.locator('iframe[title="Document"]:visible').contentFrame();
  }

  button = (name: string | RegExp) => this.frame.getByRole('button', { name, exact: true });

  async open(name: string) {
    await this.page.getByText(name, { exact: true }).first().click();
    await this.expectOpen();
  }

  async expectOpen() {
    await expect(this.frame.getByRole('status', { name: /^Page \d+ of/ })).toBeVisible({ timeout: 30_000 });
    await expect(this.page.getByRole('progressbar')).toHaveCount(0);
  }

  leave = () => this.button('Back').click();

  /** Downloads the document with its annotations, and returns the file. `readWithPdfjs` tells what others see in it. */
  async download(): Promise<Buffer> {
    await this.button('More').click();
    const downloaded = this.page.waitForEvent('download');
    await button(this.page, 'Download').click();
    return readFile(await (await downloaded).path());
  }

  async chooseToolbar(name: string) {
    await this.frame.locator('.toolbar-switcher').click();
    await this.frame.getByRole('menuitemradio', { name }).click();
  }

  async chooseTool(name: string) {
    const tool = this.button(name);
    if ((await tool.getAttribute('aria-pressed')) !== 'true') await tool.click();
  }

  /** Drags the mouse. Coordinates are relative to the browser window. */
  async drag(...points: [number, number][]) {
    const [start, ...others] = points;
    await this.page.mouse.move(...start);
    await this.page.mouse.down();
    for (const point of others) await this.page.mouse.move(...point, { steps: 4 });
    await this.page.mouse.up();
  }

  async draw(tool: string, ...points: [number, number][]) {
    await this.chooseTool(tool);
    await this.drag(...points);
  }

  annotation = (name: string) => this.frame.locator(`[data-annotation="${name}"]`);

  /** Returns all visible annotations by name. Equal for users who see the same. */
  annotations = () =>
    this.frame
      .locator('[data-annotation]')
      .evaluateAll((elements) =>
        Object.fromEntries(
          elements
            .map((element) => [element.getAttribute('data-annotation') ?? '', element.outerHTML] as const)
            .sort(([a], [b]) => a.localeCompare(b)),
        ),
      );

  async expectAnnotationCount(count: number) {
    await expect(this.frame.locator('[data-annotation]')).toHaveCount(count);
  }

  /** Returns all annotations in the document, visible or not, in the format that is sent to other users. */
  exportAnnotations = () =>
    this.page.evaluate(async () => {
      const frames = [...document.querySelectorAll<HTMLIFrameElement>('iframe[title="Document"]')];
      const viewer = frames.find((frame) => frame.checkVisibility({ visibilityProperty: true }))?.contentWindow;
      const call = (operation: string, ...given: unknown[]) =>
        new Promise((resolve) => {
          // Higher than the app's own call ids, which are consecutive.
          const callId = 1e9 + Math.random();
          const hear = ({ data }: MessageEvent) => {
            if (data?.callId !== callId) return;
            window.removeEventListener('message', hear);
            resolve(data.value);
          };
          window.addEventListener('message', hear);
          viewer?.postMessage({ type: 'call', callId, operation, arguments: given }, '*');
        });
      const pages = Array.from({ length: (await call('getPageCount')) as number }, (_, index) => index + 1);
      const annotList = (await Promise.all(pages.map((page) => call('getAnnotationListOnPage', page)))).flat();
      const xfdf = (await call('exportAnnotations', { annotList })) as string;
      const annotations = new DOMParser().parseFromString(xfdf, 'text/xml').querySelector('modify')?.children ?? [];
      return [...annotations].map((annotation) => new XMLSerializer().serializeToString(annotation)).sort();
    });
}

/** Signs the user in and opens the list that contains the shared document. */
export async function startAtShared(page: Page, email: string, workspace = 'Harbor & Pine') {
  await startAs(page, email, email === maya ? 'Maya Lindqvist' : workspace);
  if (email !== maya) await openTab(page, 'Shared with me');
  return new DocumentSteps(page);
}

/** Waits until two users see the same annotations. */
export const expectSameAnnotations = (mine: DocumentSteps, theirs: DocumentSteps) =>
  expect(async () => expect(await mine.annotations()).toEqual(await theirs.annotations())).toPass({ timeout: 10_000 });

/** Opens the shared document for Maya and a second user. */
export async function openTogether(page: Page, colleague: Page, email = ingrid) {
  const documents = await Promise.all([startAtShared(page, maya), startAtShared(colleague, email)]);
  await Promise.all(documents.map((document) => document.open(shared)));
  return documents;
}
