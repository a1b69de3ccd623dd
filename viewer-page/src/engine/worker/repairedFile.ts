import { EngineFailure } from '../protocol';
import { unpack } from '../unpack';
import { loadFile } from './openFile';
import { type Pdfium, settle } from './pdfium';
import type { Rewrite } from './repair/main';

/** Files that the engine refuses are rewritten by a more forgiving reader, which is only loaded then. */
async function rewrite(repairScript: string, bytes: ArrayBuffer): Promise<ArrayBuffer> {
  const shared = self as unknown as { rewriteFile?: Rewrite };
  if (!shared.rewriteFile) {
    // Our own code, packed with the page: a worker in a sandbox can't load it otherwise.
    new Function(new TextDecoder().decode(await unpack(repairScript)))();
  }
  if (!shared.rewriteFile) throw new EngineFailure('damaged', 'The file cannot be repaired here');
  try {
    return await shared.rewriteFile(bytes);
  } catch {
    throw new EngineFailure('damaged', 'The file cannot be read');
  }
}

export async function loadRepairedFile(
  pdfium: Pdfium,
  repairScript: string,
  id: string,
  bytes: ArrayBuffer,
  password: string,
) {
  try {
    return { file: await loadFile(pdfium, id, bytes, password), content: bytes, wasRepaired: false };
  } catch (error) {
    if (!(error instanceof EngineFailure) || error.kind !== 'damaged' || bytes.byteLength === 0) throw error;
    const content = await rewrite(repairScript, bytes);
    return { file: await loadFile(pdfium, id, content, ''), content, wasRepaired: true };
  }
}

export async function repairFile(pdfium: Pdfium, repairScript: string, bytes: ArrayBuffer): Promise<ArrayBuffer> {
  const { file, content } = await loadRepairedFile(pdfium, repairScript, 'repair', bytes, '');
  await settle(pdfium.native.closeDocument(file));
  return content;
}
