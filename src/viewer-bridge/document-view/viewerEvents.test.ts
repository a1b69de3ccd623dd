/*
 * Checks how `dispatchViewerEvent` picks an event, builds its arguments and chooses the callbacks.
 * `heard` records every callback call and alert in one list, so the cases also fix the order of
 * calls.
 */
import { dispatchViewerEvent } from './viewerEvents';

const heard = (event: object, names: string[]) => {
  const calls: unknown[][] = [];
  const callbacks = Object.fromEntries(
    names.map((name) => [name, (...given: unknown[]) => calls.push([name, ...given])]),
  );
  const showError = (text: string) => calls.push(['alert', text]);
  dispatchViewerEvent(event, callbacks, showError);
  return calls;
};

// Each case gives a title, the message, the names of the callbacks that are set, and the expected
// calls.
it.each([
  [
    'a value to all its callbacks',
    { onDocumentLoaded: 1 },
    ['onDocumentLoaded', 'onLoadComplete'],
    [
      ['onDocumentLoaded', 1],
      ['onLoadComplete', 1],
    ],
  ],
  ['only the first event of a message', { onPageChanged: true, onDocumentLoaded: 1 }, ['onPageChanged'], []],
  [
    'only the known fields and the page revision',
    { onToolChanged: true, tool: 'a', other: 1, pageRevision: 7 },
    ['onToolChanged'],
    [['onToolChanged', { tool: 'a', pageRevision: 7 }]],
  ],
  ['an event without arguments', { onSharePressed: true }, ['onSharePressed'], [['onSharePressed']]],
  ['the zoom as scale', { onZoomChanged: true, zoom: 2 }, ['onScaleChanged'], [['onScaleChanged', { scale: 2 }]]],
  ['an error to its callback', { onDocumentError: 'no' }, ['onError'], [['onError', 'no']]],
  ['an error without a callback as an alert', { onDocumentError: 'no' }, [], [['alert', 'no']]],
  ['no empty error', { onDocumentError: '' }, ['onError'], []],
  ['no unknown event', { onNothing: true }, ['onNothing'], []],
])('dispatches %s', (_case, event, names, calls) => {
  // `toEqual` ignores undefined properties. The `onToolChanged` case therefore passes although
  // `previousTool` is also a key of the argument, with the value undefined.
  expect(heard(event, names)).toEqual(calls);
});
