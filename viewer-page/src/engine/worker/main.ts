/*
 * Answers each request from the main thread with one message that carries the same id, holding
 * either a value or a failure. Progress messages with that id may come before it. All requests
 * share one engine, kept as a promise, so "start" has to come first. Renderings leave as bitmaps,
 * and large buffers are handed over rather than copied.
 */
import type { EngineSource, RenderedBitmap, RenderedImage, WorkerRequest, WorkerResponse } from '../protocol';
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
      // The promise is stored before anything is awaited, so requests that arrive while the engine
      // starts wait for it too. If starting fails, they fail with the same error.
      engine = Engine.start(parameters[0] as EngineSource);
    }
    const ready = await engine;
    if (!ready) throw new EngineError('other', 'The engine was not started');
    const progress = (given: unknown) => {
      const value = withBitmap(given);
      port.postMessage({ id, progress: value }, transferablesIn(value));
    };
    const call = { id, method, parameters, priority, progress };
    const value = method === 'start' ? true : withBitmap(await ready.call(call));
    port.postMessage({ id, value }, transferablesIn(value));
  } catch (error) {
    port.postMessage({ id, failure: describe(error) }, []);
  }
});

function describe(error: unknown): Pick<EngineError, 'kind' | 'message' | 'attachment'> {
  if (error instanceof EngineError) {
    const { kind, message, attachment } = error;
    return { kind, message, attachment };
  }
  const message = error instanceof Error ? error.message : String(error);
  // After a crash, PDFium's memory may be corrupt.
  if (error instanceof WebAssembly.RuntimeError || /^Aborted/.test(message)) return { kind: 'stopped', message };
  // Failed allocations of buffers throw a RangeError. A message such as "Aborted(out of memory)"
  // doesn't get this far: it already counts as stopped.
  const isMemory = error instanceof RangeError || /memory|allocat/i.test(message);
  return { kind: isMemory ? 'memory' : 'other', message };
}

const isRenderedImage = (value: unknown): value is RenderedImage =>
  typeof value === 'object' && value !== null && 'pixels' in value;

let canvas: OffscreenCanvas | undefined;

/** Converts renderings here, because that would block scrolling on the main thread. Other values stay as they are. */
function withBitmap(value: unknown): unknown {
  if (!isRenderedImage(value)) return value;
  const { pixels, ...drawing } = value;
  const { width, height } = drawing;
  if (canvas?.width !== width || canvas.height !== height) canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')?.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  // This leaves an empty canvas of the same size behind, which the next rendering can reuse.
  // Nothing is awaited in between, so two requests can't mix their pixels.
  return { ...drawing, bitmap: canvas.transferToImageBitmap() } satisfies RenderedBitmap;
}

/** These parts are transferred instead of copied. */
function transferablesIn(value: unknown): Transferable[] {
  if (value instanceof ArrayBuffer || value instanceof ImageBitmap) return [value];
  if (ArrayBuffer.isView(value)) return [value.buffer as ArrayBuffer];
  if (value === null || typeof value !== 'object' || Array.isArray(value)) return [];
  // Looks only one level deep. Buffers further down, or inside arrays, are copied.
  return Object.values(value).flatMap((part) =>
    part instanceof ArrayBuffer || part instanceof ImageBitmap || ArrayBuffer.isView(part) ? transferablesIn(part) : [],
  );
}
