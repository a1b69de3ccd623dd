/*
 * Tests `EditorBridge` without a web page: the function given to `connect` records what is sent,
 * and `receive` gets JSON text in place of the page's messages.
 */
import { EditorBridge } from './EditorBridge';

function connectedBridge() {
  const bridge = new EditorBridge();
  const sent: { command: string; given: unknown[]; key: string }[] = [];
  bridge.connect((text) => sent.push(JSON.parse(text)));
  // `index` is the position in `sent`, from which the answer takes its key.
  const answer = (index: number, data: unknown) =>
    bridge.receive(JSON.stringify({ type: 'answer', key: sent[index].key, data }));
  return { bridge, sent, answer };
}

it('returns the right response to each call, in whatever order responses arrive', async () => {
  const { bridge, answer } = connectedBridge();
  const first = bridge.call('getText', 0, 2);
  const second = bridge.call('getText', 2, 2);
  answer(1, 'cd');
  answer(0, 'ab');
  // The key was removed with its first answer, so this one is ignored.
  answer(0, 'late');
  expect(await Promise.all([first, second])).toEqual(['ab', 'cd']);
});

it('sends a loaded or reloaded page its text and the calls without a response', () => {
  const bridge = new EditorBridge();
  // No page is connected yet, so the command waits until the first load.
  void bridge.call('focus');
  const load = (html?: string) => {
    const commands: string[] = [];
    bridge.connect((text) => commands.push(JSON.parse(text).command), html);
    return commands;
  };
  expect(load()).toEqual(['focus']);
  // Keys count from 1, so this answers `focus`, which then isn't repeated.
  bridge.receive('{"type":"answer","key":1}');
  void bridge.call('getHtml');
  // `getHtml` stays unanswered and is repeated at each load. The pasted text isn't among the
  // waiting calls, so it is sent just once per load.
  expect(load('<p>Half a thought</p>')).toEqual(['dangerouslyPasteHTML', 'getHtml']);
  expect(load('<p>Half a thought</p>')).toEqual(['dangerouslyPasteHTML', 'getHtml']);
});

it('sends events to a listener until it unsubscribes', () => {
  const { bridge } = connectedBridge();
  const hear = jest.fn();
  const stop = bridge.on('html-change', hear);
  const tell = () => bridge.receive('{"type":"html-change","data":{"html":"<p>a</p>"}}');
  tell();
  stop();
  tell();
  expect(hear.mock.calls).toEqual([[{ html: '<p>a</p>' }]]);
});
