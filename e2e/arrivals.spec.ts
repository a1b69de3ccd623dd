/*
 * Checks that something arriving from outside, such as a push message, a link or a shared file,
 * leads to the right screen whatever is open at that moment. `situations` says how to reach a
 * starting screen and what it asks before it closes, the two arrival lists say what comes in, and
 * `ends` says how to recognise the destination and leave it. `receiveAll` joins them, sending a
 * whole list through one session, so an arrival starts from what the previous one left behind. The
 * later tests hold back server answers to fix the order of events that would otherwise race.
 */
import type { Locator, Page } from '@playwright/test';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps, shared, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect, test } from './fixtures';
import { button, expectSending, openLink, share } from './homeSteps';
import { maya } from './people';
import { expectHome, revokeSession, startLiveAs } from './signIn';

/**
 * What a step needs, passed as one object so that the tables below can be written before any page
 * exists.
 */
interface Scene {
  page: Page;
  control: Control;
  document: DocumentSteps;
  /** The document that arrives. */
  arriving: string;
}

/**
 * Returns a function, because the document's id is known only once a scene has started. With
 * actionType '4' the page receives a push holding that id and the '4'; a documentId in the data
 * would override the default.
 */
const push = (data: object) => (scene: Scene) =>
  scene.page.evaluate((push) => window.postMessage({ push }), { documentId: scene.arriving, ...data });
/**
 * Replaces the first "ID", in capitals only: "viewer/ID" gets the document's id, while "remoteId"
 * in the form link stays as it is.
 */
const follow = (path: string) => (scene: Scene) =>
  openLink(scene.page, `https://app.tavix.example/${path.replace('ID', scene.arriving)}`);

/** Waits for the sign of a screen, then goes back from there. */
async function closeAfter(page: Page, sign: Locator) {
  // Has to come first. The count of zero below would also pass if the screen had never opened.
  await expect(sign).toBeVisible();
  await page.goBack();
  await expect(sign).toHaveCount(0);
}

/** Where an arrival ends. */
const ends = {
  // Being open isn't enough, since the previous document could still be showing. So this looks for
  // the absence of the other document's annotation, then draws and checks which document the
  // change was sent for.
  async document({ page, document, control, arriving }: Scene) {
    const sentAnnotations = async () => (await control.log()).filter(({ name }) => name === 'annotationChanged');
    await document.expectOpen();
    await expect(document.annotation('seed-frame')).toHaveCount(0);
    await document.chooseToolbar('Draw');
    await document.draw('Rectangle', [80, 420], [180, 500]);
    // Polls, because the change may reach the log after the drawing is done. The last entry
    // counts, as the log can hold changes from earlier arrivals.
    await expect.poll(async () => JSON.stringify((await sentAnnotations()).at(-1)?.input)).toContain(arriving);
    await document.leave();
    await expect(page.locator('iframe[title="Document"]')).toHaveCount(0);
  },
  // A new file has no annotations, which tells it apart from a document that was open before.
  async newDocument({ page, document }: Scene) {
    await document.expectOpen();
    await document.expectAnnotationCount(0);
    await document.leave();
    await expect(page.locator('iframe[title="Document"]')).toHaveCount(0);
  },
  async requests({ page }: Scene) {
    await closeAfter(page, page.getByRole('tab', { name: 'Request list', selected: true }));
  },
  // Accepts either tab, because the arrivals that end here may select different ones.
  async centre({ page }: Scene) {
    await closeAfter(page, page.getByRole('tab', { name: /^(General|Requests)/, selected: true }));
  },
  // This arrival moves the user to another workspace, so the way back includes switching to the
  // first one, where the situations start.
  async list({ page }: Scene) {
    await expectHome(page, 'Harbor & Pine');
    // Back to the workspace of the next journey.
    await page.getByText('Harbor & Pine', { exact: true }).first().click();
    await page.getByText('Maya Lindqvist', { exact: true }).last().click();
    await expectHome(page, 'Maya Lindqvist');
  },
};

type End = keyof typeof ends;
/**
 * Ends that lie over the current screen for a while. Going back from them returns to that screen,
 * so nothing is closed and no question is expected.
 */
const looks: End[] = ['requests', 'centre'];

/**
 * Creates the notification on the server first, then opens the list and taps it. It takes the
 * first match, as more than one entry may fit the name.
 */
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

/**
 * The step's title, the key of the expected end, and the action that sets it off.
 */
type Arrival = [string, End, (scene: Scene) => Promise<unknown>];

/**
 * The looks come first, so one opening of a situation usually serves all three. The four documents
 * after them close it, and it is opened anew for each unless it is kept.
 */
