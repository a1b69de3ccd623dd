import { execFile } from 'node:child_process';
import { cpSync, mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import { sharedId } from '../documentSteps';
import { expect, test } from '../fixtures';
import { serviceSettings } from './serviceSettings';

test.describe.configure({ timeout: 120_000 });

const signIn = ['see', 'Sign in', 'tap', 'Sign in', 'see', 'Maya Lindqvist', 'see', 'Apartment Lease 2026'];
const signOut = ['tap', 'Settings', 'tap', 'Sign Out'];
const services = [
  'Analytics.logEvent',
  'Crashlytics.setUserId',
  'RNSentry.setUser',
  'Braze',
  'FBSettings.initializeSDK',
  'LogRocket',
];
const openDocument = ['tap', 'Apartment Lease 2026', 'see', 'Page 1 of 3'];
const openPage3 = [...openDocument, 'tap', 'Pages', 'tap', 'Page 3', 'see', 'Page 3 of 3'];
const back = ['tap', 'Back', 'see', 'Upload'];
const openFileInfo = ['tap', 'More', 'tap', 'File Info', 'see', 'File Type'];

/** Other screens over the open document, which the user closes again. */
const covers = {
  'two screens': [
    ...['tap', 'Share', 'tap', 'Invite others to collaborate', 'tap', 'Enter email address', 'see', 'Invite people'],
    ...['tap', 'Back', 'miss', 'Invite people', 'tap', 'Done', 'miss', 'Done'],
  ],
  'a screen that opened without animation': ['--reduce-motion', ...openFileInfo, 'tap', 'Back', 'miss', 'File Type'],
};

const chooseRectangle = ['tap', 'View', 'tap', 'Draw', 'tap', 'Rectangle'];
const drawRectangle = [...chooseRectangle, 'draw', '100,300 200,400', 'see', 'Undo'];
/** Taps the edge of an annotation. After a restart, they are imported a moment later than the page appears. */
const select = (edge: string) => ['leave', '1000', 'draw', `${edge} ${edge}`, 'see', 'Delete'];
const selectRectangle = select('100,350');

/** Steps that add annotations with the viewer's tools, and a comment in the comment editor. */
const annotate = [
  ...['tap', 'View', 'tap', 'Draw', 'tap', 'Rectangle', 'draw', '100,300 200,400'],
  ...['photograph', 'src/assets/images/image/bad.png', 'tap', 'Draw', 'tap', 'Annotate'],
  ...['tap', 'Image', 'draw', '250,300 250,300', 'tap', 'Camera', 'tidy', ''],
  ...['tap', 'Comment', 'draw', '150,500 150,500'],
  // The dialog closes once the comment has been sent.
  ...['write', 'Seen on a phone', 'tap', 'Comment', 'miss', 'Cancel'],
];

/** The app's OAuth clients for the cloud drives. */
const driveClients = {
  TAVIX_SECRET_DROPBOX_APP_KEY: 'key',
  TAVIX_SECRET_DROPBOX_APP_CLIENT_SECRET: 'secret',
  TAVIX_SECRET_IOS_GOOGLE_CLIENT_ID: 'web',
  TAVIX_SECRET_IOS_GOOGLE_APP_CLIENT_ID: '1-a.apps.googleusercontent.com',
};
const seeDrive: Record<string, string[]> = {
  android: ['tap', 'Upload', 'tap', 'Import Dropbox file', 'see', 'Bank statements'],
  ios: ['tap', 'Upload', 'tap', 'Import Google Drive file', 'see', 'Conference Programme.pdf'],
};

const makeFolder = ['tap', 'New Folder', 'type', 'Plans', 'see', '[Plans]', 'tap', 'Create'];
const seeFolder = ['see', 'More actions for folder Plans'];

/** Contains characters that must be escaped in URLs. */
const title = 'Übung 50 % #1 – Plan';
const upload = (file: string) => ['choose', file, 'tap', 'Upload', 'tap', 'Upload file'];
const openUploaded = ['see', `More actions for ${title}`, 'tap', title, 'see', 'Page 1 of 2'];
const download = ['tap', 'More', 'tap', 'Download', 'find', 'Übung 50 _ _1 – Plan.pdf'];

async function walk(platform: string, service: string, steps: string[], settings = {}) {
  const start = ['-r', 'tsx/cjs', 'e2e/phones/start.ts', platform, '--service', service];
  const env = { ...process.env, ...settings };
  return (
    await promisify(execFile)(process.execPath, [...start, ...steps], { env, maxBuffer: 1 << 26, timeout: 115_000 })
  ).stdout;
}

for (const platform of ['android', 'ios']) {
  test(`the ${platform} bundle signs in and out, and annotates, uploads and downloads documents`, async ({
    service,
    control,
  }, testInfo) => {
    const file = testInfo.outputPath(`${title}.pdf`);
    mkdirSync(dirname(file), { recursive: true });
    cpSync('e2e/documents/commented-cropped-turned.pdf', file);
    const shown = ['see', 'Page 1 of 2'];
    const fromOutside = ['share', file, ...shown, ...back, 'open', file, ...shown];
    // Only Android closes the activity while the app keeps running. Here, that happens during an upload.
    const link = `${service}/viewer/${sharedId}`;
    const again = platform === 'android' ? ['see', `${title}.pdf`, 'reopen', link, 'see', 'Page 1 of 4', ...back] : [];
    const annotated = [...openDocument, ...annotate, ...back];
    const ownFile = [...makeFolder, ...seeFolder, ...upload(file), ...again, ...openUploaded, ...download, ...back];
    await walk(platform, service, [...signIn, ...signOut, ...signIn, ...annotated, ...ownFile, ...fromOutside]);
    const changes = (await control.log()).filter(({ name }) => name === 'annotationChanged');
    expect(changes).toMatchObject([
      { input: { annotationType: 'Rectangle' } },
      { input: { annotationType: 'Stamp' } },
      { input: { annotationType: 'Comment', comment: { content: expect.stringContaining('Seen') } } },
    ]);
  });

  test(`the ${platform} bundle restores the document and the reply after its web views were ended`, async ({
    service,
  }) => {
    const read = ['tap', 'Summer House Renovation', 'see', 'Page 1 of 4', 'tap', 'Pages', 'tap', 'Page 3'];
    const comeBack = ['see', 'Page 3 of 4', 'leave', '100', 'endPages', '', 'see', 'Page 3 of 4'];
    const reply = ['tap', 'Comments', 'tap', 'Add a Reply', 'write', 'Seen', 'endPages', '', 'write', ' on a phone'];
    const send = ['tap', 'Reply', 'see', 'Seen on a phone'];
    await walk(platform, service, [...signIn, ...read, ...comeBack, ...reply, ...send]);
  });

  test(`the ${platform} bundle prepares a viewer, and opens a document after the system ended it`, async ({
    service,
  }) => {
    await walk(platform, service, [...signIn, 'endPages', '', ...openDocument]);
  });

  for (const [cover, openAndClose] of Object.entries(covers)) {
    test(`the ${platform} bundle stays on the page of a document below ${cover}`, async ({ service }) => {
      await walk(platform, service, [...signIn, ...openPage3, ...openAndClose, 'see', 'Page 3 of 3']);
    });
  }

  test(`the ${platform} bundle opens a link while a screen covers the document`, async ({ service }) => {
    const follow = ['link', `${service}/viewer/${sharedId}`, 'tap', 'Confirm', 'see', 'Page 1 of 4'];
    await walk(platform, service, [...signIn, ...openDocument, ...openFileInfo, ...follow]);
  });

  test(`the ${platform} bundle restores unsent changes and the user if it is killed in the background or crashes`, async ({
    service,
    control,
  }, testInfo) => {
    const storage = ['--storage', testInfo.outputPath('storage')];
    // The service loses all rectangles, so that only the app can restore them.
    await control.post('next', { name: 'annotationChanged', drop: true, times: 100 });
    const draw = [...signIn, ...openDocument, ...drawRectangle];
    await walk(platform, service, [...storage, ...draw, 'killInBackground', '100']);
    const drawTwo = [...chooseRectangle, 'draw', '250,300 300,400', 'draw', '250,420 300,480'];
    await walk(platform, service, [...storage, ...openDocument, ...selectRectangle, ...drawTwo, 'kill', '']);
    await walk(platform, service, [...storage, ...openDocument, ...select('250,350')]);
  });

  test(`the ${platform} bundle restores a guest's file with its changes after each end of the app or its web view`, async ({
    service,
  }, testInfo) => {
    const storage = ['--storage', testInfo.outputPath('storage')];
    const shown = ['see', 'Page 1 of 2'];
    const share = ['see', 'Sign in', 'share', 'e2e/documents/commented-cropped-turned.pdf', ...shown];
    await walk(platform, service, [...storage, ...share, ...drawRectangle, 'killInBackground', '100']);
    await walk(platform, service, [...storage, ...shown, 'endPages', '', ...shown, ...selectRectangle, 'kill', '']);
    const openSheet = ['tap', 'Sign in', 'see', 'You’re seconds away from getting stuff done.'];
    const save = [...openSheet, 'tap', 'Sign in', 'see', 'Personal Documents', ...shown];
    await walk(platform, service, [...storage, ...shown, ...save, ...selectRectangle]);
  });

  test(`the ${platform} bundle uploads a file with the changes that were made without a network`, async ({
    service,
  }, testInfo) => {
    const storage = ['--storage', testInfo.outputPath('storage')];
    const shown = ['see', 'Page 1 of 2'];
    const share = ['see', 'Settings', 'share', 'e2e/documents/commented-cropped-turned.pdf', ...shown];
    await walk(platform, service, [...storage, ...signIn, 'kill', '']);
    await walk(platform, 'http://localhost:1', [...storage, ...share, ...drawRectangle, 'kill', '']);
    await walk(platform, service, [...storage, 'see', 'Personal Documents', ...shown, ...selectRectangle]);
  });

  test(`the ${platform} bundle says that a redaction failed if the system ended its web view, and offers it again`, async ({
    service,
  }) => {
    const mark = ['tap', 'View', 'tap', 'Redact', 'tap', 'Redact area', 'draw', '100,300 200,400'];
    const apply = ['tap', 'Apply', 'see', 'Apply redaction?', 'tap', 'Apply'];
    const fail = [...apply, 'endPages', '', 'see', 'Can not apply redaction this time!', 'tap', 'Ok'];
    await walk(platform, service, [...signIn, ...openDocument, ...mark, ...fail, 'see', 'Page 1 of 3', ...apply]);
  });

  test(`the ${platform} bundle shows an error message for a document that is too large`, async ({
    service,
    control,
  }) => {
    await control.post('next', { name: '/storage/signed/*', delayMs: 5000, times: 100 });
    const message = 'This file is too large to open on this device.';
    const crashes = ['endPages', '', 'miss', message, 'endPages', '', 'see', message];
    const open = ['tap', 'Apartment Lease 2026', 'see', '[web page]'];
    await walk(platform, service, [...signIn, ...open, ...crashes, 'tap', 'Ok', 'see', 'Upload']);
  });

  test(`the ${platform} bundle invites users, opens pictures and the help, and changes the password`, async ({
    service,
  }) => {
    const email = 'ann@new.example';
    const inviteByEmail = ['tap', 'Enter email address', 'type', email, 'tap', email, 'tap', 'Save'];
    const invite = [
      ...['tap', 'Share', 'tap', 'Invite others to collaborate'],
      ...inviteByEmail,
      ...['see', 'People invited list (2)'],
    ];
    const take = [
      ...['tap', 'Done', 'miss', 'Done'],
      ...back,
      ...['share', 'src/assets/images/image/bad.png', 'see', 'Page 1 of 1'],
      ...back,
    ];
    const help = ['tap', 'Settings', 'tap', 'Help center', 'browse', '/pages/help'];
    const type = ['tap', 'Current password', 'write', 'tavix', 'tap', 'New password', 'write', 'another'];
    const change = ['tap', 'Maya Lindqvist', 'tap', 'Password', 'tap', 'Proceed', ...type, 'tap', 'Change password'];
    const leave = ['tap', 'Sign out', 'see', 'Sign in'];
    await walk(platform, service, [...signIn, ...openDocument, ...invite, ...take, ...help, ...change, ...leave]);
  });

  test(`the ${platform} bundle connects a cloud drive`, async ({ service }) => {
    await walk(platform, service, [...signIn, ...seeDrive[platform]], driveClients);
  });

  test(`the ${platform} bundle reports to the configured outside services, and sends them no token`, async ({
    service,
  }) => {
    const told = await walk(platform, service, [...signIn, ...signOut, ...signIn, ...openDocument], serviceSettings);
    for (const name of services) expect(told).toContain(name);
    expect(told).not.toMatch(/eyJ|Bearer|\$2[ab]\$|(code|token)=/);
  });
}

test("Android's back key closes one screen at a time", async ({ service }) => {
  const rename = ['tap', 'More actions for Apartment Lease 2026', 'tap', 'Rename', 'see', '[Apartment Lease 2026]'];
  const search = [
    ...['tap', 'Search', 'type', 'Apart'],
    ...rename,
    ...['press', '', 'see', '[Apart]', 'press', '', 'see', 'Settings'],
  ];
  const share = ['tap', 'Share', 'tap', 'Invite others to collaborate', 'see', 'Done', 'press', '', 'miss', 'Done'];
  await walk('android', service, [...signIn, ...search, ...openDocument, ...share, 'press', '', 'see', 'Page 1 of 3']);
});
