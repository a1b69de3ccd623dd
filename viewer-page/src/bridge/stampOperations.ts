/*
 * Passes the app's stamp and signature requests to the stamp images, the stamp placer and the
 * signatures. Image data becomes a child of the stamp's element in the store, while the loading
 * state is kept apart in `stampImages`, so both must be updated.
 */
import type { AnnotationStore } from '../annotations/AnnotationStore';
import { makeElement, withChild } from '../annotations/XfdfElement';
import type { Signatures } from '../stamps/Signatures';
import type { StampImages } from '../stamps/StampImages';
import type { StampPlacer } from '../stamps/StampPlacer';
import type { ToolBox } from '../tools/ToolBox';
import type { Operations } from './AppBridge';

interface Parts {
  store: AnnotationStore;
  stampImages: StampImages;
  stampPlacer: StampPlacer;
  signatures: Signatures;
  tools: ToolBox;
}

/** Operations on stamps that no longer exist do nothing and don't fail. */
export function stampOperations({ store, stampImages, stampPlacer, signatures, tools }: Parts): Operations {
  return {
    getImageSignedUrls: (urls) => stampImages.setSignedUrls(urls ?? {}),
    setStampImageAsLoading: (id) => stampImages.setLoading(id, true),
    setStampImageData(id, _page, image) {
      const annotation = store.get(id);
      if (annotation)
        store.put(withChild(annotation.element, 'imagedata', makeElement('imagedata', {}, image)), annotation.pageKey);
      // Loading ends even if the stamp is gone, so its loading state doesn't stay on.
      stampImages.setLoading(id, false);
    },
    setStampImageDataCustom: (id, _page, url, remoteId, _command, _picture, _action, _migrated, isMigrateData) =>
      stampPlacer.finishUpload(id, url, remoteId, isMigrateData),
    // Takes a list or an object whose values are the URLs: `{a: 'u1'}` gives `['u1']`.
    saveSignature: (urls) => signatures.fetchAll(Array.isArray(urls) ? urls : Object.values(urls)),
    setIsAlreadyGotListUserSignatures: (hasList) => signatures.setHasList(hasList),
    selectSignatureTool() {
      // The tool is chosen before the signatures are opened.
      tools.choose('AnnotationCreateSignature');
      signatures.open();
    },
  };
}
