import { v4 as newName } from 'uuid';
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
async function uprightOn(page: PageInfo, address: string): Promise<{ address: string; width: number; height: number }> {
  const image = new Image();
  image.src = address;
  await image.decode();
  const { naturalWidth: width, naturalHeight: height } = image;
  if (page.turns === 0) return { address, width, height };
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = page.turns % 2 ? [height, width] : [width, height];
  const context = canvas.getContext('2d');
  context?.translate(canvas.width / 2, canvas.height / 2);
  context?.rotate((-page.turns * Math.PI) / 2);
  context?.drawImage(image, -width / 2, -height / 2);
  const type = address.startsWith('data:image/jpeg') ? 'image/jpeg' : 'image/png';
  return { address: canvas.toDataURL(type, 0.9), width: canvas.width, height: canvas.height };
}

const withImage = (element: XfdfElement, text: string) =>
  withChild(element, 'imagedata', makeElement('imagedata', {}, text));

const hasEmbeddedImage = ({ element }: Annotation) =>
  element.name === 'stamp' &&
  /^data:|^[A-Za-z0-9+/]/.test(textOf(childNamed(element, 'imagedata')).trim()) &&
  !/^https?:/i.test(textOf(childNamed(element, 'imagedata')).trim());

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
    const { address, width, height } = await uprightOn(page, await asDataUrl(picture));
    if (!this.editor.isPageThere(page.key)) return;
    const share = isSignature ? 0.32 : 0.45;
    const scale = Math.min((page.width * share) / width, (page.height * share) / height, 0.75);
    const [halfWidth, halfHeight] = [(width * scale) / 2, (height * scale) / 2];
    const inside = (value: number, half: number, start: number, length: number) =>
      Math.max(start + half, Math.min(start + length - half, value));
    const x = inside(point.x, halfWidth, page.left, page.width);
    const y = inside(point.y, halfHeight, page.bottom, page.height);
    const rect = writeBox([x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight]);
    const kind = isSignature ? { pdfcoreSignatureStamp: 'YES' } : { pdfcoreImageStamp: 'YES' };
    const name = newName();
    const stamp = withCustomData(withImage(makeElement('stamp', { name, rect }), address), kind);
    this.stampImages.keep(name, address);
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
    const { address = '' } = this.stampImages.source(element);
    this.editor.pendingStamps.add(name);
    this.stampImages.setLoading(name, true);
    this.requestUpload(this.store.put(element, pageKey), address, 0);
  }

  private requestUpload(mark: Annotation, address: string, batchSize: number) {
    this.bridge.emit('onAddNewStamp', {
      uriStampImage: address,
      annotId: mark.name,
      pageNumber: this.store.pageIndexOf(mark) + 1,
      xfdfCommand: writeAnnotations('add', [withChild(this.store.forCommand(mark), 'imagedata', undefined)]),
      migrateSignature: '',
      totalSignaturesMigrate: batchSize,
      isMigrateData: batchSize > 0,
    });
  }

  /** Called when the image is uploaded. The stamp is sent to other users only now. */
  finishUpload(name: string, address: string, remoteId: string, isMigrated: boolean) {
    const mark = this.store.get(name);
    // The user may have undone the addition meanwhile.
    if (!mark || !(isMigrated || this.editor.isPending(name))) return;
    // Otherwise, the stamp would disappear until the uploaded image is loaded.
    const { address: shown } = this.stampImages.source(mark.element);
    if (shown) this.stampImages.keep(name, shown);
    const element = withCustomData(withImage(mark.element, address), { remoteId });
    this.store.put(this.editor.withNewDate(element), mark.pageKey);
    this.editor.pendingStamps.delete(name);
    this.stampImages.setLoading(name, false);
    this.editor.export(isMigrated ? 'modify' : 'add', name);
  }

  /**
   * Sends the image along with the first change of a stamp from another program, because other users may not have it in
   * their file.
   */
  async shareForeignStamp(mark: Annotation) {
    if (!isImageOnly(mark.element)) return;
    const address = await this.stampImages.renderFromFile(mark);
    const current = this.store.get(mark.name);
    if (!address || !current || customData(current.element).remoteId || hasEmbeddedImage(current)) return;
    if (this.isUploadedFirst) this.requestUpload(current, address, 1);
    else {
      this.store.put(this.editor.withNewDate(withImage(current.element, address)), current.pageKey);
      this.editor.export('modify', mark.name);
    }
  }

  /** Uploads the images that older documents embed in their annotations, as one batch. */
  migrate() {
    if (!this.isUploadedFirst) return;
    const waiting = this.store
      .all()
      .filter((mark) => hasEmbeddedImage(mark) && !customData(mark.element).remoteId && this.editor.canChange(mark));
    for (const mark of waiting) {
      const address = embeddedImage(mark.element);
      if (address) this.requestUpload(mark, address, waiting.length);
    }
  }
}
