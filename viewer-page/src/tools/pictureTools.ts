/*
 * Places pictures and signatures where the user taps. A tap with the stamp tool does not open a
 * file picker itself: it stores a function in the picture request, and whoever calls that function
 * with a source starts the picking. The signature tool places the chosen signature, or opens the
 * list if none is chosen.
 */
import type { AppBridge } from '../bridge/AppBridge';
import { normalisePicture } from '../document/pictureFile';
import { type PickSource, type PictureRequest, pickFiles } from '../pickFile';
import type { Signatures } from '../stamps/Signatures';
import type { StampPlacing } from '../stamps/StampPlacing';
import type { Toasts } from '../Toasts';
import { createPlacingTool } from './placingTools';
import type { PointerPosition } from './Tool';

const longestSide = 800;

export interface PictureParts {
  bridge: AppBridge;
  placing: StampPlacing;
  signatures: Signatures;
  toasts: Toasts;
  pictureRequest: PictureRequest;
}

export function createStampTool({ bridge, placing, toasts, pictureRequest }: PictureParts) {
  const add = async ({ page, point }: PointerPosition, source: PickSource) => {
    const [file] = await pickFiles(source, { accept: 'image/*' });
    if (!file) return;
    try {
      await placing.place(await normalisePicture(file, longestSide), { page, point, isSignature: false });
    } catch {
      // Covers both steps above, so a failure while placing shows the same message as an
      // unreadable file.
      toasts.show('This file is not a picture that can be shown');
    } finally {
      bridge.discardPhoto(file);
    }
  };
  return createPlacingTool((hand) => {
    pictureRequest.value = (source) => void add(hand, source);
  });
}

export function createSignatureTool({ placing, signatures }: PictureParts) {
  return createPlacingTool(({ page, point }) => {
    const signature = signatures.chosen.value;
    if (!signature) return signatures.open();
    // One touch, one signature: another one is chosen anew.
    signatures.chosen.value = undefined;
    // The copy leaves the bytes of the stored signature untouched, whatever placing does with its
    // own.
    const { bytes, ...picture } = signature.picture;
    void placing.place({ ...picture, bytes: bytes.slice(0) }, { page, point, isSignature: true });
  });
}
