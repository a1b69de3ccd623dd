import { type Annotation, type AnnotationStore, isDrawnByEngine } from '../annotations/AnnotationStore';
import { isImageOnly, kindOf } from '../annotations/annotationKinds';
import { boxOf } from '../annotations/geometry';
import { canKeepAppearance } from '../annotations/pdfAppearance';
import { childNamed, customData, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import { isImage, normalizeImage, toImageBlob } from '../document/imageFile';
import type { EngineClient } from '../engine/EngineClient';
import type { WrittenAnnotation } from '../engine/protocol';
import { canvasOf } from '../images';
import { ownValue } from '../ownValue';
import type { Toasts } from '../Toasts';
import { needsTextImage, renderTextImage } from './renderTextImage';

/** Larger pictures make saved files heavy and look no better. */
const maxSidePixelsInFile = 1600;
/** While a file is written, everybody's changes wait. */
const fetchTimeoutMilliseconds = 30_000;

/** Read as browsers read it: "https:host" leads to a host, too. Nothing for what lies on the device or is no address. */
function webAddress(text: string): URL | undefined {
  // Asked at every drawing, also of pictures that are a long text themselves.
  if (!/^\s*https?:/i.test(text)) return undefined;
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/** The picture inside a command, whatever type it claims. */
function embeddedImage(text: string): string | undefined {
  const data = text
    .trim()
    .replace(/^data:[^,]*;\s*base64\s*,/i, '')
    .replace(/\s+/g, '');
  try {
    const head = Uint8Array.from(atob(data.slice(0, 24)), (letter) => letter.charCodeAt(0));
    if (!isImage(head.buffer)) return undefined;
  } catch {
    return undefined;
  }
  return `data:image/${data.startsWith('/9j/') ? 'jpeg' : 'png'};base64,${data}`;
}

interface FetchedImage {
  from: string;
  file: Promise<Blob>;
  shown?: string;
  hasFailed?: boolean;
}

/** What stamps show: the picture in the mark, or the address that the app gave for its id. */
export class StampImages {
  private addresses: Record<string, string> = {};
  /** Pictures that are at hand already, so that a new address doesn't make them flicker. */
  private readonly kept = new Map<string, string>();
  private readonly loading = new Set<string>();
  /** By the picture's id, or its address where it has none. */
  private readonly fetched = new Map<string, FetchedImage>();
  /** Stamps of other programs have their picture only in the file's own annotation. */
  private readonly fileRenderings = new Map<string, Promise<string | undefined>>();

  constructor(
    private readonly store: AnnotationStore,
    private readonly engine: EngineClient,
    private readonly bridge: AppBridge,
    private readonly toasts: Toasts,
  ) {
    // Whatever becomes of the mark, a deletion that is undone later included, it has its picture by then.
    store.watch(({ name, before, after }) => {
      const mark = after ?? (store.removedFromFile.has(name) ? before : undefined);
      if (mark && isImageOnly(mark.element) && (!after || !isDrawnByEngine(after))) void this.renderFromFile(mark);
    });
  }

  /** Nothing where the mark has a picture of its own, or the file none. */
  renderFromFile({ name, element, inFile, pageKeyInFile: pageKey }: Annotation): Promise<string | undefined> {
    const known = this.fileRenderings.get(name);
    if (known) return known;
    if (!inFile || pageKey === undefined || this.hasOwnImage(element)) {
      return Promise.resolve(undefined);
    }
    const taking = this.engine.renderAnnotation(pageKey, name, boxOf(inFile)).then(
      (drawing) => {
        const address = drawing && canvasOf(drawing).toDataURL();
        if (address) this.keep(name, address);
        return address;
      },
      () => undefined,
    );
    this.fileRenderings.set(name, taking);
    return taking;
  }

  /** Another file is open. */
  clear() {
    this.fileRenderings.clear();
    this.kept.clear();
    this.loading.clear();
    for (const { shown } of this.fetched.values()) if (shown) URL.revokeObjectURL(shown);
    this.fetched.clear();
  }

  source(element: XfdfElement) {
    const { name } = element.attributes;
    const isLoading = this.loading.has(name);
    const remote = this.remoteOf(element);
    const kept = isImageOnly(element) ? this.kept.get(name) : undefined;
    const inside = kept ?? (remote ? undefined : embeddedImage(textOf(childNamed(element, 'imagedata'))));
    if (inside || !remote) return { address: inside, isLoading };
    const { shown, hasFailed } = this.fetch(remote);
    return { address: shown, isLoading: isLoading || (!shown && !hasFailed) };
  }

  /** Another program's own picture of a mark that was only moved. */
  foreignAppearance(element: XfdfElement): string | undefined {
    const mark = this.store.get(element.attributes.name);
    if (!mark?.hasForeignAppearance || isImageOnly(element) || element.name === 'text' || kindOf(element)?.isFixed)
      return undefined;
    if (!canKeepAppearance(element, mark)) return undefined;
    void this.renderFromFile(mark);
    return this.kept.get(mark.name);
  }

  private hasOwnImage(element: XfdfElement) {
    return Boolean(this.remoteOf(element) ?? this.source(element).address);
  }

  /** Where the picture lies, if not in the mark itself. */
  private remoteOf(element: XfdfElement): { id: string; address: string } | undefined {
    const { remoteId } = customData(element);
    const signed = typeof remoteId === 'string' ? ownValue(this.addresses, remoteId) : undefined;
    const own = this.ownAddress(textOf(childNamed(element, 'imagedata')));
    // What is at hand already doesn't flicker.
    const isAtHand = own && this.fetched.get(own)?.shown;
    if (signed && !isAtHand) return { id: String(remoteId), address: signed };
    return own ? { id: own, address: own } : undefined;
  }

  /** Whoever writes another address into a stamp would hear of everybody who reads the document. */
  private ownAddress(text: string): string | undefined {
    const address = webAddress(text);
    if (!address) return undefined;
    // The document's own address leads to the service's storage, as those of its pictures do.
    const isOurs = (other: string | undefined) => webAddress(other ?? '')?.origin === address.origin;
    const { document } = this.bridge.properties.value;
    return isOurs(document) || Object.values(this.addresses).some(isOurs) ? address.href : undefined;
  }

  /** Whoever may mark the document may have stored anything there, under any type. */
  private fetch({ id, address }: { id: string; address: string }, isAgain = false): FetchedImage {
    const known = this.fetched.get(id);
    if (known && (!known.hasFailed || (known.from === address && !isAgain))) return known;
    const load = async () => {
      const tooLate = new Promise<never>((_resolve, reject) => setTimeout(reject, fetchTimeoutMilliseconds));
      // The storage may answer no page without an origin of its own.
      return toImageBlob(new Blob([await Promise.race([this.bridge.request('readFile', address), tooLate])]));
    };
    const picture: FetchedImage = { from: address, file: load() };
    this.fetched.set(id, picture);
    picture.file
      .then(
        (file) => {
          if (this.fetched.get(id) === picture) picture.shown = URL.createObjectURL(file);
        },
        () => {
          picture.hasFailed = true;
        },
      )
      .then(() => {
        for (const { name, element } of this.store.all()) {
          if (isImageOnly(element) && this.remoteOf(element)?.id === id) this.store.refresh(name);
        }
      });
    return picture;
  }

  /** Addresses are signed anew at every refresh. */
  setAddresses(addresses: Record<string, string>) {
    this.addresses = { ...this.addresses, ...addresses };
    for (const { name, element } of this.store.all()) {
      const { remoteId } = customData(element);
      if (element.name === 'stamp' && typeof remoteId === 'string' && ownValue(addresses, remoteId))
        this.store.refresh(name);
    }
  }

  keep(name: string, address: string) {
    this.kept.set(name, address);
    this.store.refresh(name);
  }

  setLoading(name: string, isLoading: boolean) {
    if (isLoading) this.loading.add(name);
    else this.loading.delete(name);
    this.store.refresh(name);
  }

  /** The picture to write into a saved file; texts that the engine can't write become one too. */
  async forFile(mark: Annotation): Promise<WrittenAnnotation['picture']> {
    const { element } = mark;
    try {
      if (!isImageOnly(element)) {
        return element.name === 'freetext' && needsTextImage(element) ? await renderTextImage(element) : undefined;
      }
      await this.renderFromFile(mark);
      const remote = this.kept.has(mark.name) ? undefined : this.remoteOf(element);
      const { address } = remote ? {} : this.source(element);
      if (!remote && !address) return undefined;
      const file = remote ? await this.fetch(remote, true).file : await (await fetch(address ?? '')).blob();
      return await normalizeImage(file, maxSidePixelsInFile);
    } catch {
      // The mark stays in the file with all it needs to show its picture again here.
      this.toasts.show('A picture could not be added to the saved file');
      return undefined;
    }
  }
}
