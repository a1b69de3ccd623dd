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

it.each([
  [
    'a value',
    { onDocumentLoaded: 1 },
    ['onDocumentLoaded', 'onLoadComplete'],
    [
      ['onDocumentLoaded', 1],
      ['onLoadComplete', 1],
    ],
  ],
  ['the first name only', { onPageChanged: true, onDocumentLoaded: 1 }, ['onPageChanged'], []],
  [
    'listed fields, and which pages they mean',
    { onToolChanged: true, tool: 'a', other: 1, pageRevision: 7 },
    ['onToolChanged'],
    [['onToolChanged', { tool: 'a', pageRevision: 7 }]],
  ],
  ['no argument', { onSharePressed: true }, ['onSharePressed'], [['onSharePressed']]],
  ['the zoom as scale', { onZoomChanged: true, zoom: 2 }, ['onScaleChanged'], [['onScaleChanged', { scale: 2 }]]],
  ['an error that somebody hears', { onDocumentError: 'no' }, ['onError'], [['onError', 'no']]],
  ['an error that nobody hears', { onDocumentError: 'no' }, [], [['alert', 'no']]],
  ['an empty error', { onDocumentError: '' }, ['onError'], []],
  ['an unknown event', { onNothing: true }, ['onNothing'], []],
])('passes %s', (_case, event, names, calls) => {
  expect(heard(event, names)).toEqual(calls);
});
