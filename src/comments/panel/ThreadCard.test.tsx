/*
 * Sends a hundred generated annotations with extreme or malformed values through the store and
 * renders a card for each thread that results. The values come from a seeded generator, so each
 * run sees the same input. The checks cover completeness and the processor time spent on parsing
 * and rendering together.
 */
import { render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { startFeature } from '../../../jest/featureStore';
import { ThreadCard } from './ThreadCard';

/** Returns the same numbers in every run, so that failures are reproducible. */
function createRandom(seed: number) {
  let state = seed;
  return (below: number) => {
    // The product stays below 2^53, so the arithmetic is exact. The seed must not be 0, or the
    // state would remain 0. Seed 7 gives 7 * 48271 = 337897 first, and random(3) then returns 1.
    state = (state * 48271) % 2147483647;
    return state % below;
  };
}

/**
 * Escapes a value so that the generated XML stays well formed and the value arrives as data: '<'
 * becomes '&#60;'.
 */
const toXml = (text: string) => text.replace(/[&<"]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * The long repetitions reveal parsing whose time grows faster than its input. The others imitate
 * odd numbers, prototype keys, state names and nested JSON.
 */
const absurd = [
  '',
  ' '.repeat(10_000),
  '<'.repeat(10_000),
  '@'.repeat(10_000),
  '<p>a</p>'.repeat(2000),
  '&lt;p'.repeat(2000),
  '-1',
  '1e999',
  'NaN',
  '__proto__',
  'constructor',
  'Comment',
  'Completed',
  'Marked',
  'D:99999999999999Z',
  '\u{1F600}\u202E\uFEFF',
  '{"styledComment":{"a":[]},"trn-annot-preview":5}',
  '[[["styledComment"]]]',
  'null',
];
const attributes = 'page title subject date color state statemodel flags inreplyto rect icon'.split(' ');

test('shows annotations of every type, whatever they contain, without delay', async () => {
  const store = await startFeature();
  const random = createRandom(7);
  const pick = () => toXml(absurd[random(absurd.length)]);
  const annotations = Array.from({ length: 100 }, (_, index) => {
    const kind = Object.values(AnnotationNodeName)[index % Object.keys(AnnotationNodeName).length];
    // Keeps an attribute when the draw from 0, 1 and 2 isn't 0, so about a third are missing from
    // each element.
    const given = attributes.filter(() => random(3) > 0).map((name) => `${name}="${pick()}"`);
    const content = `<contents>${pick()}</contents><trn-custom-data bytes="${pick()}"/>`;
    const element = `<${kind} name="${index}" ${given.join(' ')}>${content}</${kind}>`;
    return { annotationId: String(index), xfdf: `<xfdf><add>${element}</add></xfdf>` };
  });
  // Measured from here, so that building the input doesn't count.
  const start = process.cpuUsage();
  store.dispatch(mergeCommentsObject({ annotations }));
  const { commentsObject, normalAnnotationsObject } = store.getState().viewer;
  const threads = [...Object.values(commentsObject), ...Object.values(normalAnnotationsObject)];
  render(
    <Provider store={store}>
      {threads.map((thread) => (
        <ThreadCard key={thread.annotationId} thread={thread} onPress={() => {}} />
      ))}
    </Provider>,
  );
  expect(screen.getAllByRole('button')).toHaveLength(threads.length);
  // Without this, the test would also pass if the store dropped nearly all annotations.
  expect(threads.length).toBeGreaterThan(25);
  // The unit is microseconds, so the limit is five seconds. Processor time depends less on other
  // load on the machine than elapsed time does.
  expect(process.cpuUsage(start).user).toBeLessThan(5_000_000);
});
