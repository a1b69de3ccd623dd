/*
 * Runs a `PageConnection` and both sides of a text channel without a web view. The tests play the
 * page: they pass in its messages by hand and compare what the connection sends, reports as events
 * or returns from calls. Incoming messages go through a queue of promises, so pending promises are
 * flushed before the outcome is checked. The last test joins connection and channel, to follow a
 * failed file read through both.
 */
import type { FromPage, ToPage } from '@/viewer-bridge/document-view/messages';
import { flushPromises } from '../../../jest/waiting';
import { ChunkedBytes } from '../files/ChunkedBytes';
import { fileStore } from '../files/fileStore';
import { PageConnection, PageEndedError } from './pageConnection';
import { createTextChannel, findBuffers } from './pageTextChannel';

/**
 * `sent` is the page's inbox. `say` delivers one message from the page and waits until the queue
 * has handled it.
 */
function connect(services = {}) {
  const events: object[] = [];
  const sent: ToPage[] = [];
  const connection = new PageConnection((event) => events.push(event), services);
  const say = async (message: FromPage) => {
    connection.receive(message, (answer) => sent.push(answer));
    await flushPromises();
  };
  return { connection, events, sent, say };
}

it('queues calls until the page is ready, and returns each its own result', async () => {
  const { connection, sent, say } = connect();
  const count = connection.call('getPageCount');
  const refused = expect(connection.call('applyRedaction')).rejects.toThrow('no');
  connection.setProperties({ document: 'a' });
  expect(sent).toEqual([]);
  await say({ type: 'ready' });
  expect(sent.map(({ type }) => type)).toEqual(['start', 'clock', 'penMode', 'properties', 'call', 'call']);
  // Call 2 is answered before call 1, so the results can be matched by `callId` but not by order.
  await say({ type: 'result', callId: 2, error: 'no' });
  await say({ type: 'result', callId: 1, value: 3 });
  expect(await count).toBe(3);
  await refused;
});

it('rejects pending calls when the system ends the page, and ends them without a result when the app closes it', async () => {
  const { connection, say } = connect();
  await say({ type: 'ready' });
  const lost = expect(connection.call('applyRedaction')).rejects.toThrow(PageEndedError);
  // A second `ready` on the same connection means that a new page has replaced the one that got
  // the call.
  await say({ type: 'ready' });
  await lost;
  const saving = connection.call('saveDocument');
  connection.close();
  expect(await saving).toBeUndefined();
});

it('saves files from the page, and passes on their paths in order', async () => {
  const write = jest.spyOn(fileStore, 'write').mockResolvedValue();
  const { events, say } = connect();
  const file = { kind: 'file' as const, name: '../a.png', mimeType: 'image/png', bytes: new ArrayBuffer(2) };
  // Not awaited, so the next event arrives before this file has been written.
  void say({ type: 'event', event: { onAddNewSignature: true, onSignatureChangeValue: file } });
  await say({ type: 'event', event: { onSharePressed: true } });
  const path = write.mock.calls[0][0];
  expect(path).toMatch(/viewer-page\/[^/]+\/\.\._a\.png$/);
  expect(events).toEqual([{ onAddNewSignature: true, onSignatureChangeValue: path }, { onSharePressed: true }]);
});

it('responds to requests from the page', async () => {
  const { sent, say } = connect({ readFile: async () => 'bytes' });
  await say({ type: 'ready' });
  sent.length = 0;
  await say({ type: 'request', requestId: 1, service: 'readFile', arguments: ['a'] });
  // `copyText` isn't among the services given above, so the page gets an error instead of waiting
  // forever.
  await say({ type: 'request', requestId: 2, service: 'copyText', arguments: ['a'] });
  expect(sent).toEqual([
    { type: 'answer', requestId: 1, value: 'bytes' },
    { type: 'answer', requestId: 2, error: expect.any(String) },
  ]);
});

it('sends buffers of any size as text, one piece at a time', async () => {
  // Chunks hold 786,432 bytes, so this buffer takes three. That size is a multiple of 256 but not
  // of 251: the second chunk starts with the value 49, so a chunk written to the wrong place would
  // show.
  const bytes = Uint8Array.from({ length: 2_000_000 }, (_, index) => index % 251);
  const message = { type: 'result', value: { bytes: bytes.buffer, name: 'a' }, more: [new ArrayBuffer(0)] };
  const received: (typeof message)[] = [];
  const onWay: string[] = [];
  const page = createTextChannel(
    (text) => app.receiveText(text),
    (whole) => received.push(whole as typeof message),
  );
  const app = createTextChannel((text) => onWay.push(text), jest.fn());
  app.post(message);
  const read = async (start: number, length: number) => Buffer.from(bytes).toString('base64', start, start + length);
  app.post({ type: 'next', value: { bytes: new ChunkedBytes(bytes.length, read) } });
  for (await flushPromises(); onWay.length > 0; await flushPromises()) {
    // Texts stay in `onWay` until the loop hands them over, so a second chunk sent before the
    // first was confirmed would be counted here.
    expect(onWay.filter((text) => text.includes('"piece"')).length).toBeLessThan(2);
    for (const text of onWay.splice(0)) page.receiveText(text);
  }
  expect(received).toHaveLength(2);
  for (const { value } of received) expect(Buffer.from(value.bytes).equals(Buffer.from(bytes))).toBe(true);
  // An empty buffer still sends one chunk, of size 0. Without it, its placeholder would have
  // nothing to point to.
  expect(received[0].more[0].byteLength).toBe(0);
  expect(findBuffers(message)).toHaveLength(2);
});

it('rejects only the call with an unreadable file, and delivers the next one', async () => {
  const received: unknown[] = [];
  const page = createTextChannel(
    (text) => app.receiveText(text),
    (message) => received.push(message),
  );
  const app = createTextChannel((text) => page.receiveText(text), jest.fn());
  // Needs two chunks: the first read succeeds, and the one at 786,432 fails when the page already
  // holds part of the file.
  const lost = new ChunkedBytes(1_000_000, async (start) => {
    if (start > 0) throw new Error('No such file');
    return 'AAAA';
  });
  const connection = new PageConnection(() => {}, { readFile: async () => lost as unknown as ArrayBuffer });
  connection.receive({ type: 'ready' }, app.post);
  await flushPromises();
  received.length = 0;
  const refused = expect(connection.call('inspectFile', lost as never, '', 1)).rejects.toThrow('No such file');
  connection.receive({ type: 'request', requestId: 1, service: 'readFile', arguments: ['a'] }, app.post);
  const bytes = new Uint8Array([1, 2, 3]).buffer;
  void connection.call('repairFile', bytes);
  await refused;
  await flushPromises();
  // The repair was queued before the answer with the lost file, so it arrives first. The message
  // of call 1 is never sent.
  expect(received).toEqual([
    { type: 'call', callId: 2, operation: 'repairFile', arguments: [bytes] },
    { type: 'answer', requestId: 1, error: 'Error: No such file' },
  ]);
});
