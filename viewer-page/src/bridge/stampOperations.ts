import type { AnnotationStore } from '../annotations/AnnotationStore';
import { makeElement, withChild } from '../annotations/XfdfElement';
import type { Signatures } from '../stamps/Signatures';
import type { StampPictures } from '../stamps/StampPictures';
import type { StampPlacing } from '../stamps/StampPlacing';
import { signatureTool, type ToolBox } from '../tools/ToolBox';
import type { Operations } from './AppBridge';

interface Parts {
  store: AnnotationStore;
  pictures: StampPictures;
  placing: StampPlacing;
  signatures: Signatures;
  tools: ToolBox;
}

/** All but the fetching of signatures are done at once, and without a failure also when the stamp is gone. */
export function stampOperations({ store, pictures, placing, signatures, tools }: Parts): Operations {
  return {
    getImageSignedUrls: (addresses) => pictures.setAddresses(addresses ?? {}),
    setStampImageAsLoading: (id) => pictures.setLoading(id, true),
    setStampImageData(id, _page, image) {
      const mark = store.get(id);
      if (mark) store.put(withChild(mark.element, 'imagedata', makeElement('imagedata', {}, image)), mark.pageKey);
      pictures.setLoading(id, false);
    },
    setStampImageDataCustom: (id, _page, address, remoteId, _command, _picture, _action, _migrated, isMigrateData) =>
      placing.finishUpload(id, address, remoteId, isMigrateData),
    saveSignature: (addresses) => signatures.take(Array.isArray(addresses) ? addresses : Object.values(addresses)),
    setIsAlreadyGotListUserSignatures: (hasList) => signatures.setHasList(hasList),
    selectSignatureTool() {
      tools.choose(signatureTool);
      signatures.open();
    },
  };
}
