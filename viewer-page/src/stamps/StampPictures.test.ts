/*
 * States what `StampPictures.source` is expected to return for a stamp, with a real mark store and
 * `fetch` replaced by a spy. The first group is about addresses on foreign servers, the second
 * about content whose declared type may not match its bytes.
 */
import { MarkStore } from '../annotations/MarkStore';
import { makeElement, withCustomData } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import type { PageFacts } from '../engine/protocol';
import { Notices } from '../Notices';
import { Signal } from '../Signal';
import { StampPictures } from './StampPictures';

/**
 * `latin1` writes `\x89` as the single byte that a PNG signature begins with. What follows the
 * signature is filler.
 */
const png = Buffer.from('\x89PNG\r\n\x1a\n and so on', 'latin1');
const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>');

const stamp = (picture: string) => makeElement('stamp', { name: 's' }, makeElement('imagedata', {}, picture));

/**
 * The bridge offers only the document's address, and the engine is an empty object, so these tests
 * can't use anything else of either.
 */
function start(document = 'file:///device/lease.pdf') {
  const store = new MarkStore(new Signal<PageFacts[]>([]));
  const bridge = { properties: { value: { document } } } as unknown as AppBridge;
  return { store, pictures: new StampPictures(store, {} as EngineClient, bridge, new Notices()) };
}

/**
 * Builds a new `Response` for each call, because a response body can be read only once.
 */
const answer = (bytes: Buffer, type: string) =>
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => new Response(new Blob([new Uint8Array(bytes)], { type })));

// Puts the real `fetch` back, so that neither the answer nor the counted calls reach the next
// test.
afterEach(() => jest.restoreAllMocks());

it.each(['https://other.example/x.png', 'https:other.example/x.png', 'http:\\\\other.example\\x.png'])(
  'a stamp calls no foreign server: %s',
  (address) => {
    const fetched = answer(png, 'image/png');
    // Passing `undefined` selects the default parameter, so the first round has a local document
    // and the second one from a web server.
    for (const document of [undefined, 'https://storage.example/lease.pdf']) {
      expect(start(document).pictures.source(stamp(address)).address).toBeUndefined();
    }
    expect(fetched).not.toHaveBeenCalled();
  },
);

it.each([
  ['a picture under a wrong type', png, 'image/svg+xml', true],
  ['a drawing', drawing, 'image/svg+xml', false],
  ['a drawing that claims to be a picture', drawing, 'image/png', false],
])('%s is shown only by what it is, in the mark and in storage', async (_what, bytes, type, isShown) => {
  const { store, pictures } = start();
  const inside = pictures.source(stamp(`data:${type};base64,${bytes.toString('base64')}`));
  // `?? false` turns a missing address into a plain boolean, which `toBe` can compare with
  // `isShown`.
  expect(inside.address?.startsWith('data:image/png;base64,') ?? false).toBe(isShown);

  // The same bytes and type now come from storage, through the id that the stamp carries instead
  // of a picture.
  answer(bytes, type);
  pictures.setAddresses({ id: 'https://storage.example/id' });
  const stored = withCustomData(makeElement('stamp', { name: 's' }), { remoteId: 'id' });
  store.put(stored);
  // Created after `put`, so that it waits for a later change of the store and not for the
  // insertion.
  const isSettled = new Promise<void>((resolve) => {
    store.watch(() => resolve());
  });
  expect(pictures.source(stored)).toEqual({ address: undefined, isLoading: true });
  await isSettled;
  expect(pictures.source(stored)).toEqual({
    address: isShown ? expect.stringMatching(/^blob:/) : undefined,
    isLoading: false,
  });
});
