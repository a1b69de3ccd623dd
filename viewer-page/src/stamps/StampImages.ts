import { type Annotation, type AnnotationStore, isDrawnByEngine } from '../annotations/AnnotationStore';
import { isImageOnly, kindOf } from '../annotations/annotationKinds';
import { boxOf } from '../annotations/geometry';
import { canKeepAppearance } from '../annotations/pdfAppearance';
import { childNamed, customData, textOf, type XfdfElement } from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import { checkImageSize, isImage, normalizeImage, toImageBlob } from '../document/imageFile';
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
export function embeddedImage(element: XfdfElement): string | undefined {
  const data = textOf(childNamed(element, 'imagedata'))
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

const readUrl = async (address: string) => (await fetch(address)).blob();

/** An image that is embedded in its annotation has a data URL, which is its id, too. */
interface ImageAddress {
  id: string;
  address: string;
}

interface LoadedImage {
  from: string;
  file: Promise<Blob>;
  shown?: string;
  hasFailed?: boolean;
  /** Names of the annotations that show the image. */
  users: Set<string>;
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
  /** By id, or by URL if they have no id. */
  private readonly loaded = new Map<string, LoadedImage>();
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
        const address = drawing && canvasOf(drawing.bitmap).toDataURL();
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
    for (const { shown } of this.loaded.values()) if (shown) URL.revokeObjectURL(shown);
    this.loaded.clear();
  }

  source(element: XfdfElement) {
    const { name } = element.attributes;
    const isLoading = this.loading.has(name);
    const kept = isImageOnly(element) ? this.kept.get(name) : undefined;
    const image = kept ? undefined : this.imageOf(element);
    if (!image) return { address: kept, isLoading };
    const { shown, hasFailed, users } = this.load(image);
    users.add(name);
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
    return Boolean(this.imageOf(element) ?? this.source(element).address);
  }

  private imageOf(element: XfdfElement): ImageAddress | undefined {
    const { remoteId } = customData(element);
    const signed = typeof remoteId === 'string' ? ownValue(this.addresses, remoteId) : undefined;
    const own = this.ownAddress(textOf(childNamed(element, 'imagedata')));
    // Prefer an image that is already loaded, to avoid flickering.
    const isAtHand = own && this.loaded.get(own)?.shown;
    if (signed && !isAtHand) return { id: String(remoteId), address: signed };
    const address = own ?? embeddedImage(element);
    return address ? { id: address, address } : undefined;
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

  /** Checks the image, because everyone who can annotate may have sent or uploaded any file. */
  private load({ id, address }: ImageAddress, isAgain = false): LoadedImage {
    const known = this.loaded.get(id);
    if (known && (!known.hasFailed || (known.from === address && !isAgain))) return known;
    const load = async () => {
      const file = await toImageBlob(
        address.startsWith('data:') ? await readUrl(address) : await this.download(address),
      );
      await checkImageSize(file);
      return file;
    };
    const picture: LoadedImage = { from: address, file: load(), users: known?.users ?? new Set() };
    this.loaded.set(id, picture);
    picture.file
      .then(
        (file) => {
          if (this.loaded.get(id) === picture) picture.shown = URL.createObjectURL(file);
        },
        () => {
          picture.hasFailed = true;
        },
      )
      .then(() => {
        for (const name of picture.users) this.store.refresh(name);
      });
    return picture;
  }

  /** The app downloads the file, because CORS may block requests from the viewer, which has no origin. */
  private async download(address: string): Promise<Blob> {
    const tooLate = new Promise<never>((_resolve, reject) => setTimeout(reject, fetchTimeoutMilliseconds));
    return new Blob([await Promise.race([this.bridge.request('readFile', address), tooLate])]);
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
      const kept = this.kept.get(mark.name);
      const image = this.imageOf(element);
      if (!kept && !image) return undefined;
      const file = kept ? await readUrl(kept) : image && (await this.load(image, true).file);
      return file && (await normalizeImage(file, maxSidePixelsInFile));
    } catch {
      // The annotation is still saved with all its data, so the viewer can show the image later.
      this.toasts.show('A picture could not be added to the saved file');
      return undefined;
    }
  }
}
