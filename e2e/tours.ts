import type { Page } from '@playwright/test';
import { DocumentSteps, shared, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect } from './fixtures';
import { button, openLink, openTab, share, upload } from './homeSteps';
import { clara, leo, maya, nora, priya, sofia, walter } from './people';
import { signIn, start, startAs } from './signIn';

type Step = (page: Page) => Promise<unknown>;

/** A screen or dialog that opens from where the previous one has led back to. By default, it stays open. */
type Place = [name: string, open: Step, close?: Step];

/** Opens one screen or dialog after the other. */
export interface Tour {
  title: string;
  begin: Step;
  places: (stage: { control: Control; isTablet: boolean }) => Place[];
}

const inTurn =
  (...steps: Step[]): Step =>
  async (page) => {
    for (const step of steps) await step(page);
  };
const stay: Step = async () => {};
const back: Step = (page) => page.goBack();
const pressEscape: Step = (page) => page.keyboard.press('Escape');
const press =
  (name: string | RegExp): Step =>
  (page) =>
    button(page, name).last().click();
const pressText =
  (text: string): Step =>
  (page) =>
    page.getByText(text, { exact: true }).last().click();
const choose =
  (name: string): Step =>
  (page) =>
    page.getByRole('menuitem', { name, exact: true }).click();
const tab =
  (name: string): Step =>
  (page) =>
    openTab(page, name);
const sees =
  (text: string): Step =>
  (page) =>
    expect(page.getByText(text).first()).toBeVisible();
const act = (item: string, action: string) => inTurn(press(`More actions for ${item}`), press(action));
const follow =
  (path: string): Step =>
  (page) =>
    openLink(page, `https://app.tavix.example/${path}`);

/** The same for controls inside the viewer. */
const tap =
  (name: string | RegExp): Step =>
  (page) =>
    new DocumentSteps(page).button(name).click();
const tapItem =
  (name: string): Step =>
  (page) =>
    new DocumentSteps(page).frame.getByRole('menuitem', { name }).click();
const toolbar =
  (name: string): Step =>
  (page) =>
    new DocumentSteps(page).chooseToolbar(name);
const open =
  (document: string): Step =>
  (page) =>
    new DocumentSteps(page).open(document);

const asMaya: Step = (page) => startAs(page, maya, 'Maya Lindqvist');

const lists: Tour = {
  title: 'lists',
  begin: asMaya,
  places: () => [
    ['Home', stay],
    ['Workspaces', press('Maya Lindqvist'), pressEscape],
    ['Upload', press('Upload'), pressEscape],
    ['New folder', press('New Folder'), pressEscape],
    ['Actions of a document', press('More actions for Lisbon Itinerary'), pressEscape],
    ['Rename', act('Lisbon Itinerary', 'Rename'), back],
    ['File info', act('Lisbon Itinerary', 'File Info'), back],
    ['Copy', act('Lisbon Itinerary', 'Make a Copy'), back],
    ['Move', act('Lisbon Itinerary', 'Move'), back],
    ['Delete', act('Lisbon Itinerary', 'Delete'), press('Cancel')],
    ['Selection', (page) => button(page, /^Lisbon Itinerary/).click({ delay: 900 }), press('Stop selecting')],
    ['Grid', press('Show as a grid'), press('Show as a list')],
    ['Folder', press('Travel'), back],
    ['Folder info', act('folder Travel', 'Folder Info'), back],
    ['All folders', press('View all')],
    ['Sorting of folders', press('Sort folders'), inTurn(back, sees('All Folders'), back)],
    ['Search', press('Search'), back],
    ['Notifications', press(/^Notifications/)],
    ['Invites', tab('Invites')],
  ],
};

const uploads: Tour = {
  title: 'uploads',
  begin: asMaya,
  places: ({ control }) => [
    [
      'Password',
      async (page) => {
        await upload(page, [await pdfFile('Secret.pdf', { password: 'sesame' })]);
        await sees('Password required')(page);
      },
      inTurn(press('Cancel'), press('Close')),
    ],
    [
      'Uploads',
      async (page) => {
        await control.post('next', { name: '/document/upload', isHeld: true, times: 5 });
        await upload(page, await Promise.all([1, 2, 3, 4, 5].map((number) => pdfFile(`Scan ${number}.pdf`))));
        await sees('Uploading 5 files')(page);
      },
    ],
  ],
};

