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

/** Larger images would only make the saved file bigger. */
const maxSidePixelsInFile = 1600;
/** All other changes wait while a file is saved, so a slow download must not block it for long. */
const fetchTimeoutMilliseconds = 30_000;

/**
 * Parses the URL as browsers do, which also accept "https:host". Returns undefined for everything but http and https.
 */
function webAddress(text: string): URL | undefined {
  // Check this first: the function runs at every redraw, also for long data URLs.
  if (!/^\s*https?:/i.test(text)) return undefined;
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}

/**
 * Returns the embedded image as a data URL. Its type is derived from the content, because the given one may be wrong.
 */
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

/**
 * Provides the images of stamps. They are embedded in the annotation, or downloaded from the URL that the app sends for
 * their id.
 */
export class StampImages {
  private addresses: Record<string, string> = {};
  /** Local images by annotation name. They stay in use when a URL arrives, so that stamps don't flicker. */
  private readonly kept = new Map<string, string>();
  private readonly loading = new Set<string>();
  /** Downloaded images by id, or by URL if they have no id. */
  private readonly fetched = new Map<string, FetchedImage>();
  /** Renderings of stamps from other programs, whose image exists only in the PDF file. */
  private readonly fileRenderings = new Map<string, Promise<string | undefined>>();

  constructor(
    private readonly store: AnnotationStore,
    private readonly engine: EngineClient,
    private readonly bridge: AppBridge,
    private readonly toasts: Toasts,
  ) {
    // Render the image now, while the file still has it. Later changes and an undone deletion need it.
    store.watch(({ name, before, after }) => {
      const mark = after ?? (store.removedFromFile.has(name) ? before : undefined);
      if (mark && isImageOnly(mark.element) && (!after || !isDrawnByEngine(after))) void this.renderFromFile(mark);
    });
  }

  /** Resolves to undefined if the annotation has its own image, or if the file has none. */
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

  /** Called when another file opens. */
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

  /** Returns the appearance that another program gave the annotation, as long as the annotation was only moved. */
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

  /** Returns the image's URL, or undefined if the image is embedded. */
  private remoteOf(element: XfdfElement): { id: string; address: string } | undefined {
    const { remoteId } = customData(element);
    const signed = typeof remoteId === 'string' ? ownValue(this.addresses, remoteId) : undefined;
    const own = this.ownAddress(textOf(childNamed(element, 'imagedata')));
    // Prefer an image that is already loaded, to avoid flickering.
    const isAtHand = own && this.fetched.get(own)?.shown;
    if (signed && !isAtHand) return { id: String(remoteId), address: signed };
    return own ? { id: own, address: own } : undefined;
  }

  /** Accepts only URLs of the service. With any other URL, the author of a stamp could track who opens the document. */
  private ownAddress(text: string): string | undefined {
    const address = webAddress(text);
    if (!address) return undefined;
    // The document is in the same storage as the images, so they share its origin.
    const isOurs = (other: string | undefined) => webAddress(other ?? '')?.origin === address.origin;
    const { document } = this.bridge.properties.value;
    return isOurs(document) || Object.values(this.addresses).some(isOurs) ? address.href : undefined;
  }

  /** Downloads an image. `toImageBlob` checks it, because everyone who can annotate may have uploaded any file. */
  private fetch({ id, address }: { id: string; address: string }, isAgain = false): FetchedImage {
    const known = this.fetched.get(id);
    if (known && (!known.hasFailed || (known.from === address && !isAgain))) return known;
    const load = async () => {
      const tooLate = new Promise<never>((_resolve, reject) => setTimeout(reject, fetchTimeoutMilliseconds));
      // The app downloads the file, because CORS may block requests from the viewer, which has no origin.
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

  /** The app sends the URLs again at every refresh, with new signatures. */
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

  /** Returns the image to write into the saved file. Text that PDFium can't write is rendered to an image, too. */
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
      // The annotation is still saved with all its data, so the viewer can show the image later.
      this.toasts.show('A picture could not be added to the saved file');
      return undefined;
    }
  }
}
