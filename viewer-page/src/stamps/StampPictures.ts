import { boxOf } from '../annotations/geometry';
import { isDrawnByEngine, type Mark, type MarkStore } from '../annotations/MarkStore';
import { isPictured } from '../annotations/markKinds';
import { childNamed, customData, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import { normalisePicture } from '../document/pictureFile';
import type { EngineClient } from '../engine/EngineClient';
import type { WrittenAnnotation } from '../engine/protocol';
import type { Notices } from '../Notices';
import { canvasOf } from '../pictures';
import { needsPicture, textPicture } from './textPicture';

/** Larger pictures make saved files heavy and look no better. */
const longestInFile = 1600;
/** While a file is written, everybody's changes wait. */
const longestFetch = 30_000;

const asAddress = (text: string) => {
  const trimmed = text.trim();
  if (!trimmed || /^(https?|data|blob):/i.test(trimmed)) return trimmed;
  return `data:image/${trimmed.startsWith('/9j/') ? 'jpeg' : 'png'};base64,${trimmed.replace(/\s+/g, '')}`;
};

const originOf = (address: string) => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase();

/** What stamps show: the picture in the mark, or the address that the app gave for its id. */
export class StampPictures {
  private addresses: Record<string, string> = {};
  /** Pictures that are at hand already, so that a new address doesn't make them flicker. */
  private readonly kept = new Map<string, string>();
  private readonly loading = new Set<string>();
  /** Stamps of other programs have their picture only in the file's own annotation. */
  private readonly taken = new Map<string, Promise<string | undefined>>();

  constructor(
    private readonly store: MarkStore,
    private readonly engine: EngineClient,
    private readonly bridge: AppBridge,
    private readonly notices: Notices,
  ) {
    // Whatever becomes of the mark, a deletion that is undone later included, it has its picture by then.
    store.watch(({ name, before, after }) => {
      const mark = after ?? (store.removedFromFile.has(name) ? before : undefined);
      if (mark?.inFile && (!after || !isDrawnByEngine(after))) void this.takeFromFile(mark);
    });
  }

  /** Nothing where the mark has a picture of its own, or the file none. */
  takeFromFile({ name, element, inFile, pageKey }: Mark): Promise<string | undefined> {
    const known = this.taken.get(name);
    if (known) return known;
    if (!isPictured(element) || !inFile || pageKey === undefined || this.source(element).address) {
      return Promise.resolve(undefined);
    }
    const taking = this.engine.drawAnnotation(pageKey, name, boxOf(inFile)).then(
      (drawing) => {
        const address = drawing && canvasOf(drawing).toDataURL();
        if (address) this.keep(name, address);
        return address;
      },
      () => undefined,
    );
    this.taken.set(name, taking);
    return taking;
  }

  /** Another file is open. */
  clear() {
    this.taken.clear();
    this.kept.clear();
    this.loading.clear();
  }

  source(element: XfdfElement) {
    const { name } = element.attributes;
    const { remoteId } = customData(element);
    const remote = typeof remoteId === 'string' ? this.addresses[remoteId] : undefined;
    const own = asAddress(textOf(childNamed(element, 'imagedata')));
    const address = this.kept.get(name) ?? remote ?? (this.isOurs(own) ? own : undefined);
    return { address: address || undefined, isLoading: this.loading.has(name) };
  }

  /** Whoever writes another address into a stamp would hear of everybody who reads the document. */
  private isOurs(address: string) {
    if (!/^https?:/i.test(address)) return true;
    // The document's own address leads to the service's storage, as those of its pictures do.
    const known = [this.bridge.properties.value.document ?? '', ...Object.values(this.addresses)];
    return known.some((other) => originOf(other) === originOf(address));
  }

  /** Addresses are signed anew at every refresh. */
  setAddresses(addresses: Record<string, string>) {
    this.addresses = { ...this.addresses, ...addresses };
    for (const { name, element } of this.store.all()) {
      const { remoteId } = customData(element);
      if (element.name === 'stamp' && typeof remoteId === 'string' && addresses[remoteId]) this.store.renew(name);
    }
  }

  keep(name: string, address: string) {
    this.kept.set(name, address);
    this.store.renew(name);
  }

  setLoading(name: string, isLoading: boolean) {
    if (isLoading) this.loading.add(name);
    else this.loading.delete(name);
    this.store.renew(name);
  }

  /** The picture to write into a saved file; texts that the engine can't write become one too. */
  async forFile(mark: Mark): Promise<WrittenAnnotation['picture']> {
    const { element } = mark;
    if (!isPictured(element)) {
      return element.name === 'freetext' && needsPicture(element) ? textPicture(element) : undefined;
    }
    await this.takeFromFile(mark);
    const { address } = this.source(element);
    if (!address) return undefined;
    try {
      const response = await fetch(address, { signal: AbortSignal.timeout(longestFetch) });
      if (!response.ok) throw new Error(`Picture answered ${response.status}`);
      return await normalisePicture(await response.blob(), longestInFile);
    } catch {
      // The stamp stays in the file with all it needs to show its picture again here.
      this.notices.show('A picture could not be fetched and is missing in the saved file');
      return undefined;
    }
  }
}
