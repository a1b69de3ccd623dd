import type { Page } from '@playwright/test';
import { type Control, expect, test } from './fixtures';
import { expectHome, signIn, signOut, start, startAs } from './signIn';

const maya = { email: 'maya.lindqvist@fernhill.example', workspace: 'Maya Lindqvist' };
const startAsMaya = (page: Page) => startAs(page, maya.email, maya.workspace);

const signInButton = (page: Page) => page.getByRole('button', { name: 'Sign in', exact: true });
const openTab = (page: Page, name: 'Documents' | 'Settings') => page.getByRole('tab', { name }).click();

interface Release {
  version: string;
  isForced?: boolean;
  releasedAt?: number;
}

async function announce(control: Control, { version, isForced = false, releasedAt = Date.now() }: Release) {
  const release = {
    app_version: version,
    released_timestamp: releasedAt,
    optional_update: !isForced,
    force_update: isForced,
  };
  await control.post('config', { key: 'version_info', value: { android: release, ios: release } });
}

const maintain = (control: Control, showMaintenanceModal: boolean) =>
  control.post('config', { key: 'maintenance_info', value: { showMaintenanceModal } });

const loseConnection = async (page: Page) => {
  await page.context().setOffline(true);
  await expect(page.getByText('Connection lost')).toBeVisible();
};

test('a reload shows Home at once, never the sign-in screen', async ({ page }) => {
  await startAsMaya(page);
  await page.addInitScript(() => {
    const look = () => {
      if (document.body?.textContent.includes('New to Tavix?')) sessionStorage.setItem('flash', 'seen');
      requestAnimationFrame(look);
    };
    look();
  });
  await page.reload();
  await expectHome(page, maya.workspace);
  expect(await page.evaluate(() => sessionStorage.getItem('flash'))).toBeNull();
});

test('a required update leaves nothing else to reach, until it is no longer required', async ({ page, control }) => {
  await startAsMaya(page);
  await announce(control, { version: '3.16.0', isForced: true });
  await page.reload();
  await expect(page.getByText('App update is required to continue using Tavix')).toBeVisible();
  await expect(page.getByText(maya.workspace)).toHaveCount(0);
  await page.goBack();
  await expect(page.getByText('Update Required')).toBeVisible();

  const store = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Update' }).click();
  await expect((await store).getByRole('heading')).toHaveText('Play Store');

  await announce(control, { version: '3.15.9', isForced: true });
  await loseConnection(page);
  await page.context().setOffline(false);
  await expectHome(page, maya.workspace);
});

test('an update is offered on Home until it is dismissed, and again with the next release', async ({
  page,
  control,
}) => {
  const offer = page.getByText('Yay! Our app update is here');
  await announce(control, { version: '3.15.9' });
  await startAsMaya(page);
  await expect(offer).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect(offer).toBeHidden();

  await signOut(page);
  await signIn(page, maya.email);
  await expectHome(page, maya.workspace);
  await page.reload();
  await expectHome(page, maya.workspace);
  await expect(offer).toBeHidden();

  await announce(control, { version: '3.15.10' });
  await page.reload();
  await expect(offer).toBeVisible();
});

test('maintenance comes and goes without a restart, also across an outage', async ({ page, control }) => {
  const notice = page.getByText('Tavix is undergoing a brief scheduled maintenance');
  await start(page);
  await expect(signInButton(page)).toBeVisible();
  await maintain(control, true);
  await expect(notice).toBeVisible();
  await loseConnection(page);
  await page.context().setOffline(false);
  await expect(page.getByText('Connection lost')).toBeHidden();
  await expect(notice).toBeVisible();
  await maintain(control, false);
  await expect(notice).toBeHidden();
});

test('after an outage Home shows what happened meanwhile', async ({ page, control }) => {
  await startAsMaya(page);
  await expect(page.getByText('Apartment Lease 2026')).toBeVisible();
  const last = (await control.log()).at(-1)?.n ?? 0;
  await loseConnection(page);
  await page.context().setOffline(false);
  await expect(page.getByText('Connection lost')).toBeHidden();
  await expect.poll(async () => (await control.log(last)).map(({ name }) => name)).toContain('getDocuments');
});

test('a broken service shows a notice that ends with the next check of the session', async ({ page, control }) => {
  const notice = page.getByText('Internal Server Error');
  await startAsMaya(page);
  await control.post('next', { name: 'verifyToken', code: 'internal_server_error', statusCode: 500 });
  await page.reload();
  await expect(notice).toBeVisible();
  await page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });
  await expect(notice).toBeHidden();
  await expectHome(page, maya.workspace);
});

test('people of a blocked mail domain can only switch to another account', async ({ page }) => {
  await start(page);
  await signIn(page, 'nora.whitlock@brindlemoss.example');
  await expect(page.getByText('Temporary Access Restriction')).toBeVisible();
  await page.getByRole('button', { name: 'Switch account' }).click();
  await expect(page.getByText('Temporary Access Restriction')).toBeHidden();
  // The provider has forgotten her too: its page asks again.
  await signIn(page, maya.email);
  await expectHome(page, maya.workspace);
});

test('language and stylus settings outlive a sign-out', async ({ page }) => {
  await startAsMaya(page);
  await openTab(page, 'Settings');
  await page.getByRole('button', { name: 'Change' }).click();
  await page.getByText('Français').click();
  await page.getByText('Stylus settings').click();
  await page.getByRole('switch', { name: 'Stylus as Pen' }).click();
  await expect(page.getByText('Stylus settings updated').first()).toBeVisible();
  await page.getByText('Stylus only').click();
  await page.goBack();

  await signOut(page);
  await page.reload();
  await signIn(page, maya.email);
  await openTab(page, 'Settings');
  await expect(page.getByText('Français')).toBeVisible();
  await page.getByText('Stylus settings').click();
  await expect(page.getByRole('switch', { name: 'Stylus as Pen' })).toBeChecked();
});
