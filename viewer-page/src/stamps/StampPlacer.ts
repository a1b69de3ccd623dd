/*
 * Turns a picture into a stamp annotation on a page and gets the image to other users. A new stamp
 * is either added at once with the picture in its imagedata, or stored without it while the app is
 * asked to upload the picture. In the second case, finishUpload finds the stamp by its name,
 * writes the uploaded URL into it and only then exports it. Until that happens, its name stays in
 * editor.pendingStamps.
 */
import { v4 as newName } from 'uuid';
import { isWebUrl } from '@/platform/basics/isWebUrl';
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { Annotation, AnnotationStore } from '../annotations/AnnotationStore';
import { isImageOnly } from '../annotations/annotationKinds';
import { writeBox } from '../annotations/geometry';
import {
  childNamed,
  customData,
  makeElement,
  textOf,
  withChild,
  withCustomData,
  writeAnnotations,
  type XfdfElement,
} from '../annotations/XfdfElement';
import type { AppBridge } from '../bridge/AppBridge';
import type { EncodedImage } from '../document/imageFile';
import type { PageInfo } from '../engine/protocol';
import type { Point } from '../view/pageSpace';
import { embeddedImage, type StampImages } from './StampImages';

interface Placed {
  page: PageInfo;
  point: Point;
  isSignature: boolean;
}

async function asDataUrl({ bytes, type }: { bytes: ArrayBuffer; type: string }): Promise<string> {
  const reader = new FileReader();
  reader.readAsDataURL(new Blob([bytes], { type }));
  await new Promise((resolve, reject) => {
    reader.onload = resolve;
    reader.onerror = () => reject(new Error('The picture cannot be read'));
  });
  return reader.result as string;
}

/** Rotates the image against the page's rotation, so that it appears upright. */
async function uprightOn(page: PageInfo, url: string): Promise<{ url: string; width: number; height: number }> {
  const image = new Image();
  image.src = url;
  await image.decode();
  const { naturalWidth: width, naturalHeight: height } = image;
  if (page.turns === 0) return { url, width, height };
  const canvas = document.createElement('canvas');
  // An odd number of quarter turns swaps the sides. With one turn, a 300 by 200 image needs a
  // canvas of 200 by 300 and is drawn a quarter turn counterclockwise around its centre.
  [canvas.width, canvas.height] = page.turns % 2 ? [height, width] : [width, height];
  const context = canvas.getContext('2d');
  context?.translate(canvas.width / 2, canvas.height / 2);
  context?.rotate((-page.turns * Math.PI) / 2);
  context?.drawImage(image, -width / 2, -height / 2);
  // JPEG can't hold transparency, so any other format becomes a PNG. The quality of 0.9 affects
  // only JPEG.
  const type = url.startsWith('data:image/jpeg') ? 'image/jpeg' : 'image/png';
  return { url: canvas.toDataURL(type, 0.9), width: canvas.width, height: canvas.height };
}

const withImage = (element: XfdfElement, text: string) =>
  withChild(element, 'imagedata', makeElement('imagedata', {}, text));

function hasEmbeddedImage({ element }: Annotation): boolean {
  const image = textOf(childNamed(element, 'imagedata')).trim();
  // A web address also begins with a character that the pattern accepts, so it must be excluded
  // separately.
  return element.name === 'stamp' && /^[A-Za-z0-9+/]/.test(image) && !isWebUrl(image);
}

/** Places images on pages and has them uploaded. */
export class StampPlacer {
  constructor(
    private readonly bridge: AppBridge,
    private readonly store: AnnotationStore,
    private readonly editor: AnnotationEditor,
    private readonly stampImages: StampImages,
  ) {}

  private get isUploadedFirst() {
    return this.bridge.platform === 'android' && Boolean(this.bridge.properties.value.isImageOnRemoteStorage);
  }

  async place(picture: EncodedImage, { page, point, isSignature }: Placed) {
    const { url, width, height } = await uprightOn(page, await asDataUrl(picture));
    // The page may have been deleted while the picture was being decoded.
    if (!this.editor.isPageThere(page.key)) return;
    const share = isSignature ? 0.32 : 0.45;
    // The smallest factor wins, so the picture keeps its proportions and fits both ways. On a page
    // of 612 by 792, a 1000 by 500 image gets min(0.2754, 0.7128, 0.75) and becomes about 275 by
    // 138.
    const scale = Math.min((page.width * share) / width, (page.height * share) / height, 0.75);
    const [halfWidth, halfHeight] = [(width * scale) / 2, (height * scale) / 2];
    // Moves the centre so that the whole stamp stays on the page. With a half width of 138 on a
    // page from 0 to 612, a click at 20 gives 138 and one at 600 gives 474.
    const inside = (value: number, half: number, start: number, length: number) =>
      Math.max(start + half, Math.min(start + length - half, value));
    const x = inside(point.x, halfWidth, page.left, page.width);
    const y = inside(point.y, halfHeight, page.bottom, page.height);
    const rect = writeBox([x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight]);
    const kind = isSignature ? { pdfcoreSignatureStamp: 'YES' } : { pdfcoreImageStamp: 'YES' };
    const name = newName();
    const stamp = withCustomData(withImage(makeElement('stamp', { name, rect }), url), kind);
    // Must come before startUpload, which receives the element without imagedata and asks
    // stampImages for the URL by that element.
    this.stampImages.keep(name, url);
    if (this.isUploadedFirst) {
      this.startUpload(withChild(this.editor.complete(stamp), 'imagedata', undefined), page.key);
      this.editor.recordAddition(name);
    } else {
      if (this.bridge.platform === 'ios' && this.bridge.properties.value.documentService === 's3') {
        this.editor.pendingStamps.add(name);
      }
      this.editor.add(stamp, page.key);
    }
  }

