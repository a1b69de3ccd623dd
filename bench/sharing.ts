/*
 * Times two tasks in the app and as plain requests: opening the share screen of a document with
 * many people, and moving many documents to a place that another person has open. Each part signs
 * in its own pages and request client, closes its pages and returns one formatted comparison. The
 * parts run one after the other on the same service, so neither disturbs the times of the other.
 */
import { button } from '../e2e/homeSteps';
import { clara, maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { signInAt } from '../local-service/testing/TestApp';
import { openWithDocuments } from './lists';
import { type Bench, compared, median, type Tools, timeOf } from './tools';

const INVITED = 300;
const MOVED = 100;
const ROUNDS = 5;

const SHARE = 'mutation ($input: ShareDocumentInput!) { shareDocument(input: $input) { statusCode } }';
const SHAREES = `query ($id: ID!) {
  getShareInviteByEmailList(documentId: $id) { sharees { _id email name avatarRemoteId role type teamName } }
  document(documentId: $id) { _id name roleOfDocument }
}`;
const MOVE = 'mutation ($input: MoveDocumentsInput!) { moveDocuments(input: $input) { statusCode } }';

/**
 * `between` brings the screen back to where `act` can start again. It isn't part of the measured
 * time, and it also runs after the last round.
 */
async function medianOf(act: () => Promise<unknown>, between: () => Promise<unknown> = async () => {}) {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    times.push(await timeOf(act));
    await between();
  }
  return median(times);
}

async function peopleOfDocument({ openPage, service }: Tools) {
  const app = await signInAt(service, maya);
  // The page below opens the menu of its first row that isn't a folder. That must be this
  // document, or the guests invited here wouldn't appear.
  const [{ _id: id }] = await app.ownDocuments();
  // Numbered from 0 to 299. The page later waits for number 0 as the sign that the list is shown.
  const emails = Array.from({ length: INVITED }, (_, index) => `guest.${index}@mailbox.example`);
  await app.get(SHARE, { input: { documentId: id, emails, role: 'VIEWER' } });
  const plain = await medianOf(() => app.get(SHAREES, { id }));

  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  const open = async () => {
    await button(page, 'Share').click();
    await page.getByText('guest.0@mailbox.example').waitFor();
  };
  const openMenu = () =>
    page
      .getByRole('button', { name: /^More actions for (?!folder)/ })
      .first()
      .click();
  // The menu is open before the first round and opened again between rounds, so the time starts at
  // the tap on Share.
  await openMenu();
  const shown = await medianOf(open, async () => {
    await button(page, 'Done').click();
    await openMenu();
  });
  await page.close();
  return compared(shown, plain);
}

async function movedDocuments(tools: Tools) {
  const { openPage, service, control } = tools;
  const { page, email } = await openWithDocuments(tools, MOVED);
  await control.post('member', { email, orgUrl: 'harbor-pine', role: 'member' });
  // The app learns about a new Zurava only when it starts.
  await page.reload();
  const other = await openPage();
  await startAs(other, clara, 'Harbor & Pine');
  await other.getByRole('tab', { name: 'Harbor & Pine' }).click();
  const app = await signInAt(service, email);
  // Read before the move, while the documents still belong to the user. The plain request needs
  // the same ids to send them back.
  const documentIds = (await app.ownDocuments(MOVED)).map(({ _id }) => _id);

  const rows = page.getByRole('button', { name: /• Archivist/ });
  // Holding the press for a second starts a selection, where a short click wouldn't.
  await rows.first().click({ delay: 1000 });
  await page.getByText('Select All').click();
  await button(page, 'Move').click();
  await button(page, 'Harbor & Pine').click();
  await button(page, 'ZURAVA').click();
  await button(page, 'Harbor & Pine').click();
  await button(page, 'Move').click();
  // Choosing the destination is left out. The time runs from the confirmation until the first
  // moved document appears on the other person's page, which isn't reloaded and so has to hear of
  // the move by itself.
  const shown = await timeOf(async () => {
    await page.getByRole('dialog', { name: 'Confirmation' }).getByRole('button', { name: 'Move' }).click();
    await other
      .getByRole('button', { name: /• Archivist/ })
      .first()
      .waitFor();
  });
  // Moves the same documents in the opposite direction, so both times are for 100 documents. This
  // works only after the app has moved them.
  const back = { documentIds, destinationId: app.id, destinationType: 'PERSONAL' };
  const plain = await timeOf(() => app.get(MOVE, { input: back }));
  await page.close();
  await other.close();
  return compared(shown, plain);
}

export const sharingBench: Bench = async (tools) => {
  const people = await peopleOfDocument(tools);
  const moved = await movedDocuments(tools);
  tools.report('Sharing, beside plain requests for the same', {
    [`share screen of ${INVITED} people, from the tap to the list`]: people,
    [`${MOVED} documents moved, from the press to the other screen`]: moved,
  });
};
