import type { AnnotationStore } from '../annotations/AnnotationStore';
import { makeElement, withChild } from '../annotations/XfdfElement';
import type { Signatures } from '../stamps/Signatures';
import type { StampImages } from '../stamps/StampImages';
import type { StampPlacer } from '../stamps/StampPlacer';
import { signatureTool, type ToolBox } from '../tools/ToolBox';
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
    getImageSignedUrls: (addresses) => stampImages.setAddresses(addresses ?? {}),
    setStampImageAsLoading: (id) => stampImages.setLoading(id, true),
    setStampImageData(id, _page, image) {
      const mark = store.get(id);
      if (mark) store.put(withChild(mark.element, 'imagedata', makeElement('imagedata', {}, image)), mark.pageKey);
      stampImages.setLoading(id, false);
    },
    setStampImageDataCustom: (id, _page, address, remoteId, _command, _picture, _action, _migrated, isMigrateData) =>
      stampPlacer.finishUpload(id, address, remoteId, isMigrateData),
    saveSignature: (addresses) => signatures.fetchAll(Array.isArray(addresses) ? addresses : Object.values(addresses)),
    setIsAlreadyGotListUserSignatures: (hasList) => signatures.setHasList(hasList),
    selectSignatureTool() {
      tools.choose(signatureTool);
      signatures.open();
    },
  };
}