const sharing: Tour = {
  title: 'sharing',
  begin: asMaya,
  places: () => [
    ['People', act('Exhibition Catalogue – Proofs', 'Share')],
    ['Role', press(/^Can Comment/), pressEscape],
    ['Settings of the share screen', press('More'), pressEscape],
    ['Bulk update', inTurn(press('More'), choose('Bulk update permissions')), press('Cancel')],
    [
      'Invitation',
      async (page) => {
        await press('Enter email address')(page);
        const field = page.getByPlaceholder('Enter email address');
        await expect(field).toBeFocused();
        // Closes the suggestions, which cover the button below.
        await field.blur();
      },
      back,
    ],
    ['Link', press('Share by link')],
    ['Who can open', press(/^Who can open/)],
  ],
};

const account: Tour = {
  title: 'settings',
  begin: asMaya,
  places: () => [
    ['Settings', tab('Settings')],
    ['Language', press('Change'), pressEscape],
    ['Account', press(/^Maya Lindqvist/)],
    ['Picture', press('Change picture'), pressEscape],
    ['Name', press(/^Name/), back],
    ['Password', press(/^Password/), press('Cancel')],
    ['End of the account', press('Delete account'), inTurn(back, sees('Password'), back)],
    ['Feedback', pressText('Share feedback'), back],
    ['Stylus', pressText('Stylus settings')],
  ],
};

const selectFrame: Step = async (page) => {
  const frame = await new DocumentSteps(page).mark('seed-frame').boundingBox();
  await page.mouse.click((frame?.x ?? 0) + 1, (frame?.y ?? 0) + 60);
};
const placeNote: Step = (page) => page.mouse.click(150, 480);

const viewer: Tour = {
  title: 'the viewer',
  begin: inTurn(asMaya, open(shared)),
  places: ({ isTablet }) => [
    ['Document', stay],
    ['Toolbars', (page) => new DocumentSteps(page).frame.locator('.toolbar-switcher').click(), pressEscape],
    ['Outline', tap('Outline'), tap('Close')],
    ['Pages', inTurn(tap('Pages'), tap('Select page 1'))],
    ['New page', tap('Insert'), inTurn(tap('Insert'), tap('Close'))],
    ['Text search', tap('Search'), tap('Close search')],
    ['Bookmark', tap('Bookmark this page'), press('Cancel')],
    ['Annotation', selectFrame],
    ['Style of an annotation', tapItem('Style')],
    ['Draw', toolbar('Draw')],
    ['Style of a tool', inTurn(tap('Rectangle'), tap('Rectangle'))],
    ['Redact', toolbar('Redact')],
    ['Signature', inTurn(toolbar('Fill and Sign'), tap('Signature')), tap('Close')],
    ['Edit PDF', toolbar('Edit PDF'), press('Ok')],
    ['New comment', inTurn(toolbar('Annotate'), tap('Comment'), placeNote), press('Cancel')],
    ['Menu', tap('More'), pressEscape],
    ['Rename', inTurn(tap('More'), press('Rename')), press('Cancel')],
    ['Feedback', inTurn(tap('More'), press('Share feedback')), press('Close')],
    ['Document settings', inTurn(tap('More'), press('Document settings')), pressEscape],
    ['Choice of a copy', inTurn(tap('More'), press('Make a copy')), pressEscape],
    ['Notes', tap('Notes'), pressEscape],
    ['Comments', tap('Comments')],
    [
      'Reply',
      inTurn(isTablet ? pressText('Which picture do we want on the first page?') : stay, press(/Add a reply/i)),
    ],
  ],
};

const connect =
  (drive: string): Step =>
  async (page) => {
    await press('Upload')(page);
    const consent = page.waitForEvent('popup');
    await pressText(`Import ${drive} file`)(page);
    await (await consent).getByRole('button', { name: maya }).click();
    await expect(page.getByRole('checkbox').first()).toBeVisible();
  };

const drives: Tour = {
  title: 'cloud drives',
  begin: asMaya,
  places: () => [
    ['Google Drive', connect('Google Drive'), pressEscape],
    ['Dropbox', connect('Dropbox'), pressEscape],
    [
      'Copy to a drive',
      inTurn(open('Lisbon Itinerary'), tap('More'), press('Make a copy'), pressText('Google Drive'), press('Choose')),
    ],
    ['Folder for the copy', inTurn(press(/^Location/), sees('Photos'))],
  ],
};

