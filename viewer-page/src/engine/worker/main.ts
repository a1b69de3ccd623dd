import type { EngineSource, FailureKind, WorkerRequest, WorkerResponse } from '../protocol';
import { EngineError } from '../protocol';
import { Engine } from './Engine';
import { setPdfLibrary } from './pdfLibrary/withPdfLibrary';

type Port = { postMessage(message: WorkerResponse, transfer: Transferable[]): void };
const port = self as unknown as Port;

let engine: Promise<Engine> | undefined;

self.addEventListener('message', async ({ data }: MessageEvent<WorkerRequest>) => {
  const { id, method, parameters, priority = 0 } = data;
  try {
    if (method === 'start') {
      setPdfLibrary(parameters[1] as string);
      engine = Engine.start(parameters[0] as EngineSource);
    }
    const ready = await engine;
    if (!ready) throw new EngineError('other', 'The engine was not started');
    const progress = (value: unknown) => port.postMessage({ id, progress: value }, buffersIn(value));
    const value = method === 'start' ? true : await ready.call({ id, method, parameters, priority, progress });
    port.postMessage({ id, value }, buffersIn(value));
  } catch (error) {
    port.postMessage({ id, failure: describe(error) }, []);
  }
});

function describe(error: unknown): { kind: FailureKind; message: string } {
  if (error instanceof EngineError) return { kind: error.kind, message: error.message };
  const message = error instanceof Error ? error.message : String(error);
  // After a crash, PDFium's memory may be corrupt.
  if (error instanceof WebAssembly.RuntimeError || /^Aborted/.test(message)) return { kind: 'stopped', message };
  const isMemory = error instanceof RangeError || /memory|allocat/i.test(message);
  return { kind: isMemory ? 'memory' : 'other', message };
}

/** These buffers are transferred instead of copied. */
function buffersIn(value: unknown): ArrayBuffer[] {
  if (value instanceof ArrayBuffer) return [value];
  if (ArrayBuffer.isView(value)) return [value.buffer as ArrayBuffer];
  if (value === null || typeof value !== 'object' || Array.isArray(value)) return [];
  return Object.values(value).flatMap((part) =>
    part instanceof ArrayBuffer || ArrayBuffer.isView(part) ? buffersIn(part) : [],
  );
}
