import { fromBase64, toBase64 } from './base64';

/**
 * Web views of phones carry only text. Messages keep their form on both ends: their buffers go ahead in pieces, and the
 * message that holds them follows with a mark in the place of each.
 */
const PIECE_SIZE = 768 * 1024;

interface Piece {
  piece: string;
  start: number;
  /** Of the whole buffer. */
  size: number;
}
interface BufferMark {
  bufferMark: number;
}

const TAKEN = JSON.stringify({ isTaken: true });

/** One end of the way: `send` carries a text to the other end, which gives it to `hear`. */
export function createTextChannel(send: (text: string) => void, receive: (message: unknown) => void) {
  let sent = Promise.resolve();
  let goOn = () => {};
  let arrived: Uint8Array<ArrayBuffer>[] = [];

  /** The next piece is only made when the last one was taken: a large file would fill the memory as waiting texts. */
  async function sendBuffer(buffer: ArrayBuffer) {
    const bytes = new Uint8Array(buffer);
    const size = bytes.length;
    for (let start = 0; start === 0 || start < size; start += PIECE_SIZE) {
      const piece = toBase64(bytes.subarray(start, start + PIECE_SIZE));
      const taken = new Promise<void>((resolve) => {
        goOn = resolve;
      });
      send(JSON.stringify({ piece, start, size } satisfies Piece));
      await taken;
    }
  }

  async function sendMessage(message: unknown) {
    const buffers: ArrayBuffer[] = [];
    const text = JSON.stringify(message, (_key, value) =>
      value instanceof ArrayBuffer ? ({ bufferMark: buffers.push(value) - 1 } satisfies BufferMark) : value,
    );
    for (const buffer of buffers) await sendBuffer(buffer);
    send(text);
  }

  function takePiece({ piece, start, size }: Piece) {
    if (start === 0) arrived.push(new Uint8Array(size));
    arrived[arrived.length - 1].set(fromBase64(piece), start);
    send(TAKEN);
  }

  return {
    post(message: unknown) {
      sent = sent.then(() => sendMessage(message));
    },

    hear(text: string) {
      const content = JSON.parse(text, (_key, value) =>
        typeof value?.bufferMark === 'number' ? arrived[value.bufferMark].buffer : value,
      );
      if (content.isTaken) goOn();
      else if (typeof content.piece === 'string') takePiece(content);
      else {
        arrived = [];
        receive(content);
      }
    },
  };
}

/** The buffers in a message, to be handed over instead of copied where the way allows it. */
export function buffersIn(value: unknown): ArrayBuffer[] {
  if (value instanceof ArrayBuffer) return [value];
  if (Array.isArray(value)) return value.flatMap(buffersIn);
  if (value && typeof value === 'object') return Object.values(value).flatMap(buffersIn);
  return [];
}
