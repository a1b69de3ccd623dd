import type { AppBridge } from '../bridge/AppBridge';
import { type EncodedImage, normalizeImage } from '../document/imageFile';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';

export interface Signature {
  picture: EncodedImage;
  url: string;
}

const maxSidePixels = 800;

/** The user's saved signatures. The account stores them; the app sends their URLs when they are first needed. */
export class Signatures {
  readonly list = new Signal<Signature[]>([]);
  readonly view = new Signal<'closed' | 'loading' | 'list' | 'pad'>('closed');
  /** The signature that the next tap places on the page. */
  readonly chosen = new Signal<Signature | undefined>(undefined);
  private hasList = false;
  /**
   * All signatures in the app's order, because the app deletes them by index. Undefined for images that failed to load.
   */
  private all: (Signature | undefined)[] = [];

  constructor(
    private readonly bridge: AppBridge,
    private readonly permissions: Permissions,
  ) {}

  open() {
    if (this.hasList || this.permissions.isGuest) {
      this.view.value = this.list.value.length > 0 ? 'list' : 'pad';
      return;
    }
    this.view.value = 'loading';
    this.bridge.emit('onGetUserListSignature', {});
  }

  close() {
    this.view.value = 'closed';
  }

  /** Skips images that can't be loaded. Throws if none can. */
  async fetchAll(urls: string[]) {
    let done = 0;
    const load = async (url: string): Promise<Signature | undefined> => {
      try {
        const content = new Blob([await this.bridge.request('readFile', url)]);
        return this.asSignature(await normalizeImage(content, maxSidePixels));
      } catch {
        return undefined;
      } finally {
        done++;
        if (this.bridge.platform === 'ios' && done < urls.length) {
          this.bridge.emit('onProgressLoadingSignature', { progress: done / urls.length });
        }
      }
    };
    const loaded = await Promise.all(urls.map(load));
    if (urls.length > 0 && !loaded.some(Boolean)) throw new Error('The signatures could not be fetched');
    this.show(loaded);
    this.hasList = true;
    if (this.bridge.platform === 'android' && this.view.value === 'loading') this.open();
  }

  private show(all: (Signature | undefined)[]) {
    this.all = all;
    const gone = this.list.value.filter((signature) => !all.includes(signature));
    this.list.value = all.filter((signature) => signature !== undefined);
    for (const { url } of gone) URL.revokeObjectURL(url);
  }

  private asSignature(picture: EncodedImage): Signature {
    return { picture, url: URL.createObjectURL(new Blob([picture.bytes], { type: picture.type })) };
  }

  /** Ignores `true`: the app also sends it after a reload, when the viewer has no list yet. */
  setHasList(hasList: boolean) {
    if (hasList) return;
    this.hasList = false;
    if (this.view.value === 'loading') this.view.value = 'pad';
  }

  /** Called when the user selects another tool. */
  forget() {
    this.chosen.value = undefined;
    this.close();
  }

  choose(signature: Signature) {
    this.chosen.value = signature;
    this.close();
  }

  /** Saves a new signature, and selects it for the next tap. */
  async add(picture: EncodedImage) {
    const signature = this.asSignature(picture);
    this.show([...this.all, signature]);
    if (!this.permissions.isGuest) {
      const file = {
        kind: 'file' as const,
        name: 'signature.png',
        mimeType: 'image/png',
        bytes: picture.bytes.slice(0),
      };
      this.bridge.emit('onAddNewSignature', { onSignatureChangeValue: file });
    }
    this.choose(signature);
  }

  remove(signature: Signature) {
    const position = this.all.indexOf(signature);
    if (signature === this.chosen.value) this.chosen.value = undefined;
    this.show(this.all.filter((each) => each !== signature));
    if (!this.permissions.isGuest) this.bridge.emit('onDeleteSignature', { onSignatureChangeValue: [position] });
    if (this.list.value.length === 0) this.view.value = 'pad';
  }
}