const messages: Arrival[] = [
  ['a push about a request to join', 'centre', push({ actionType: '200' })],
  ['a link to notifications', 'centre', follow('notifications/requests')],
  ['a push about a request for access', 'requests', push({ actionType: '4' })],
  ['a push about a shared document', 'document', push({ actionType: '2' })],
  ['a push about an upload', 'document', push({ actionType: '6' })],
  ['a link to a document', 'document', follow('viewer/ID')],
  ['a tapped notification', 'document', tapNotification],
];

const filesAndLists: Arrival[] = [
  ['a shared file', 'newDocument', async ({ page }) => share(page, await pdfFile('Handed over.pdf'))],
  ['a form', 'newDocument', follow('open-form?from=forms/Tax.pdf&remoteId=forms/tax&source=s3')],
  // Last, because the app remembers the Zurava, and puts later files there.
  ['a push about another Zurava', 'list', push({ actionType: '203', orgUrl: 'harbor-pine' })],
  ['a link to a list', 'list', follow('zurava/harbor-pine/documents/zurava')],
];

/**
 * Without `toLeave` a screen is expected to close without questions, and without `isKept` it is
 * expected to be gone after a document has arrived.
 */
interface Situation {
  open(scene: Scene): Promise<unknown>;
  /** Leads here a second time, if that differs. */
  reopen?(scene: Scene): Promise<unknown>;
  /**
   * Runs right after opening and again after coming back, so it has to describe the screen with
   * the user's work still in it.
   */
  isStillThere(scene: Scene): Promise<unknown>;
  /** Buttons that the user has to press before it closes. */
  toLeave?: string[];
  /** True if the user returns here from the document that has arrived. */
  isKept?: boolean;
  /** For situations in which files and forms wait: makes it an open document. */
  finish?(scene: Scene): Promise<unknown>;
  /** True if another share screen takes the place of this one. */
  isForSharing?: boolean;
}

/**
 * Holds the annotations back before the click, which keeps the document at its progress bar until
 * something posts a release.
 */
const openLoading = async ({ page, control }: Scene) => {
  await control.post('next', { name: 'getAnnotations', isHeld: true });
  await page.getByText(shared, { exact: true }).first().click();
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
};

const openShared = ({ document }: Scene) => document.open(shared);
const invited = ({ page }: Scene) => expect(button(page, 'Remove new.friend@mailbox.example')).toBeVisible();

/**
 * The keys become part of the test titles, and an entry here adds one test for each list of
 * arrivals.
 */
