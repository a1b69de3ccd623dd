import type { Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { button, openLink, share } from './homeSteps';
import { maya } from './people';
import { expectHome, start, startLiveAs } from './signIn';

interface Scene {
  page: Page;
  control: Control;
  document: DocumentSteps;
  /** The document that arrives. */
  arriving: string;
}

const push = (data: object) => (scene: Scene) =>
  scene.page.evaluate((push) => window.postMessage({ push }), { documentId: scene.arriving, ...data });
const follow = (path: string) => (scene: Scene) =>
  openLink(scene.page, `https://app.tavix.example/${path.replace('ID', scene.arriving)}`);

/** Where an arrival ends. */
const ends = {
  async document({ page, document, control, arriving }: Scene) {
    const marks = async () => (await control.log()).filter(({ name }) => name === 'annotationChanged');
    await document.expectMarkCount(0);
    await document.expectOpen();
    await document.chooseToolbar('Draw');
    await document.draw('Rectangle', [80, 420], [180, 500]);
    await expect.poll(async () => JSON.stringify((await marks()).at(-1)?.input)).toContain(arriving);
    await document.leave();
    await expect(page.locator('iframe[title="Document"]')).toHaveCount(0);
  },
  async newDocument({ page, document }: Scene) {
    await document.expectMarkCount(0);
    await document.expectOpen();
    await document.leave();
    await expect(page.locator('iframe[title="Document"]')).toHaveCount(0);
  },
  async requests({ page }: Scene) {
    await expect(page.getByRole('tab', { name: 'Request list', selected: true })).toBeVisible();
    await page.goBack();
  },
  async centre({ page }: Scene) {
    await expect(page.getByRole('tab', { name: /^Requests/, selected: true })).toBeVisible();
    await page.goBack();
  },
  async list({ page }: Scene) {
    await expectHome(page, 'Harbor & Pine');
    // Back to the workspace of the next journey.
    await page.getByText('Harbor & Pine', { exact: true }).first().click();
    await page.getByText('Maya Lindqvist', { exact: true }).last().click();
    await expectHome(page, 'Maya Lindqvist');
  },
};

type End = keyof typeof ends;
const looks: End[] = ['requests', 'centre'];

async function tapNotification(scene: Scene) {
  const { page, control, arriving } = scene;
  const entity = { id: arriving, name: 'Plan', type: 'document' };
  await control.post('notify', { email: maya, records: { actionType: 2, actor: { name: 'Ana' }, entity } });
  await follow('notifications/general')(scene);
  await page
    .getByRole('button', { name: /Ana shared/ })
    .first()
    .click();
}

const arrivals: [string, End, (scene: Scene) => Promise<unknown>][] = [
  ['a push about a shared document', 'document', push({ actionType: '2' })],
  ['a push about a request for access', 'requests', push({ actionType: '4' })],
  ['a push about an upload', 'document', push({ actionType: '6' })],
  ['a push about a request to join', 'centre', push({ actionType: '200' })],
  ['a link to a document', 'document', follow('viewer/ID')],
  ['a link to notifications', 'centre', follow('notifications/requests')],
  ['a tapped notification', 'document', tapNotification],
  ['a shared file', 'newDocument', async ({ page }) => share(page, await pdfFile('Handed over.pdf'))],
  ['a form', 'newDocument', follow('open-form?from=forms/Tax.pdf&remoteId=forms/tax&source=s3')],
  // Last, because the app remembers the Zurava, and puts later files there.
  ['a push about another Zurava', 'list', push({ actionType: '203', orgUrl: 'harbor-pine' })],
  ['a link to a list', 'list', follow('zurava/harbor-pine/documents/zurava')],
];

interface Place {
  open(scene: Scene): Promise<unknown>;
  isStillThere(scene: Scene): Promise<unknown>;
  /** Buttons that the user has to press before the place closes. */
  toLeave?: string[];
  /** True if the user returns here from the document that has arrived. */
  isKept?: boolean;
  /** True if files and forms wait until the place is ready. It is then an open document. */
  isBusy?: boolean;
  /** True if another share screen takes the place of this one. */
  isForSharing?: boolean;
}

const openLoading = async ({ page, control }: Scene) => {
  await control.post('next', { name: 'getAnnotations', isHeld: true });
  await page.getByText(shared, { exact: true }).first().click();
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
};

const openShared = ({ document }: Scene) => document.open(shared);
const invited = ({ page }: Scene) => expect(button(page, 'Remove new.friend@mailbox.example')).toBeVisible();

const places: Record<string, Place> = {
  'a folder': {
    open: ({ page }) => button(page, 'Travel').click(),
    isStillThere: ({ page }) => expect(page.getByRole('button', { name: /^Ferry Tickets/ })).toBeVisible(),
    isKept: true,
  },
  'a document': {
    open: openShared,
    isStillThere: ({ document }) => expect(document.mark('seed-frame')).toBeVisible(),
    toLeave: ['Confirm'],
  },
  'a redaction': {
    async open(scene) {
      await openShared(scene);
      await scene.document.chooseToolbar('Redact');
      await scene.document.chooseTool('Redact text');
      await scene.document.drag([42, 365], [92, 365]);
      await expect(scene.document.button('Apply')).toBeEnabled();
    },
    isStillThere: ({ document }) => expect(document.button('Apply')).toBeEnabled(),
    toLeave: ['Confirm', 'Discard Changes'],
  },
  'a document that is still loading': {
    open: openLoading,
    async isStillThere({ document, control }) {
      await control.post('release');
      await expect(document.mark('seed-frame')).toBeVisible();
    },
    isBusy: true,
  },
  'a password prompt': {
    async open({ page }) {
      await page.getByText('Secret', { exact: true }).click();
      await expect(page.getByRole('textbox', { name: 'Your password' })).toBeVisible();
    },
    isStillThere: ({ page }) => expect(page.getByRole('textbox', { name: 'Your password' })).toBeVisible(),
    toLeave: ['Confirm'],
  },
  'a half-written comment': {
    async open(scene) {
      const { page, document } = scene;
      await openShared(scene);
      await document.chooseToolbar('Annotate');
      await document.chooseTool('Comment');
      await page.mouse.click(180, 560);
      const field = page.locator('iframe[title^="Comment or add others"]').contentFrame().getByRole('textbox');
      await expect(field).toBeFocused();
      await page.keyboard.type('Private');
      await expect(button(page, 'Comment')).toBeEnabled();
    },
    isStillThere: ({ page }) => expect(button(page, 'Comment')).toBeEnabled(),
    toLeave: ['Confirm'],
  },
  'an invitation': {
    async open(scene) {
      const { page, document } = scene;
      await openShared(scene);
      await document.button('Share').click();
      await button(page, 'Invite others to collaborate').click();
      await button(page, 'Enter email address').click();
      await page.getByPlaceholder('Enter email address').fill('new.friend@mailbox.example');
      await button(page, /^Pending user/).click();
    },
    isStillThere: invited,
    toLeave: ['Confirm', 'Discard'],
    isForSharing: true,
  },
};

for (const [where, place] of Object.entries(places)) {
  test(`whatever arrives in ${where} ends where it should, and loses nothing unasked`, async ({
    page,
    control,
    service,
  }) => {
    test.setTimeout(180_000);
    page.setDefaultTimeout(20_000);
    // Test browsers can't grant this permission, without which no push message is handled.
    await page.addInitScript(() => Object.defineProperty(window, 'Notification', { value: { permission: 'granted' } }));
    const app = await signInAt(service, maya);
    const own = await app.ownDocuments(20);
    const secret = await pdfFile('Secret.pdf', { password: 'sesame' });
    await app.upload(new Uint8Array(secret.buffer), secret.name);
    const arriving = own.find(({ name }) => name.startsWith('Home Insurance Policy'))?._id ?? '';
    const scene = { page, control, document: new DocumentSteps(page), arriving };
    await startLiveAs(page, control, maya, 'Maya Lindqvist');
    for (const [what, end, arrive] of arrivals) {
      await test.step(what, async () => {
        if (end === 'list') await control.post('member', { email: maya, orgUrl: 'harbor-pine', role: 'MEMBER' });
        await place.open(scene);
        await arrive(scene);
        const isReplaced = end === 'requests' && place.isForSharing;
        const isLook = looks.includes(end);
        const questions = isReplaced ? ['Discard'] : isLook ? [] : place.toLeave;
        if (place.isBusy && end === 'newDocument') {
          await place.isStillThere(scene);
          await button(page, 'Confirm').click();
        }
        for (const label of questions ?? []) await button(page, label).click();
        await ends[end](scene);
        if (!isReplaced && (isLook || (place.isKept && end !== 'list'))) await place.isStillThere(scene);
        await control.post('release');
        await start(page);
      });
    }
  });
}
