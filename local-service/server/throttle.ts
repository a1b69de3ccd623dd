import { Readable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';

async function* inSteps(source: AsyncIterable<Buffer>, speedOf: (head: string) => number | undefined) {
  let speed: number | undefined;
  let isFirst = true;
  for await (const chunk of source) {
    if (isFirst) speed = speedOf(chunk.toString('latin1'));
    isFirst = false;
    const step = speed ? Math.max(256, Math.floor(speed / 20)) : chunk.length;
    for (let start = 0; start < chunk.length; start += step) {
      const piece = chunk.subarray(start, start + step);
      yield piece;
      if (speed) await wait((piece.length / speed) * 1000);
    }
  }
}

/** Throttles a body. The speed depends on its first chunk, which contains the name of the GraphQL operation. */
export const throttled = (source: AsyncIterable<Buffer>, speedOf: (head: string) => number | undefined) =>
  Readable.from(inSteps(source, speedOf), { objectMode: false });