const situations: Record<string, Situation> = {
  'a folder': {
    open: ({ page }) => button(page, 'Travel').click(),
    isStillThere: ({ page }) => expect(page.getByRole('button', { name: /^Ferry Tickets/ })).toBeVisible(),
    isKept: true,
  },
  'a document': {
    open: openShared,
    isStillThere: ({ document }) => expect(document.annotation('seed-frame')).toBeVisible(),
    toLeave: ['Confirm'],
  },
  'a redaction': {
    // Marks text without applying it. The enabled Apply button is the sign that this unsaved work
    // still exists.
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
    isStillThere: ({ page }) => expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible(),
    // Files and forms wait for the loading to end, so the answer is released here and the document
    // becomes an ordinary open one.
    async finish({ document, control }) {
      await control.post('release');
      await expect(document.annotation('seed-frame')).toBeVisible();
    },
  },
  'a device file that is uploading': {
    async open({ page, control, document }) {
      // Queued before the file is shared, so that the upload is still running when the arrivals
      // come in.
      await control.post('next', { name: '/document/upload', isHeld: true });
      await share(page, await pdfFile('On its way.pdf'));
      await document.expectOpen();
      await expectSending(page);
    },
    isStillThere: ({ document }) => document.expectOpen(),
    toLeave: ['Confirm'],
  },
  'a password prompt': {
    async open({ page }) {
      await page.getByText('Secret', { exact: true }).click();
      await expect(page.getByRole('textbox', { name: 'Your password' })).toBeVisible();
    },
    isStillThere: ({ page }) => expect(page.getByRole('textbox', { name: 'Your password' })).toBeVisible(),
    toLeave: ['Confirm'],
  },
  'a comment draft': {
    async open(scene) {
      const { page, document } = scene;
      await openShared(scene);
      await document.chooseToolbar('Annotate');
      await document.chooseTool('Comment');
      await page.mouse.click(180, 560);
      const field = page.locator('iframe[title^="Comment or add others"]').contentFrame().getByRole('textbox');
      // The keyboard types into whatever has the focus, so the text would go astray if the field
      // weren't ready.
      await expect(field).toBeFocused();
      await page.keyboard.type('Private');
      await expect(button(page, 'Comment')).toBeEnabled();
    },
    // The draft waits for the user.
    reopen: openShared,
    // Also checks the second visit, where only the document is opened and the draft has to come
    // back by itself.
    isStillThere: ({ page }) => expect(button(page, 'Comment')).toBeEnabled(),
    toLeave: ['Confirm'],
  },
  'an invitation': {
    // Builds two layers, the share screen above an open document. That is why leaving both takes
    // two answers.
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

/**
 * Opens the situation when it isn't there, sends the arrival, answers the questions, checks the
 * end and then works out whether the situation survived. The order of the list matters, because
 * that result decides whether the next arrival opens the screen again.
 */
async function receiveAll(scene: Scene, situation: Situation, arrivals: Arrival[]) {
  const { page, control, document } = scene;
  let isThere = false;
  let open = situation.open;
  for (const [what, end, arrive] of arrivals) {
    await test.step(what, async () => {
      if (!isThere) {
        await open(scene);
        // From the second opening on, `reopen` is used if there is one. A comment draft is typed
        // once and afterwards only found again.
        open = situation.reopen ?? situation.open;
        await situation.isStillThere(scene);
      }
      // Only now, because the app selects a member's Zurava for files from other apps.
      if (end === 'list') await control.post('member', { email: maya, orgUrl: 'harbor-pine', role: 'MEMBER' });
      await arrive(scene);
      // A request for access brings its own share screen, which takes the place of an open
      // invitation but leaves the document under it.
      const isReplaced = end === 'requests' && situation.isForSharing;
      const isLook = looks.includes(end);
      // For the invitation, a request asks "Discard", a look at the notifications asks nothing,
      // and a document asks "Confirm" and then "Discard".
      const questions = isReplaced ? ['Discard'] : isLook ? [] : situation.toLeave;
      // Concerns the document that is still loading. Once it has finished it is an open document,
      // and so asks for a confirmation that its own `toLeave` doesn't list.
      if (situation.finish && end === 'newDocument') {
        await situation.finish(scene);
        await button(page, 'Confirm').click();
      }
      for (const label of questions ?? []) await button(page, label).click();
      await ends[end](scene);
      // The document below the replaced share screen is still open and has to be left before the
      // next opening starts from Home.
      if (isReplaced) await document.leave();
      // A folder stays after a document but not after a list, which switches the workspace. An
      // invitation replaced by a request is gone, although a request otherwise counts as a look.
      isThere = !isReplaced && (isLook || (!!situation.isKept && end !== 'list'));
      // If the situation is gone, held answers are let go, so that they don't reach into the next
      // step.
      if (isThere) await situation.isStillThere(scene);
      else await control.post('release');
    });
  }
}

/** Signs Maya in, who has a protected document. */
async function startScene({ page, control, service }: { page: Page; control: Control; service: string }) {
  // Test browsers can't grant this permission, without which no push message is handled.
  await page.addInitScript(() => Object.defineProperty(window, 'Notification', { value: { permission: 'granted' } }));
  // Prepares the documents directly at the service, before the browser signs in.
  const app = await signInAt(service, maya);
  const own = await app.ownDocuments(20);
  const secret = await pdfFile('Secret.pdf', { password: 'sesame' });
  await app.upload(new Uint8Array(secret.buffer), secret.name);
  const arriving = own.find(({ name }) => name.startsWith('Home Insurance Policy'))?._id ?? '';
  await startLiveAs(page, control, maya, 'Maya Lindqvist');
  return { page, control, document: new DocumentSteps(page), arriving };
}

// Eight situations and two lists make sixteen tests, each with its own page and scene.
for (const [where, situation] of Object.entries(situations)) {
  for (const [what, arrivals] of Object.entries({ messages, 'files and lists': filesAndLists })) {
    test(`${what} opened over ${where} lead to the right screen and lose no work`, async ({
      page,
      control,
      service,
    }) => {
      test.slow();
      await receiveAll(await startScene({ page, control, service }), situation, arrivals);
    });
  }
}

test('a push message opens its document even if an upload finishes before the user confirms', async ({
  page,
  control,
  service,
}) => {
  const scene = await startScene({ page, control, service });
  await situations['a device file that is uploading'].open(scene);
  await push({ actionType: '2' })(scene);
  // The question must be on screen before the upload is released, or the test wouldn't cover an
  // upload that ends while the user is deciding.
  await expect(button(page, 'Confirm')).toBeVisible();
  await control.post('release');
  await expect(page.getByText(/Document has been uploaded to/)).toBeVisible({ timeout: 20_000 });
  await button(page, 'Confirm').click();
  await ends.document(scene);
  await expectHome(page, 'Maya Lindqvist');
});

test('a share screen survives another document that finishes loading below it', async ({ page, control, service }) => {
  const scene = await startScene({ page, control, service });
  // Holds the document itself, whereas `openLoading` holds its annotations. The release comes
  // after the share screen has appeared, so the loading ends underneath it.
  await control.post('next', { name: 'document', isHeld: true });
  await page.getByText(shared, { exact: true }).first().click();
  await push({ actionType: '4' })(scene);
  await expect(page.getByText('Enter email address')).toBeVisible();
  await control.post('release');
  await ends.requests(scene);
  await scene.document.expectOpen();
});

test('nothing is left to discard while an invitation is being sent', async ({ page, control, service }) => {
  const scene = await startScene({ page, control, service });
  await situations['an invitation'].open(scene);
  await control.post('next', { name: 'shareDocument', isHeld: true });
  await button(page, 'Save').click();
  await follow('viewer/ID')(scene);
  // One answer is enough here, without the "Discard" that an unsent invitation asks for.
  await button(page, 'Confirm').click();
  await control.post('release');
  // The result of the sending is still reported, although the share screen was left before the
  // answer came.
  await expect(page.getByText('Shared with 1 recipient')).toBeVisible();
  await ends.document(scene);
});

test('a protected document closes if the session ends before the password is entered', async ({
  page,
  control,
  service,
}) => {
  await situations['a password prompt'].open(await startScene({ page, control, service }));
  await revokeSession(page, control, maya);
  await expect(button(page, 'Sign in')).toBeVisible();
  // Counts visible frames only, so a hidden one may remain in the page.
  await expect(page.locator('iframe[title="Document"]:visible')).toHaveCount(0);
});

/**
 * Screens that open both from Home and from a document: the buttons that lead there, and what the second one shows about
 * the document.
 */
const screensOfBoth: Record<string, [fromHome: string[], fromDocument: string[], (page: Page) => Locator]> = {
  'the share screen': [
    ['More actions for Lisbon Itinerary', 'Share'],
    ['Share', 'Invite others to collaborate'],
    (page) => page.getByText('Daniel Okafor'),
  ],
  'the link settings': [
    ['More actions for Lisbon Itinerary', 'Share', 'Share by link'],
    ['Share', 'Share by link'],
    (page) => page.getByText(sharedId),
  ],
  'File Info': [
    ['More actions for Lisbon Itinerary', 'File Info'],
    ['More', 'File Info'],
    (page) => page.getByText(shared, { exact: true }),
  ],
  'Make a copy': [
    ['More actions for Lisbon Itinerary', 'Make a Copy'],
    ['More', 'Make a copy', 'Choose'],
    (page) => page.locator(`input[value="Copy of ${shared}"]`),
  ],
  Move: [['More actions for Lisbon Itinerary', 'Move'], ['More', 'Move'], (page) => page.getByText('Move Documents')],
  'the stylus settings': [
    ['Settings', 'Stylus settings'],
    ['More', 'Document settings', 'Stylus settings'],
    (page) => page.getByRole('switch'),
  ],
};

test.describe('on a tablet', () => {
  // On phones, the link settings aren't a screen.
  test.use({ viewport: { width: 820, height: 1180 } });

  test('a document above another screen stays open while that screen is open a second time', async ({
    page,
    control,
  }) => {
    test.slow();
    await startLiveAs(page, control, maya, 'Maya Lindqvist');
    const document = new DocumentSteps(page);
    // Splits the buttons by where they are: the first is in the document's own toolbar, the rest
    // are in the app's dialogs. For "Make a copy" that is "More", then "Make a copy" and "Choose".
    for (const [what, [fromHome, [inDocument, ...inDialogs], find]] of Object.entries(screensOfBoth)) {
      await test.step(what, async () => {
        // Settings is a tab and the other names are buttons, so one locator covers both.
        for (const name of fromHome) await page.getByRole('tab', { name, exact: true }).or(button(page, name)).click();
        await openLink(page, `https://app.tavix.example/viewer/${sharedId}`);
        await document.expectOpen();
        // Serves as a mark: after going back, the same toolbar shows that the document has kept
        // its state.
        await document.chooseToolbar('Redact');
        await document.button(inDocument).click();
        for (const label of inDialogs) await button(page, label).click();
        // The same screen may now exist twice, below and above the document, so the last match is
        // taken.
        await expect(find(page).last()).toBeVisible();
        await page.goBack();
        await expect(document.frame.locator('.toolbar-switcher')).toHaveText('Redact');
        await document.leave();
        await expect(page.locator('iframe[title="Document"]')).toHaveCount(0);
        // The first name opens no screen that needs a step back. The link settings have three
        // names and so take two steps.
        for (const _screen of fromHome.slice(1)) await page.goBack();
      });
    }
  });
});
