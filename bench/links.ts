import { DocumentSteps } from '../e2e/documentSteps';
import { maya } from '../e2e/people';
import { startAs } from '../e2e/signIn';
import { type Bench, spread } from './tools';

const ROUNDS = 10;
const name = 'Lisbon Itinerary';

/** The same document by its link in a new tab, and by a tap after a reload of home: the link shouldn't cost more. */
export const linksBench: Bench = async ({ openPage, control, report }) => {
  const page = await openPage();
  await startAs(page, maya, 'Maya Lindqvist');
  await new DocumentSteps(page).open(name);
  const asked = (await control.log()).findLast((entry) => entry.name === 'document')?.input;
  const { documentId } = asked as { documentId: string };

  const [byLink, byTap]: number[][] = [[], []];
  for (let round = 0; round < ROUNDS; round += 1) {
    const tab = await page.context().newPage();
    let started = performance.now();
    await tab.goto(`/viewer/${documentId}`, { waitUntil: 'commit' });
    await new DocumentSteps(tab).expectOpen();
    byLink.push(performance.now() - started);
    await tab.close();

    started = performance.now();
    await page.reload({ waitUntil: 'commit' });
    await new DocumentSteps(page).open(name);
    byTap.push(performance.now() - started);
  }
  await page.context().close();
  const sum = (times: number[]) => times.reduce((total, time) => total + time, 0);
  report('Links', {
    'link in a new tab to the first page, median': spread(byLink).median,
    'reload of home and a tap to the first page, median': spread(byTap).median,
    'the former / the latter': (sum(byLink) / sum(byTap)).toFixed(2),
  });
};
