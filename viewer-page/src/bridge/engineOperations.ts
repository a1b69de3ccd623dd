/*
 * Passes file bytes to the engine client and wraps what comes back as files for the app, without
 * touching the open document.
 */
import type { EngineClient } from '../engine/EngineClient';
import type { Operations } from './AppBridge';
import { pdfFile } from './pdfFile';

/** PDFium functions for files that aren't open in the viewer. */
export function engineOperations(engine: EngineClient): Operations {
  return {
    async inspectFile(bytes, password, longSide) {
      const { state, firstPage } = await engine.inspectFile(bytes, password, longSide);
      // Without a first page image the key is left out.
      if (!firstPage) return { state };
      return { state, firstPage: { kind: 'file', name: 'thumbnail.jpg', mimeType: 'image/jpeg', bytes: firstPage } };
    },
    repairFile: async (bytes) => pdfFile(await engine.repairFile(bytes), 'repaired.pdf'),
  };
}
