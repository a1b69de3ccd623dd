import { AnnotationStore } from '../annotations/AnnotationStore';
import { makeElement, withCustomData } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import type { PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { Toasts } from '../Toasts';
import { StampImages } from './StampImages';

const png = Buffer.from('\x89PNG\r\n\x1a\n and so on', 'latin1');
const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>');

const stamp = (picture: string) => makeElement('stamp', { name: 's' }, makeElement('imagedata', {}, picture));

function start(document = 'file:///device/lease.pdf', stored = png) {
  const store = new AnnotationStore(new Signal<PageInfo[]>([]));
  const request = jest.fn(async () => new Uint8Array(stored).buffer);
  const bridge = { properties: { value: { document } }, request } as unknown as AppBridge;
  return { store, request, stampImages: new StampImages(store, {} as EngineClient, bridge, new Toasts()) };
}

it.each(['https://other.example/x.png', 'https:other.example/x.png', 'http:\\\\other.example\\x.png'])(
  'a stamp calls no foreign server: %s',
  (address) => {
    for (const document of [undefined, 'https://storage.example/lease.pdf']) {
      const { stampImages, request } = start(document);
      expect(stampImages.source(stamp(address)).address).toBeUndefined();
      expect(request).not.toHaveBeenCalled();
    }
  },
);

it.each([
  ['a picture under a wrong type', png, 'image/svg+xml', true],
  ['a drawing', drawing, 'image/svg+xml', false],
  ['a drawing that claims to be a picture', drawing, 'image/png', false],
])('%s is shown only by what it is, in the mark and in storage', async (_what, bytes, type, isShown) => {
  const { store, stampImages } = start(undefined, bytes);
  const inside = stampImages.source(stamp(`data:${type};base64,${bytes.toString('base64')}`));
  expect(inside.address?.startsWith('data:image/png;base64,') ?? false).toBe(isShown);

  stampImages.setAddresses({ id: 'https://storage.example/id' });
  const stored = withCustomData(makeElement('stamp', { name: 's' }), { remoteId: 'id' });
  store.put(stored);
  const isSettled = new Promise<void>((resolve) => {
    store.watch(() => resolve());
  });
  expect(stampImages.source(stored)).toEqual({ address: undefined, isLoading: true });
  await isSettled;
  expect(stampImages.source(stored)).toEqual({
    address: isShown ? expect.stringMatching(/^blob:/) : undefined,
    isLoading: false,
  });
});
