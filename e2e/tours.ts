/*
 * Describes walks through the app's screens as data: a tour has a first step and a list of stops,
 * each with a step that opens a screen and perhaps one that closes it. Small factories such as
 * `press`, `fill` and `sees` return steps that do nothing until they get a page, and `inTurn`
 * joins them into one. A stop without a closing step leaves its screen open for the next stop, so
 * the order within a tour matters. Importers get the tours through the exported list at the end.
 */
import type { Page } from '@playwright/test';
import { DocumentSteps, shared, sharedId } from './documentSteps';
import { pdfFile } from './files';
import { type Control, expect } from './fixtures';
import { button, openLink, openTab, share, upload } from './homeSteps';
import { clara, henrik, leo, maya, nora, priya, sofia, walter } from './people';
import { signIn, start, startAs } from './signIn';

/**
 * The result is `unknown` so that any Playwright call fits, whether it resolves to nothing, a
 * response or a value. A step reports failure by rejecting.
 */
type Step = (page: Page) => Promise<unknown>;

/** A screen or dialog that opens from where the previous one has led back to. By default, it stays open. */
type Stop = [name: string, open: Step, close?: Step];

/** Opens one screen or dialog after the other. */
export interface Tour {
  title: string;
  /**
   * Brings the page to the state that the first stop expects, usually by signing somebody in.
   */
  begin: Step;
  /**
   * A function, because some stops prepare the server through `control` and one depends on the
   * layout. Calling it only builds the list; the steps run later.
   */
  stops: (stage: { control: Control; isTablet: boolean }) => Stop[];
}

/**
 * Awaits each step before starting the next, and a failure skips the rest. The result is itself a
 * step, so it can be nested or used as a closing step.
 */
const inTurn =
  (...steps: Step[]): Step =>
  async (page) => {
    for (const step of steps) await step(page);
  };
/**
 * For stops whose screen is already there, either from the beginning or because closing the
 * previous one has revealed it. It also fills the place of a step that isn't needed.
 */
const stay: Step = async () => {};
const back: Step = (page) => page.goBack();
const pressEscape: Step = (page) => page.keyboard.press('Escape');
/**
 * Takes the last match, which is the one in the topmost dialog when a button below it has the same
 * name. Regular expressions serve for buttons whose name also contains a changing value, such as
 * the current role.
 */
const press =
  (name: string | RegExp): Step =>
  (page) =>
    button(page, name).last().click();
/**
 * For items that are found by their text instead of a button role. The whole text must match.
 */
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
const fill =
  (field: string, text: string): Step =>
  (page) =>
    page.getByRole('textbox', { name: field }).fill(text);
/**
 * Mostly used to wait until a screen has its content. Part of the text is enough, and `first`
 * avoids Playwright's error when several elements match.
 */
const sees =
  (text: string): Step =>
  (page) =>
    expect(page.getByText(text).first()).toBeVisible();
/**
 * Folders need the word in the item: "folder Travel" gives the button "More actions for folder
 * Travel". The action must be a button in the menu that this opens.
 */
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
/**
 * Looks inside the viewer's frame, which locators on the page itself don't reach. `choose` is the
 * counterpart for menus outside it.
 */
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
  // "Folder" and "All folders" stay open while the stops after them work inside. The closing step
  // of a later stop then leads out of both: after "Sorting of folders", the first `back` shows
  // "All Folders" again and the second returns to the home screen. Waiting for the text in between
  // keeps the two from running into each other. The long click in "Selection" is a press of 900
  // ms, which starts selecting instead of opening the document.
  stops: () => [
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
    ['Folder', press('Travel')],
    ['Search in a folder', inTurn(press('Search'), fill('Search', 'Ferry'), sees('1 Result')), back],
    ['Folder after the search', (page) => expect(page.getByRole('textbox')).toHaveCount(0), back],
    ['Actions of a folder', press('More actions for folder Travel'), pressEscape],
    ['Folder info', act('folder Travel', 'Folder Info'), back],
    ['All folders', press('View all')],
    ['Sorting of folders', press('Sort folders'), inTurn(back, sees('All Folders'), back)],
    ['Search', press('Search')],
    ['Results', inTurn(fill('Search by folder or document name', 'tra'), sees('3 Result')), back],
    ['Notifications', press(/^Notifications/)],
    ['Requests', (page) => page.getByRole('tab', { name: /^Requests/ }).click()],
  ],
};

