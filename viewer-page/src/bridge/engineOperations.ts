import type { EngineClient } from '../engine/EngineClient';
import { canvasOf, encodeCanvas } from '../pictures';
import type { Operations } from './AppBridge';

/** What the app needs from the engine outside the viewer. */
export function engineOperations(engine: EngineClient): Operations {
  return {
    async lookInto(bytes, password, longSide) {
      const { state, drawing } = await engine.lookInto(bytes, password, longSide);
      if (!drawing) return { state };
      const picture = await encodeCanvas(canvasOf(drawing), 'image/jpeg');
      const firstPage = { kind: 'file', name: 'thumbnail.jpg', mimeType: 'image/jpeg' } as const;
      return { state, firstPage: { ...firstPage, bytes: await picture.arrayBuffer() } };
    },
    async repairFile(bytes) {
      const repaired = await engine.repairFile(bytes);
      return { kind: 'file', name: 'repaired.pdf', mimeType: 'application/pdf', bytes: repaired };
    },
  };
}
