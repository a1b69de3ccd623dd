import { fromBase64, toBase64 } from './base64';
import { SerialQueue } from './serialQueue';

/**
 * Web views of phones carry only text. Messages keep their form on both ends: their buffers go ahead in pieces, and the
 * message that holds them follows with a mark in the place of each.
 */
const CHUNK_SIZE = 768 * 1024;

/** In the place of a buffer: bytes that are only read, as base64, when their turn has come. */
export class ChunkedBytes {
  constructor(
    readonly size: number,
    readonly read: (start: number, length: number) => Promise<string>,
  ) {}
}

interface ChunkMessage {
  piece: string;
  /** Which buffer of its message. */
  index: number;
  start: number;
  /** Of the whole buffer. */
  size: number;
}
interface BufferPlaceholder {
  bufferMark: number;
}

const CHUNK_RECEIVED = JSON.stringify({ isTaken: true });

const toChunkedBytes = (buffer: ArrayBuffer) =>
  new ChunkedBytes(buffer.byteLength, async (start, length) => toBase64(new Uint8Array(buffer, start, length)));

/** One end of the way: `send` carries a text to the other end, which gives it to `hear`. */
export function createTextChannel(send: (text: string) => void, receive: (message: unknown) => void) {
  const sent = new SerialQueue();
  let sendNextChunk = () => {};
  let arrived: Uint8Array<ArrayBuffer>[] = [];

  /** One piece waits while another is on its way, no more: a large file would fill the memory as waiting texts. */
  async function sendBytes({ size, read }: ChunkedBytes, index: number) {
    let taken = Promise.resolve();
    for (let start = 0; start === 0 || start < size; start += CHUNK_SIZE) {
      const piece = await read(start, Math.min(CHUNK_SIZE, size - start));
      await taken;
      taken = new Promise((resolve) => {
        sendNextChunk = resolve;
      });
      // Nothing in base64 needs escaping, and to look for it takes time.
      send(`{"piece":"${piece}","index":${index},"start":${start},"size":${size}}`);
    }
    await taken;
  }

  async function sendMessage(message: unknown) {
    const contents: ChunkedBytes[] = [];
    const text = JSON.stringify(message, (_key, value) => {
      const content = value instanceof ArrayBuffer ? toChunkedBytes(value) : value;
      return content instanceof ChunkedBytes
        ? ({ bufferMark: contents.push(content) - 1 } satisfies BufferPlaceholder)
        : value;
    });
    for (const [index, content] of contents.entries()) await sendBytes(content, index);
    send(text);
  }

  function receiveChunk({ piece, index, start, size }: ChunkMessage) {
    if (start === 0) arrived[index] = new Uint8Array(size);
    arrived[index].set(fromBase64(piece), start);
    send(CHUNK_RECEIVED);
  }

  return {
    /** Fails when bytes of the message can't be read; it isn't sent then, and the next one follows. */
    post: (message: unknown) => sent.run(() => sendMessage(message)),

    receiveText(text: string) {
      const content = JSON.parse(text, (_key, value) =>
        typeof value?.bufferMark === 'number' ? arrived[value.bufferMark].buffer : value,
      );
      if (content.isTaken) sendNextChunk();
      else if (typeof content.piece === 'string') receiveChunk(content);
      else {
        arrived = [];
        receive(content);
      }
    },
  };
}

/** The buffers in a message, to be handed over instead of copied where the way allows it. */
export function findBuffers(value: unknown): ArrayBuffer[] {
  if (value instanceof ArrayBuffer) return [value];
  if (Array.isArray(value)) return value.flatMap(findBuffers);
  if (value && typeof value === 'object') return Object.values(value).flatMap(findBuffers);
  return [];
}
