import type { EngineClient } from '../engine/EngineClient';
import { canvasOf, encodeCanvas } from '../pictures';
import type { Operations } from './AppBridge';

/** What the app needs from the engine outside the viewer. */
export function engineOperations(engine: EngineClient): Operations {
  return {
    checkFile: (bytes, password) => engine.checkFile(bytes, password),
    async renderThumbnail(bytes, password, longSide) {
      const drawing = await engine.renderThumbnail(bytes, password, longSide);
      const picture = await encodeCanvas(canvasOf(drawing), 'image/jpeg');
      return { kind: 'file', name: 'thumbnail.jpg', mimeType: 'image/jpeg', bytes: await picture.arrayBuffer() };
    },
    async repairFile(bytes) {
      const repaired = await engine.repairFile(bytes);
      return { kind: 'file', name: 'repaired.pdf', mimeType: 'application/pdf', bytes: repaired };
    },
  };
}
