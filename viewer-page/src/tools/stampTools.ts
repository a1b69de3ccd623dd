/*
 * Puts images and signatures on the page at the tapped point. For an image, the tap leaves a
 * function in the image request. Calling it with a source picks the file, shrinks or converts it
 * through normalizeImage, and places it at the remembered point. A signature needs no file, as its
 * picture comes from the chosen entry.
 */
import type { AppBridge } from '../bridge/AppBridge';
import { normalizeImage } from '../document/imageFile';
import { type ImageRequest, type PickSource, pickFiles } from '../pickFile';
import type { Signatures } from '../stamps/Signatures';
import type { StampPlacer } from '../stamps/StampPlacer';
import type { Toasts } from '../Toasts';
import { createPlacingTool } from './placingTools';
import type { PointerPosition } from './Tool';

const maxSidePixels = 800;

export interface ImageToolParts {
  bridge: AppBridge;
  stampPlacer: StampPlacer;
  signatures: Signatures;
  toasts: Toasts;
  imageRequest: ImageRequest;
}

export function createStampTool({ bridge, stampPlacer, toasts, imageRequest }: ImageToolParts) {
  const add = async ({ page, point }: PointerPosition, source: PickSource) => {
    const [file] = await pickFiles(source, { accept: 'image/*' });
    // Nothing was picked, so there is no photo to discard and no message to show.
    if (!file) return;
    try {
      await stampPlacer.place(await normalizeImage(file, maxSidePixels), { page, point, isSignature: false });
    } catch {
      toasts.show('This file is not a picture that can be shown');
    } finally {
      // Runs after success and failure alike, and after the placing has ended, because the file is
      // needed until then.
      bridge.discardPhoto(file);
    }
  };
  return createPlacingTool((pointer) => {
    imageRequest.value = (source) => void add(pointer, source);
  });
}

export function createSignatureTool({ stampPlacer, signatures }: ImageToolParts) {
  return createPlacingTool(({ page, point }) => {
    const signature = signatures.chosen.value;
    if (!signature) return signatures.open();
    // Each choice places one signature. The next tap opens the list again.
    signatures.chosen.value = undefined;
    const { bytes, ...picture } = signature.picture;
    void stampPlacer.place({ ...picture, bytes: bytes.slice(0) }, { page, point, isSignature: true });
  });
}
