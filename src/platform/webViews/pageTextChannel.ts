import { fromBase64, toBase64 } from '../basics/base64';
import { SerialQueue } from '../basics/serialQueue';
import { ChunkedBytes } from '../files/ChunkedBytes';

/**
 * On phones, web views can only exchange strings. Messages therefore send their buffers first, as base64 chunks, and
 * then the message as JSON with a placeholder for each buffer.
 */
const CHUNK_SIZE = 768 * 1024;

interface ChunkMessage {
  piece: string;
  /** Index of the buffer within its message. */
  index: number;
  start: number;
  /** Size of the whole buffer. */
  size: number;
}
interface BufferPlaceholder {
  bufferIndex: number;
}

const CHUNK_RECEIVED = JSON.stringify({ isTaken: true });

const toChunkedBytes = (buffer: ArrayBuffer) =>
  new ChunkedBytes(buffer.byteLength, async (start, length) => toBase64(new Uint8Array(buffer, start, length)));

/**
 * Creates one side of the channel. `send` passes a string to the other side, which hands it to its `receiveText`.
 * `isPlain` is true for chunks: they need no escaping within single quotes, which would take long.
 */
export function createTextChannel(
  send: (text: string, isPlain?: boolean) => void,
  receive: (message: unknown) => void,
) {
  const sent = new SerialQueue();
  let sendNextChunk = () => {};
  let arrived: Uint8Array<ArrayBuffer>[] = [];

  /** Reads only one chunk ahead of the one being sent: a large file would otherwise fill the memory. */
  async function sendBytes({ size, read }: ChunkedBytes, index: number) {
    let taken = Promise.resolve();
    for (let start = 0; start === 0 || start < size; start += CHUNK_SIZE) {
      const piece = await read(start, Math.min(CHUNK_SIZE, size - start));
      await taken;
      taken = new Promise((resolve) => {
        sendNextChunk = resolve;
      });
      // Built by hand, because `JSON.stringify` would search the whole base64 string for characters to escape.
      send(`{"piece":"${piece}","index":${index},"start":${start},"size":${size}}`, true);
    }
    await taken;
  }

  async function sendMessage(message: unknown) {
    const contents: ChunkedBytes[] = [];
    const text = JSON.stringify(message, (_key, value) => {
      const content = value instanceof ArrayBuffer ? toChunkedBytes(value) : value;
      return content instanceof ChunkedBytes
        ? ({ bufferIndex: contents.push(content) - 1 } satisfies BufferPlaceholder)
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
    /** Rejects if a buffer can't be read. That message isn't sent; later ones are. */
    post: (message: unknown) => sent.run(() => sendMessage(message)),

    receiveText(text: string) {
      const content = JSON.parse(text, (_key, value) =>
        typeof value?.bufferIndex === 'number' ? arrived[value.bufferIndex].buffer : value,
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

/** Returns all buffers in a message, so that `postMessage` can transfer them instead of copying. */
export function findBuffers(value: unknown): ArrayBuffer[] {
  if (value instanceof ArrayBuffer) return [value];
  if (Array.isArray(value)) return value.flatMap(findBuffers);
  if (value && typeof value === 'object') return Object.values(value).flatMap(findBuffers);
  return [];
}