  /** Restores a stamp whose addition was undone during the upload. */
  placeAgain(stamp: XfdfElement, pageKey: number | undefined) {
    if (this.isUploadedFirst) return this.startUpload(stamp, pageKey);
    const { name } = this.store.put(stamp, pageKey);
    this.editor.pendingStamps.add(name);
    this.editor.export('add', name);
  }

  private startUpload(element: XfdfElement, pageKey: number | undefined) {
    const { name } = element.attributes;
    const { url = '' } = this.stampImages.source(element);
    this.editor.pendingStamps.add(name);
    this.stampImages.setLoading(name, true);
    this.requestUpload(this.store.put(element, pageKey), url, 0);
  }

  /**
   * A batch size of 0 marks a new stamp; anything above 0 tells the app that the stamp is already
   * in the document. The command leaves out the image, since the URL travels beside it. Page
   * numbers start at 1 here.
   */
  private requestUpload(annotation: Annotation, url: string, batchSize: number) {
    this.bridge.emit('onAddNewStamp', {
      uriStampImage: url,
      annotId: annotation.name,
      pageNumber: this.store.pageIndexOf(annotation) + 1,
      xfdfCommand: writeAnnotations('add', [withChild(this.store.forCommand(annotation), 'imagedata', undefined)]),
      migrateSignature: '',
      totalSignaturesMigrate: batchSize,
      isMigrateData: batchSize > 0,
    });
  }

  /** Called when the image is uploaded. The stamp is sent to other users only now. */
  finishUpload(name: string, url: string, remoteId: string, isMigrated: boolean) {
    // Migrated stamps were never marked as pending by their request, so they pass without that
    // check.
    const annotation = this.store.get(name);
    // The user may have undone the addition meanwhile.
    if (!annotation || !(isMigrated || this.editor.isPending(name))) return;
    // Otherwise, the stamp would disappear until the uploaded image is loaded.
    const { url: shown } = this.stampImages.source(annotation.element);
    if (shown) this.stampImages.keep(name, shown);
    const element = withCustomData(withImage(annotation.element, url), { remoteId });
    this.store.put(this.editor.withNewDate(element), annotation.pageKey);
    this.editor.pendingStamps.delete(name);
    this.stampImages.setLoading(name, false);
    // A migrated stamp is already in the document, so it is a change; a new one was held back
    // until now and is an addition.
    this.editor.export(isMigrated ? 'modify' : 'add', name);
  }

  /**
   * Sends the image along with the first change of a stamp from another program, because other users may not have it in
   * their file.
   */
  async shareForeignStamp(annotation: Annotation) {
    if (!isImageOnly(annotation.element)) return;
    const url = await this.stampImages.renderFromFile(annotation);
    // Rendering takes time, so the stamp is read again: it may have been deleted, uploaded or
    // given an image meanwhile.
    const current = this.store.get(annotation.name);
    if (!url || !current || customData(current.element).remoteId || hasEmbeddedImage(current)) return;
    // The batch size of 1 sends this as a migration, because the stamp isn't pending and must not
    // be exported as an addition.
    if (this.isUploadedFirst) this.requestUpload(current, url, 1);
    else {
      this.store.put(this.editor.withNewDate(withImage(current.element, url)), current.pageKey);
      this.editor.export('modify', annotation.name);
    }
  }

  /** Uploads the images that older documents embed in their annotations, as one batch. */
  migrate() {
    if (!this.isUploadedFirst) return;
    // Stamps with a remoteId are left out, because finishUpload has already replaced their image.
    const waiting = this.store
      .all()
      .filter(
        (annotation) =>
          hasEmbeddedImage(annotation) && !customData(annotation.element).remoteId && this.editor.canChange(annotation),
      );
    for (const annotation of waiting) {
      const url = embeddedImage(annotation.element);
      if (url) this.requestUpload(annotation, url, waiting.length);
    }
  }
}
