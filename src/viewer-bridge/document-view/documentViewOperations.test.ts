/*
 * Runs the operations from `createDocumentViewOperations` against a fake viewer and checks what
 * reaches the page, what comes back and how often the app is told about imports. `mount` builds
 * both and returns the list in which the fake records its calls. The platform is mocked through
 * the shared `facts`, which is reset before each test so that an iOS case can't affect the next
 * one.
 */
import { createDocumentViewOperations, type ImportCallbacks } from './documentViewOperations';

const facts = { isIOS: false };
jest.mock('@/platform/platformInfo', () => ({
  // A getter instead of a plain value, because the module under test is loaded once and tests
  // change `facts.isIOS` later. With a fixed value, the iOS cases would still run as Android.
  get isIOS() {
    return facts.isIOS;
  },
}));

function mount(callbacks: ImportCallbacks = {}, isMounted = true) {
  const calls: unknown[][] = [];
  const call = async (...given: unknown[]) => {
    calls.push(given);
    // The reply depends only on the operation's name. Together with the measured position (10,
    // 20), a bottom of 50 becomes 70, and a frame at (1, 2) moves to (11, 22).
    return given[0] === 'getMoreButtonFrame' ? { x: 1, y: 2, width: 3, height: 4 } : 50;
  };
  const viewer = { call, measure: async () => ({ x: 10, y: 20 }) };
  return {
    calls,
    operations: createDocumentViewOperations(
      () => (isMounted ? viewer : undefined),
      () => callbacks,
    ),
  };
}

beforeEach(() => {
  facts.isIOS = false;
});

it('resolves all operations at once if no viewer is mounted', async () => {
  const { calls, operations } = mount({}, false);
  const frame = { x: 0, y: 0, width: 0, height: 0 };
  expect(await operations.getPageCount()).toBeUndefined();
  expect(await operations.getTopToolbarBottomY()).toBe(0);
  expect(await operations.getMoreButtonFrame()).toEqual(frame);
  expect(calls).toEqual([]);
});

it('translates operations to the names that the page knows', async () => {
  const { calls, operations } = mount();
  await operations.saveSignatureAndroid({ a: 'b' });
  await operations.setStampImageAsLoadingConvenient('a', 1);
  await operations.getAnnotationsOnPage(2);
  expect(calls).toEqual([
    ['saveSignature', { a: 'b' }],
    ['setStampImageAsLoading', 'a', 1, 'loading-placeholder', '#F2F2F7'],
    ['getAnnotationListOnPage', 2],
  ]);
});

it('warns in development if the page does not support an operation', async () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  // A missing viewer can play the part of a page without these operations, because both make the
  // call resolve to undefined.
  const { operations } = mount({}, false);
  expect(await operations.gotoNextPage()).toBeUndefined();
  expect(await operations.isAnnotationIdSelectable('a')).toBe(false);
  expect(warn.mock.calls).toEqual([
    ["The viewer page doesn't support gotoNextPage."],
    ["The viewer page doesn't support isAnnotationIdSelectable."],
  ]);
});

it('adds the position of the page in the window to returned positions', async () => {
  const { operations } = mount();
  expect(await operations.getTopToolbarBottomY()).toBe(70);
  expect(await operations.getMoreButtonFrame()).toEqual({ x: 11, y: 22, width: 3, height: 4 });
});

// `told` is how often `onDidImportAnnotations` must run. Of the three imports, two count on iOS,
// as the empty command is dropped. On Android only the first one reaches the page, untransformed
// and without the two extra arguments, and neither callback runs.
it.each([
  ['Android', false, [['importAnnotationCommand', ['a'], false]], 0],
  [
    'iOS',
    true,
    [
      ['importAnnotationCommand', ['changed'], false, true, false],
      ['importSingleUndoableAnnotationCommand', 'changed'],
    ],
    2,
  ],
])('imports annotations on %s', async (_road, isIOS, expected, told) => {
  facts.isIOS = isIOS;
  const onDidImportAnnotations = jest.fn();
  const { calls, operations } = mount({
    transformXfdfCommandsBeforeImport: async () => ['changed'],
    onDidImportAnnotations,
  });
  await operations.importAnnotationCommand(['a']);
  await operations.importSingleUndoableAnnotationCommand('a');
  await operations.importSingleUndoableAnnotationCommand('');
  expect(calls).toEqual(expected);
  expect(onDidImportAnnotations).toHaveBeenCalledTimes(told);
});

it('imports commands unchanged if their transformation fails', async () => {
  facts.isIOS = true;
  const { calls, operations } = mount({
    transformXfdfCommandsBeforeImport: async () => {
      throw new Error('no');
    },
  });
  await operations.importAnnotationCommand(['a'], true);
  expect(calls).toEqual([['importAnnotationCommand', ['a'], true, true, false]]);
});
