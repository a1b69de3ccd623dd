/*
 * Tests which image URL `StampImages.source` hands out, using a real annotation store and a fake
 * bridge that answers each download with fixed bytes. One group covers stamps that point to a
 * foreign server; the other covers image content, both embedded and downloaded.
 */
import { AnnotationStore } from '../annotations/AnnotationStore';
import { makeElement, withCustomData } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { Toasts } from '../Toasts';
import { StampImages } from './StampImages';

/**
 * Only the signature at the start is real. `latin1` keeps `\x89` as one byte, where UTF-8 would
 * write two and break the signature.
 */
const png = Buffer.from('\x89PNG\r\n\x1a\n and so on', 'latin1');
const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>');

const stamp = (picture: string) => makeElement('stamp', { name: 's' }, makeElement('imagedata', {}, picture));

function start(document = 'file:///device/lease.pdf', stored = png) {
  const store = new AnnotationStore(new Signal<PageInfo[]>([]));
  // Copies the bytes, because the `buffer` of a small Buffer can be a larger pool shared with
  // other data.
  const request = jest.fn(async () => new Uint8Array(stored).buffer);
  const bridge = { properties: { value: { document } }, request } as unknown as AppBridge;
  return { store, request, stampImages: new StampImages(store, {} as EngineClient, bridge, new Toasts()) };
}

it.each(['https://other.example/x.png', 'https:other.example/x.png', 'http:\\\\other.example\\x.png'])(
  'does not load a stamp image from another server: %s',
  (url) => {
    // `undefined` selects the default parameter, a local file without a web origin. The other
    // document has a web origin, but not that of the stamp.
    for (const document of [undefined, 'https://storage.example/lease.pdf']) {
      const { stampImages, request } = start(document);
      expect(stampImages.source(stamp(url)).url).toBeUndefined();
      expect(request).not.toHaveBeenCalled();
    }
  },
);

it.each([
  ['an image with a wrong type', png, 'image/svg+xml', 40, true],
  ['an SVG image', drawing, 'image/svg+xml', 40, false],
  ['an SVG image with another type', drawing, 'image/png', 40, false],
  ['an image that takes seconds to render', png, 'image/png', 16_000, false],
])(
  'shows a stamp image only if its content is safe and small enough: %s',
  async (_what, bytes, type, side, isShown) => {
    // Stands in for decoding. Setting `src` calls `onload` in a microtask, so a handler assigned
    // just after `src` is still called.
    const load = function (this: { onload(): void }) {
      queueMicrotask(() => this.onload());
    };
    const image = Object.defineProperty({ naturalWidth: side, naturalHeight: side }, 'src', { set: load });
    Object.assign(globalThis, { Image: jest.fn(() => image) });

    const { store, stampImages } = start(undefined, bytes);
    stampImages.setSignedUrls({ id: 'https://storage.example/id' });
    const embedded = stamp(`data:${type};base64,${bytes.toString('base64')}`);
    const stored = withCustomData(makeElement('stamp', { name: 's' }), { remoteId: 'id' });
    for (const element of [embedded, stored]) {
      store.put(element);
      // Watch after `put` but before `source`, which starts the load, so that the promise waits
      // for the end of that load.
      const isSettled = new Promise<void>((resolve) => {
        store.watch(() => resolve());
      });
      // An embedded SVG is refused at once without loading. Waiting for a store change would then
      // never end.
      if (stampImages.source(element).isLoading) await isSettled;
      expect(stampImages.source(element)).toEqual({
        url: isShown ? expect.stringMatching(/^blob:/) : undefined,
        isLoading: false,
      });
    }
  },
);
