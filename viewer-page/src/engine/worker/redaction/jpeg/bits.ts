/** Reads the compressed data of a JPEG. */
export class BitReader {
  private bits = 0;
  private count = 0;

  constructor(
    private readonly bytes: Uint8Array,
    private at: number,
  ) {}

  /** Behind the end, there are only zeros. */
  private fill() {
    while (this.count <= 24) {
      const byte = this.bytes[this.at] ?? 0xff;
      const isMarker = byte === 0xff && this.bytes[this.at + 1] !== 0;
      if (!isMarker) this.at += byte === 0xff ? 2 : 1;
      this.bits = (this.bits << 8) | (isMarker ? 0 : byte);
      this.count += 8;
    }
  }

  symbol(decoder: Uint16Array): number {
    if (this.count < 16) this.fill();
    const found = decoder[(this.bits >>> (this.count - 16)) & 0xffff];
    if (found === 0) throw new RangeError('Not a Huffman code');
    this.count -= found >> 8;
    return found & 0xff;
  }

  /** Reads a number of that many bits. If the first one is zero, it is negative. */
  value(size: number): number {
    if (size === 0) return 0;
    if (this.count < size) this.fill();
    this.count -= size;
    const value = (this.bits >>> this.count) & ((1 << size) - 1);
    return value < 1 << (size - 1) ? value - (1 << size) + 1 : value;
  }

  /** Continues behind the next restart marker. */
  restart() {
    this.bits = 0;
    this.count = 0;
    while (
      this.at < this.bytes.length &&
      !(this.bytes[this.at] === 0xff && (this.bytes[this.at + 1] & 0xf8) === 0xd0)
    ) {
      this.at++;
    }
    this.at += 2;
  }
}

export class BitWriter {
  private bytes = new Uint8Array(1 << 16);
  private length = 0;
  private bits = 0;
  private count = 0;

  write(value: number, size: number) {
    this.bits = (this.bits << size) | value;
    this.count += size;
    while (this.count >= 8) {
      this.count -= 8;
      const byte = (this.bits >>> this.count) & 0xff;
      this.push(byte);
      // Otherwise, it would look like a marker.
      if (byte === 0xff) this.push(0);
    }
  }

  private push(byte: number) {
    if (this.length === this.bytes.length) {
      const longer = new Uint8Array(this.length * 2);
      longer.set(this.bytes);
      this.bytes = longer;
    }
    this.bytes[this.length++] = byte;
  }

  finish(): Uint8Array {
    this.write(0x7f, 7);
    return this.bytes.subarray(0, this.length);
  }
}
