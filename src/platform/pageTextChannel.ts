import { fromBase64, toBase64 } from './base64';

/**
 * Web views of phones carry only text. Messages keep their form on both ends: their buffers go ahead in pieces, and the
 * message that holds them follows with a mark in the place of each.
 */
const PIECE_SIZE = 768 * 1024;

interface Piece {
  buffer: number;
  piece: string;
}
interface BufferMark {
  bufferMark: number;
}

let lastBuffer = 0;

/** The texts to send for one message, in order. Made one by one, so that a large file is never there twice. */
export function* toTexts(message: unknown): Generator<string> {
  const buffers = new Map<number, ArrayBuffer>();
  const text = JSON.stringify(message, (_key, value) => {
    if (!(value instanceof ArrayBuffer)) return value;
    lastBuffer += 1;
    buffers.set(lastBuffer, value);
    return { bufferMark: lastBuffer } satisfies BufferMark;
  });
  for (const [buffer, content] of buffers) {
    const bytes = new Uint8Array(content);
    for (let start = 0; start < bytes.length; start += PIECE_SIZE) {
      const piece = toBase64(bytes.subarray(start, start + PIECE_SIZE));
      yield JSON.stringify({ buffer, piece } satisfies Piece);
    }
  }
  yield text;
}

/** Takes the texts of `toTexts` and gives each message once it is whole. */
export function createTextReceiver(receive: (message: unknown) => void): (text: string) => void {
  const pieces = new Map<number, Uint8Array[]>();

  const join = (buffer: number): ArrayBuffer => {
    const parts = pieces.get(buffer) ?? [];
    pieces.delete(buffer);
    const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
    let position = 0;
    for (const part of parts) {
      whole.set(part, position);
      position += part.length;
    }
    return whole.buffer;
  };

  return (text) => {
    const content = JSON.parse(text, (_key, value) =>
      typeof value?.bufferMark === 'number' ? join(value.bufferMark) : value,
    );
    if (typeof content?.piece === 'string') {
      const { buffer, piece } = content as Piece;
      pieces.set(buffer, [...(pieces.get(buffer) ?? []), fromBase64(piece)]);
    } else {
      receive(content);
    }
  };
}

/** The buffers in a message, to be handed over instead of copied where the way allows it. */
export function buffersIn(value: unknown): ArrayBuffer[] {
  if (value instanceof ArrayBuffer) return [value];
  if (Array.isArray(value)) return value.flatMap(buffersIn);
  if (value && typeof value === 'object') return Object.values(value).flatMap(buffersIn);
  return [];
}
