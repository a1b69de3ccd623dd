import { SerialQueue } from '@/platform/basics/serialQueue';

type Decoder = { buffer: Uint8Array; ensureBuffer(size: number): Uint8Array };

const MAX_BYTES = 2 ** 26;

/** One file at a time, so that each has the whole limit. */
const queue = new SerialQueue();
let bytesLeft = Number.POSITIVE_INFINITY;
let isLimited = false;

/**
 * The PDF library has no option for this. All its decoders write to a buffer, which their common base class enlarges.
 * That class isn't exported.
 */
function limitBuffers() {
  const { decodePDFRawStream, PDFContext }: typeof import('@cantoo/pdf-lib') = require('@cantoo/pdf-lib');
  const decoder = decodePDFRawStream(PDFContext.create().stream('', { Filter: 'ASCIIHexDecode' }));
  const base: Decoder = Object.getPrototypeOf(Object.getPrototypeOf(decoder));
  const { ensureBuffer } = base;
  base.ensureBuffer = function (size) {
    const before = this.buffer.length;
    const buffer = ensureBuffer.call(this, size);
    bytesLeft -= buffer.length - before;
    if (bytesLeft < 0) throw new Error('The file contains too much compressed data.');
    return buffer;
  };
  isLimited = true;
}

/**
 * Rejects if `read` unpacks more than the limit. A small file can contain gigabytes of compressed objects, which would
 * block the service for seconds.
 */
export const withUnpackingLimit = <Content>(read: () => Promise<Content>): Promise<Content> =>
  queue.run(async () => {
    if (!isLimited) limitBuffers();
    bytesLeft = MAX_BYTES;
    try {
      const content = await read();
      // The library ignores the error and leaves out the objects.
      if (bytesLeft < 0) throw new Error('The file was only read in part.');
      return content;
    } finally {
      bytesLeft = Number.POSITIVE_INFINITY;
    }
  });