const invitation: Tour = {
  title: 'invitations',
  begin: (page) => startAs(page, henrik, 'Henrik Aalto'),
  stops: () => [
    ['Invites', inTurn(press(/^Notifications/), (page) => page.getByRole('tab', { name: /^Invites/ }).click())],
    ['Rejection', press('Reject')],
  ],
};

const movedDocuments: Tour = {
  title: 'the notice about moved documents',
  begin: start,
  // The person is created inside the stop, not in `begin`, because only the stops receive
  // `control`. That's why the tour begins signed out.
  stops: ({ control }) => [
    [
      'Notice',
      async (page) => {
        const email = 'rita.moss@mailbox.example';
        const organization = { name: 'Moss & Sons' };
        // The flag is false so that the notice is still due at the first sign-in. The account has
        // to exist before the form is submitted.
        await control.post('people', { email, password: 'tavix', hasInformedMyDocumentUpload: false, organization });
        await signIn(page, email);
        // `sees` only creates a step, so it has to be called with the page as well. Without the
        // second call, nothing would be checked.
        await sees('Private documents in every workspace')(page);
      },
    ],
  ],
};

const uploads: Tour = {
  title: 'uploads',
  begin: asMaya,
  stops: ({ control }) => [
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
        // Holds all five uploads so that the progress stays on screen. The number must match the
        // files below: with fewer held, some could finish and "Uploading 5 files" might never be
        // seen.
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
  // "Suggestions" leaves the search result open because "Invitation" picks the person from it.
  // Likewise, "Link" stays on its tab, where the next stop finds the setting.
  stops: () => [
    ['People', act('Exhibition Catalogue – Proofs', 'Share')],
    ['Role', press(/^Can Comment/), pressEscape],
    ['Settings of the share screen', press('More'), pressEscape],
    ['Bulk update', inTurn(press('More'), choose('Bulk update permissions')), press('Cancel')],
    ['Settings', inTurn(press('More'), choose('Sharing settings')), back],
    ['Suggestions', inTurn(press('Enter email address'), fill('Enter email address', henrik), sees('Henrik Aalto'))],
    ['Invitation', press(/^Henrik Aalto/), back],
    ['Link', press('Share by link')],
    ['Who can open', press(/^Who can open/)],
  ],
};

const account: Tour = {
  title: 'settings',
  begin: asMaya,
  // The stops from "Picture" to "Password" return to the account screen. "End of the account" goes
  // back twice, first to the account and then to the settings, where the feedback and stylus items
  // are.
  stops: () => [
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

/**
 * Clicks one pixel inside the left edge and 60 below the top: a box at (40, 200) gives (41, 260).
 * The box is measured in the coordinates of the main page even though the annotation is inside a
 * frame, so the mouse can use it directly. Without a box the click would land at (1, 60).
 */
const selectFrame: Step = async (page) => {
  const frame = await new DocumentSteps(page).annotation('seed-frame').boundingBox();
  await page.mouse.click((frame?.x ?? 0) + 1, (frame?.y ?? 0) + 60);
};
/**
 * A fixed point of the window, so it relies on the page of the document being there.
 */
const placeNote: Step = (page) => page.mouse.click(150, 480);

const tools: Tour = {
  title: 'tools',
  begin: inTurn(asMaya, open(shared)),
  stops: () => [
    ['Image', inTurn(toolbar('Annotate'), tap('Image'), placeNote), tap('Close')],
    [
      'Mention',
      async (page) => {
        await tap('Comment')(page);
        await placeNote(page);
        const editor = page.locator('iframe[title^="Comment or add others"]').contentFrame();
        await expect(editor.getByRole('textbox')).toBeFocused();
        await page.keyboard.type('@tom');
        await expect(button(page, /^Mention Tom/)).toBeVisible();
      },
    ],
    ['Notifications', inTurn(press(/^Mention Tom/), press('Comment'), tap('Back'), sees('Stay informed with us'))],
  ],
};

const viewer: Tour = {
  title: 'the viewer',
  begin: inTurn(asMaya, open(shared)),
  // Several stops undo more than they have opened. "New page" closes the insert panel and then the
  // pages, and "End of the redaction" discards the area drawn two stops before. In "Style of a
  // tool", the first tap selects the rectangle tool and the second opens its style. On a tablet,
  // "Reply" first has to select a comment; elsewhere that step is `stay`.
  stops: ({ isTablet }) => [
    ['Document', stay],
    ['Toolbars', (page) => new DocumentSteps(page).frame.locator('.toolbar-switcher').click(), pressEscape],
    ['Outline', tap('Outline')],
    [
      'Bookmarks',
      (page) => new DocumentSteps(page).frame.getByRole('tab', { name: 'Bookmarks' }).click(),
      tap('Close'),
    ],
    ['Pages', inTurn(tap('Pages'), tap('Select page 1'))],
    ['New page', tap('Insert'), inTurn(tap('Insert'), tap('Close'))],
    ['Text search', tap('Search'), tap('Close search')],
    ['Bookmark', tap('Bookmark this page'), press('Cancel')],
    ['Annotation', selectFrame],
    ['Style of an annotation', tapItem('Style')],
    ['Draw', toolbar('Draw')],
    ['Style of a tool', inTurn(tap('Rectangle'), tap('Rectangle'))],
    ['Redact', inTurn(toolbar('Redact'), (page) => new DocumentSteps(page).draw('Redact area', [60, 400], [200, 440]))],
    ['Redaction', tap('Apply'), press('Cancel')],
    ['End of the redaction', toolbar('Fill and Sign'), press('Discard Changes')],
    ['Signature', tap('Signature'), tap('Close')],
    ['Edit PDF', toolbar('Edit PDF'), press('Ok')],
    ['New comment', inTurn(toolbar('Annotate'), tap('Comment'), placeNote), press('Cancel')],
    ['Share', tap('Share'), pressEscape],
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

/**
 * Imports from a drive up to the list of its files, which stays open for the next stop.
 */
const connect =
  (drive: string): Step =>
  async (page) => {
    await press('Upload')(page);
    // The wait starts before the press. A popup that opened first would be missed, and the step
    // would hang until its timeout.
    const consent = page.waitForEvent('popup');
    await pressText(`Import ${drive} file`)(page);
    await (await consent).getByRole('button', { name: maya }).click();
    // The first checkbox means that the files are listed, so the stop doesn't end on an empty
    // picker.
    await expect(page.getByRole('checkbox').first()).toBeVisible();
  };

const drives: Tour = {
  title: 'cloud drives',
  begin: asMaya,
  // "Auto-sync" continues in the picker that "Google Drive" has left open. Its closing step leaves
  // the document again, since "Dropbox" needs the "Upload" button of the home screen.
  stops: () => [
    ['Google Drive', connect('Google Drive')],
    [
      'Auto-sync',
      inTurn(
        (page) => page.getByRole('checkbox', { name: 'Conference Programme.pdf' }).click(),
        press('Select'),
        open('Conference Programme'),
        sees('Auto-sync is here!'),
      ),
      inTurn(press('Try it now'), tap('Back')),
    ],
    ['Dropbox', connect('Dropbox'), pressEscape],
    [
      'Copy to a drive',
      inTurn(open('Lisbon Itinerary'), tap('More'), press('Make a copy'), pressText('Google Drive'), press('Choose')),
    ],
    ['Folder for the copy', inTurn(press(/^Location/), sees('Photos'))],
  ],
};

/**
 * The script has to be added before `start`, as it runs when a page loads, ahead of the app's own
 * code. Added later, it would not affect the app that is already running, and the question about
 * the language would not appear.
 */
const visitor: Tour = {
  title: 'guests',
  begin: inTurn(
    (page) => page.addInitScript(() => Object.defineProperty(navigator, 'languages', { value: ['fr'] })),
    start,
  ),
  stops: () => [
    ['Language', sees('Do you want to use Tavix in Français?'), press('Continue in English')],
    ['Sign-in', stay],
    [
      'Damaged file',
      async (page) => {
        // The name and type say PDF but the content is plain text, so the file is only turned down
        // when it is opened.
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
    ['Offer', tap('Share'), pressEscape],
    ['Sign-in sheet', tap(/^Sign in/), press('Close')],
  ],
};

const links: Tour = {
  title: 'links',
  begin: (page) => startAs(page, walter, 'Walter Brandt'),
  stops: ({ control }) => [
    ['No permission', inTurn(follow(`viewer/${sharedId}`), sees('You need permission to access'))],
    ['Request sent', inTurn(press('Request access'), sees('Request sent!')), press('Maybe later')],
    ['Other Zurava', inTurn(follow('zurava/harbor-pine/documents/zurava'), sees('Use another account'))],
    [
      'No such page',
      inTurn(press('Go to Document list'), follow('zurava/no/documents/zurava'), sees('Page not found')),
    ],
    [
      'Wrong account',
      async (page) => {
        // The link is made for one user and opened in the session of another, which is what brings
        // up "Wrong account".
        const { link } = await control.post<{ link: string }>('hand-over', { email: maya, documentId: sharedId });
        await page.goto(link);
        await sees('Wrong account')(page);
      },
    ],
  ],
};

const reader: Tour = {
  title: 'permissions',
  begin: inTurn((page) => startAs(page, sofia, 'Castell Legal'), tab('Shared with me'), open(shared)),
  // The closing step of the first stop doesn't return to the document: it leads to the request,
  // which the second stop shows with `stay`.
  stops: ({ control }) => [
    ['No permission to comment', inTurn(toolbar('Annotate'), tap('Comment')), press('Request comment access')],
    ['Request', stay, press('Cancel')],
    [
      'Reload',
      async (page) => {
        // Changes the role on the server while the document is open, so the notice has to arrive
        // without a reload.
        await control.post('access', { email: sofia, documentId: sharedId, role: 'VIEWER' });
        await sees('Access has been updated')(page);
      },
    ],
  ],
};

const rating: Tour = {
  title: 'the rating prompt',
  begin: inTurn((page) => startAs(page, walter, 'Walter Brandt'), open('Book Club Notes'), toolbar('Draw')),
  stops: () => [
    [
      'Question',
      async (page) => {
        // The question comes up on leaving a document after something was drawn in it. `begin` has
        // already chosen the "Draw" toolbar that offers the rectangle.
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
  stops: () => [
    ['Suggestions', stay],
    ['Joined', inTurn(press('Join'), sees("You're now a member"))],
    ['Notifications', inTurn(press('Get Started'), sees('Get notified on-the-go'))],
  ],
};

const founder: Tour = {
  title: 'creating a Zurava',
  begin: inTurn(start, (page) => signIn(page, leo), sees('Set up your Zurava')),
  // One continuous walk without closing steps: each stop fills in or skips the page of the setup
  // that the one before has led to.
  stops: () => [
    ['Name', (page) => page.getByRole('textbox').fill('Marchetti Boats')],
    ['Contacts', inTurn(pressText('Work'), press('Next'))],
    ['People', press('Skip')],
    [
      'Found people',
      async (page) => {
        await page.getByPlaceholder('Search other collaborators').fill(henrik);
        await button(page, /Henrik/).click();
      },
    ],
    ['Done', press('Skip')],
  ],
};

const blocked: Tour = {
  title: 'blocked domains',
  begin: inTurn(start, (page) => signIn(page, nora)),
  stops: () => [['Restriction', sees('Temporary Access Restriction')]],
};

const zurava: Tour = {
  title: 'a Zurava',
  begin: (page) => startAs(page, clara, 'Harbor & Pine'),
  stops: () => [
    ['Workspaces', press('Harbor & Pine'), pressEscape],
    ['Documents', tab('Harbor & Pine')],
    [
      'Upload',
      async (page) => {
        await upload(page, [await pdfFile('Mooring plan.pdf')]);
        await sees('Do you want to notify everyone')(page);
      },
      press('No'),
    ],
    ['People', inTurn(press('More actions for Boathouse Café – Concept'), press('Share')), press('Back')],
    ['Teams', tab('Teams')],
  ],
};

const gates: Tour = {
  title: 'notices',
  begin: asMaya,
  // The notices come in order of how final they are. Only the first is closed; the required update
  // comes last, as no stop follows that would need the app behind it.
  stops: ({ control }) => {
    const announce =
      (version: string, isRequired: boolean): Step =>
      (page) => {
        // The two flags are opposites: `announce('3.15.9', false)` gives an optional update and no
        // forced one. Both platforms get the same entry, so the result doesn't depend on which one
        // the app reads.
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
    // Reloads only after the server has ended the session, so that the restarted app meets the
    // revoked one.
    const endSession: Step = (page) => control.post('expire', { email: maya, revoked: true }).then(() => page.reload());
    return [
      ['New version', inTurn(announce('3.15.9', false), sees('Yay! Our app update is here')), press('Close')],
      ['End of the session', inTurn(endSession, sees('Still with us?'))],
      ['Required update', inTurn(announce('3.16.0', true), sees('Update Required'))],
    ];
  },
};

/**
 * The tours themselves aren't exported, so a new one can't be reached from elsewhere until it is
 * added here.
 */
export const tours = [
  lists,
  viewer,
  tools,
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
  invitation,
  movedDocuments,
];