const visitor: Tour = {
  title: 'visitors without an account',
  begin: inTurn(
    (page) => page.addInitScript(() => Object.defineProperty(navigator, 'languages', { value: ['fr'] })),
    start,
  ),
  places: () => [
    ['Language', sees('Do you want to use Tavix in Français?'), press('Continue in English')],
    ['Sign-in', stay],
    [
      'Damaged file',
      async (page) => {
        await share(page, { name: 'Broken.pdf', mimeType: 'application/pdf', buffer: Buffer.from('no document') });
        await sees('Cannot open file')(page);
      },
      press('Ok'),
    ],
    [
      'File from another app',
      async (page) => {
        await share(page, await pdfFile('Boat licence.pdf'));
        await new DocumentSteps(page).expectOpen();
      },
    ],
    ['Sign-in sheet', tap(/^Sign in/), press('Close')],
  ],
};

const links: Tour = {
  title: 'links',
  begin: (page) => startAs(page, walter, 'Walter Brandt'),
  places: () => [
    ['No permission', inTurn(follow(`viewer/${sharedId}`), sees('You need permission to access'))],
    ['Request sent', inTurn(press('Request access'), sees('Request sent!')), press('Maybe later')],
    ['Other Zurava', inTurn(follow('zurava/harbor-pine/documents/zurava'), sees('Use another account'))],
    [
      'No such page',
      inTurn(press('Go to Document list'), follow('zurava/no/documents/zurava'), sees('Page not found')),
    ],
  ],
};

const reader: Tour = {
  title: 'permissions',
  begin: inTurn((page) => startAs(page, sofia, 'Castell Legal'), tab('Shared with me'), open(shared)),
  places: ({ control }) => [
    ['No permission to comment', inTurn(toolbar('Annotate'), tap('Comment')), press('Request comment access')],
    ['Request', stay, press('Cancel')],
    [
      'Reload',
      async (page) => {
        await control.post('access', { email: sofia, documentId: sharedId, role: 'VIEWER' });
        await sees('Access has been updated')(page);
      },
    ],
  ],
};

const rating: Tour = {
  title: 'the rating prompt',
  begin: inTurn((page) => startAs(page, walter, 'Walter Brandt'), open('Book Club Notes'), toolbar('Draw')),
  places: () => [
    [
      'Question',
      async (page) => {
        const document = new DocumentSteps(page);
        await document.draw('Rectangle', [100, 400], [160, 450]);
        await document.leave();
        await sees('Enjoying Tavix?')(page);
      },
    ],
    ['Reasons', press('Needs work')],
  ],
};

const newcomer: Tour = {
  title: 'joining a Zurava',
  begin: inTurn(start, (page) => signIn(page, priya), sees('Get started by joining your team')),
  places: () => [
    ['Suggestions', stay],
    ['Joined', inTurn(press('Join'), sees("You're now a member"))],
    ['Notifications', inTurn(press('Get Started'), sees('Get notified on-the-go'))],
  ],
};

const founder: Tour = {
  title: 'creating a Zurava',
  begin: inTurn(start, (page) => signIn(page, leo), sees('Set up your Zurava')),
  places: () => [
    ['Name', (page) => page.getByRole('textbox').fill('Marchetti Boats')],
    ['Contacts', inTurn(pressText('Work'), press('Next'))],
    ['People', press('Skip')],
    ['Done', press('Skip')],
  ],
};

const blocked: Tour = {
  title: 'blocked domains',
  begin: inTurn(start, (page) => signIn(page, nora)),
  places: () => [['Restriction', sees('Temporary Access Restriction')]],
};

const zurava: Tour = {
  title: 'a Zurava',
  begin: (page) => startAs(page, clara, 'Harbor & Pine'),
  places: () => [
    ['Documents', tab('Harbor & Pine')],
    ['People', inTurn(press('More actions for Boathouse Café – Concept'), press('Share')), press('Back')],
    ['Teams', tab('Teams')],
  ],
};

const gates: Tour = {
  title: 'notices',
  begin: asMaya,
  places: ({ control }) => {
    const announce =
      (version: string, isRequired: boolean): Step =>
      (page) => {
        const release = {
          app_version: version,
          released_timestamp: Date.now(),
          optional_update: !isRequired,
          force_update: isRequired,
        };
        return control
          .post('config', { key: 'version_info', value: { android: release, ios: release } })
          .then(() => page.reload());
      };
    const endSession: Step = (page) => control.post('expire', { email: maya, revoked: true }).then(() => page.reload());
    return [
      ['New version', inTurn(announce('3.15.9', false), sees('Yay! Our app update is here')), press('Close')],
      ['End of the session', inTurn(endSession, sees('Still with us?'))],
      ['Required update', inTurn(announce('3.16.0', true), sees('Update Required'))],
    ];
  },
};

export const tours = [
  lists,
  viewer,
  sharing,
  account,
  uploads,
  drives,
  visitor,
  links,
  reader,
  rating,
  newcomer,
  founder,
  blocked,
  zurava,
  gates,
];
