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
function parseWebUrl(text: string): URL | undefined {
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

const readUrl = async (url: string) => (await fetch(url)).blob();

/** An image that is embedded in its annotation has a data URL, which is its id, too. */
interface ImageUrl {
  id: string;
  url: string;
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
  private signedUrls: Record<string, string> = {};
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
      const annotation = after ?? (store.removedFromFile.has(name) ? before : undefined);
      if (annotation && isImageOnly(annotation.element) && (!after || !isDrawnByEngine(after)))
        void this.renderFromFile(annotation);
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
        const url = drawing && canvasOf(drawing.bitmap).toDataURL();
        if (url) this.keep(name, url);
        return url;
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
    if (!image) return { url: kept, isLoading };
    const { shown, hasFailed, users } = this.load(image);
    users.add(name);
    return { url: shown, isLoading: isLoading || (!shown && !hasFailed) };
  }

  /** Returns the appearance that another program gave the annotation, as long as the annotation was only moved. */
  foreignAppearance(element: XfdfElement): string | undefined {
    const annotation = this.store.get(element.attributes.name);
    if (
      !annotation?.hasForeignAppearance ||
      isImageOnly(element) ||
      element.name === 'text' ||
      kindOf(element)?.isFixed
    )
      return undefined;
    if (!canKeepAppearance(element, annotation)) return undefined;
    void this.renderFromFile(annotation);
    return this.kept.get(annotation.name);
  }

  private hasOwnImage(element: XfdfElement) {
    return Boolean(this.imageOf(element) ?? this.source(element).url);
  }

  private imageOf(element: XfdfElement): ImageUrl | undefined {
    const { remoteId } = customData(element);
    const signed = typeof remoteId === 'string' ? ownValue(this.signedUrls, remoteId) : undefined;
    const own = this.ownUrl(textOf(childNamed(element, 'imagedata')));
    // Prefer an image that is already loaded, to avoid flickering.
    const isAtHand = own && this.loaded.get(own)?.shown;
    if (signed && !isAtHand) return { id: String(remoteId), url: signed };
    const url = own ?? embeddedImage(element);
    return url ? { id: url, url } : undefined;
  }

  /** Accepts only URLs of the service. With any other URL, the author of a stamp could track who opens the document. */
  private ownUrl(text: string): string | undefined {
    const url = parseWebUrl(text);
    if (!url) return undefined;
    // The document is in the same storage as the images, so they share its origin.
    const isOurs = (other: string | undefined) => parseWebUrl(other ?? '')?.origin === url.origin;
    const { document } = this.bridge.properties.value;
    return isOurs(document) || Object.values(this.signedUrls).some(isOurs) ? url.href : undefined;
  }

  /** Checks the image, because everyone who can annotate may have sent or uploaded any file. */
  private load({ id, url }: ImageUrl, isAgain = false): LoadedImage {
    const known = this.loaded.get(id);
    if (known && (!known.hasFailed || (known.from === url && !isAgain))) return known;
    const load = async () => {
      const file = await toImageBlob(url.startsWith('data:') ? await readUrl(url) : await this.download(url));
      await checkImageSize(file);
      return file;
    };
    const picture: LoadedImage = { from: url, file: load(), users: known?.users ?? new Set() };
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
  private async download(url: string): Promise<Blob> {
    const tooLate = new Promise<never>((_resolve, reject) => setTimeout(reject, fetchTimeoutMilliseconds));
    return new Blob([await Promise.race([this.bridge.request('readFile', url), tooLate])]);
  }

  /** The app sends the URLs again at every refresh, with new signatures. */
  setSignedUrls(urls: Record<string, string>) {
    this.signedUrls = { ...this.signedUrls, ...urls };
    for (const { name, element } of this.store.all()) {
      const { remoteId } = customData(element);
      if (element.name === 'stamp' && typeof remoteId === 'string' && ownValue(urls, remoteId))
        this.store.refresh(name);
    }
  }

  keep(name: string, url: string) {
    this.kept.set(name, url);
    this.store.refresh(name);
  }

  setLoading(name: string, isLoading: boolean) {
    if (isLoading) this.loading.add(name);
    else this.loading.delete(name);
    this.store.refresh(name);
  }

  /** Returns the image to write into the saved file. Text that PDFium can't write is rendered to an image, too. */
  async forFile(annotation: Annotation): Promise<WrittenAnnotation['picture']> {
    const { element } = annotation;
    try {
      if (!isImageOnly(element)) {
        return element.name === 'freetext' && needsTextImage(element) ? await renderTextImage(element) : undefined;
      }
      await this.renderFromFile(annotation);
      const kept = this.kept.get(annotation.name);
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
