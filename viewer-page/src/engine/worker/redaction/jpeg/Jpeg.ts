/*
 * Unpacks a JPEG into the quantized coefficients of its blocks and packs them again, without ever
 * turning them into pixels. `Jpeg.read` walks the segments, collecting tables and the frame, until
 * the scan fills each component's coefficients. A caller such as `clearArea` may then change these
 * in place, and `write` builds new Huffman tables and a complete file from them. Reading and
 * writing share `forEachBlock`, so both visit the blocks in the same order.
 */
import { concatBytes } from '../../fileObjects/bytes';
import { BitReader, BitWriter } from './bits';
import { type CodeTable, decoderFor, encoderFor, tableFor } from './huffman';

/** A block consists of 8 by 8 samples, stored as 64 coefficients. */
export const blockSize = 64;

const Marker = {
  baselineFrame: 0xc0,
  extendedFrame: 0xc1,
  huffmanTables: 0xc4,
  start: 0xd8,
  end: 0xd9,
  scan: 0xda,
  quantization: 0xdb,
  restartInterval: 0xdd,
  jfif: 0xe0,
  adobe: 0xee,
};

interface Component {
  id: number;
  /** The number of blocks in each unit of the image. */
  across: number;
  down: number;
  /**
   * An index into `quantizations`, written back as it was read.
   */
  quantization: number;
  /** Of a row, including those that are only there to complete a unit. */
  blocksAcross: number;
  blocksDown: number;
  /** In the file's order, from the lowest frequency to the highest. */
  coefficients: Int16Array;
}

/** The number of bits after a Huffman code. */
const sizeOf = (value: number) => 32 - Math.clz32(Math.abs(value));

/**
 * The stated length counts its own two bytes but not the marker: 14 bytes of content give 16.
 */
const segment = (marker: number, content: ArrayLike<number>) =>
  Uint8Array.from([0xff, marker, (content.length + 2) >> 8, (content.length + 2) & 0xff, ...Array.from(content)]);

/**
 * The compressed blocks of a JPEG. Unchanged ones keep their exact values when the file is written again. Reads what
 * scanners and cameras write: baseline files with a single scan.
 */
export class Jpeg {
  readonly components: Component[] = [];
  readonly quantizations: Uint16Array[] = [];
  /**
   * Segments copied from the input may be views of its bytes, so these must stay unchanged until
   * `write` has run.
   */
  private readonly header: Uint8Array[] = [];
  private unitsAcross = 0;
  private unitsDown = 0;
  width = 0;
  height = 0;

  /** Returns undefined for other kinds of files. */
  static read(bytes: Uint8Array): Jpeg | undefined {
    const jpeg = new Jpeg();
    try {
      return jpeg.readSegments(bytes) ? jpeg : undefined;
    } catch {
      // PDFium can read many damaged files.
      return undefined;
    }
  }

  /**
   * Gives true only once a scan has been read. Tables and the frame must come before it, as the
   * scan is decoded at once with what is known by then.
   */
  private readSegments(bytes: Uint8Array): boolean {
    const decoders: Uint16Array[] = [];
    let restartInterval = 0;
    for (let at = 2; at + 4 <= bytes.length; ) {
      const marker = bytes[at + 1];
      // Steps over stray bytes and over repeated 0xff before a marker.
      if (bytes[at] !== 0xff || marker === 0xff) {
        at++;
        continue;
      }
      const next = at + 2 + ((bytes[at + 2] << 8) | bytes[at + 3]);
      const content = bytes.subarray(at + 4, next);
      switch (marker) {
        case Marker.quantization:
          this.readQuantizations(content);
          break;
        case Marker.huffmanTables:
          readHuffmanTables(content, decoders);
          break;
        case Marker.restartInterval:
          restartInterval = (content[0] << 8) | content[1];
          break;
        case Marker.baselineFrame:
        case Marker.extendedFrame:
          if (content[0] !== 8) return false;
          this.readFrame(content);
          break;
        case Marker.scan:
          // A scan with fewer components than the frame means that others follow, and only one is
          // read.
          if (this.components.length === 0 || content[0] !== this.components.length) return false;
          this.readScan(new BitReader(bytes, next), content, decoders, restartInterval);
          return true;
        // They tell what the colours mean. All other segments are left out, as they may contain a thumbnail.
        case Marker.adobe:
          this.header.push(bytes.subarray(at, next));
          break;
        case Marker.jfif:
          // The two zeros state a thumbnail without width or height, so no pixels have to follow.
          if (content[4] === 0) this.header.push(segment(marker, [...content.subarray(0, 12), 0, 0]));
          break;
        default:
          // These are the other kinds of frames, whose coefficients are coded differently. Huffman
          // tables lie in this range too, but have their own case above.
          if (marker > Marker.extendedFrame && marker < 0xd0) return false;
      }
      at = next;
    }
    return false;
  }

  /**
   * One segment can hold several tables. The steps stay in the file's order, so each has the same
   * index as its coefficient.
   */
  private readQuantizations(content: Uint8Array) {
    for (let at = 0; at < content.length; ) {
      const [isWide, id] = [content[at] >> 4 > 0, content[at] & 15];
      at++;
      this.quantizations[id] = Uint16Array.from({ length: blockSize }, () =>
        isWide ? (content[at++] << 8) | content[at++] : content[at++],
      );
    }
  }

  private readFrame(content: Uint8Array) {
    const [, heightHigh, heightLow, widthHigh, widthLow, count] = content;
    this.height = (heightHigh << 8) | heightLow;
    this.width = (widthHigh << 8) | widthLow;
    const parts = Array.from({ length: count }, (_, index) => content.subarray(6 + index * 3, 9 + index * 3));
    // With a single component, each unit is one block, whatever the file states.
    const sizes = parts.map(([, size]) => (count === 1 ? [1, 1] : [size >> 4, size & 15]));
    // Partial units count as whole ones. At a width of 100 and two blocks across, 100 / 8 / 2 =
    // 6.25 gives 7 units, so that component gets 14 blocks in a row.
    this.unitsAcross = Math.ceil(this.width / 8 / Math.max(...sizes.map(([across]) => across)));
    this.unitsDown = Math.ceil(this.height / 8 / Math.max(...sizes.map(([, down]) => down)));
    for (const [index, [id, , quantization]] of parts.entries()) {
      const [across, down] = sizes[index];
      const [blocksAcross, blocksDown] = [this.unitsAcross * across, this.unitsDown * down];
      const coefficients = new Int16Array(blocksAcross * blocksDown * blockSize);
      this.components.push({ id, across, down, quantization, blocksAcross, blocksDown, coefficients });
    }
  }

  /** Calls `use` with each block in the file's order: its component, and where its coefficients start. */
  private forEachBlock(use: (component: number, start: number) => void, startUnit = (_: number) => {}) {
    const { components, unitsAcross, unitsDown } = this;
    for (let unit = 0; unit < unitsAcross * unitsDown; unit++) {
      // This has to run before the unit's first block, as a restart changes how that block is
      // decoded.
      startUnit(unit);
      const [row, column] = [Math.floor(unit / unitsAcross), unit % unitsAcross];
      for (let index = 0; index < components.length; index++) {
        const { across, down, blocksAcross } = components[index];
        for (let y = row * down; y < (row + 1) * down; y++) {
          // With 2 by 2 blocks in a unit and 14 in a row, the second unit takes blocks 2, 3, 16
          // and 17.
          for (let x = column * across; x < (column + 1) * across; x++) use(index, (y * blocksAcross + x) * blockSize);
        }
      }
    }
  }

  private readScan(reader: BitReader, content: Uint8Array, decoders: Uint16Array[], restartInterval: number) {
    const tables = this.components.map((_, index) => content[2 + index * 2]);
    const averages = tables.map((ids) => decoders[ids >> 4]);
    // Tables for details are stored from 16 on, because `readHuffmanTables` uses the whole byte
    // before a table as its index, and its upper half is 1 for them.
    const details = tables.map((ids) => decoders[16 + (ids & 15)]);
    const last = tables.map(() => 0);
    this.forEachBlock(
      (index, start) => {
        const { coefficients } = this.components[index];
        // The file holds only the difference from the component's previous block: 5 and then -2
        // mean 5 and 3.
        last[index] += reader.value(reader.symbol(averages[index]));
        coefficients[start] = last[index];
        for (let at = 1; at < blockSize; at++) {
          const symbol = reader.symbol(details[index]);
          if (symbol === 0) break;
          // The upper half of the symbol counts zeros to skip, the lower half the bits of the next
          // value. 0x23 at position 1 skips two and fills position 3. 0xf0 passes 16 zeros: 15
          // here, and one as an empty value.
          at += symbol >> 4;
          // A damaged file could skip past the block, and would then write into the next one.
          if (at < blockSize) coefficients[start + at] = reader.value(symbol & 15);
        }
      },
      (unit) => {
        // With an interval of 4, this restarts before units 4, 8 and so on, but not before the
        // first.
        if (restartInterval === 0 || unit === 0 || unit % restartInterval > 0) return;
        reader.restart();
        last.fill(0);
      },
    );
  }

  /** Calls `use` for each Huffman code with its table, and the number behind it. Colours have tables of their own. */
  private encode(use: (table: number, symbol: number, value: number) => void) {
    // Starts at zero and is never reset, which fits `write`: it states no restart interval.
    const last = this.components.map(() => 0);
    this.forEachBlock((index, start) => {
      const { coefficients } = this.components[index];
      const table = Math.min(index, 1);
      // Clearing a block also changes the difference stored for the one after it, though that
      // one's coefficients stay the same.
      const average = coefficients[start] - last[index];
      last[index] = coefficients[start];
      use(table, sizeOf(average), average);
      let zeros = 0;
      for (let at = start + 1; at < start + blockSize; at++) {
        const value = coefficients[at];
        if (value === 0) {
          zeros++;
          continue;
        }
        // Twenty zeros before a 5 become 0xf0 and then 0x43: four zeros and three bits.
        for (; zeros > 15; zeros -= 16) use(table + 2, 0xf0, 0);
        use(table + 2, (zeros << 4) | sizeOf(value), value);
        zeros = 0;
      }
      // Ends the block early. After a value in the last position nothing is written, since the
      // reader stops there by itself.
      if (zeros > 0) use(table + 2, 0, 0);
    });
  }

  /**
   * Encodes twice: first to count the symbols, then to write them with codes made from these
   * counts. The coefficients must not change in between, or a symbol might have no code.
   */
  write(): Uint8Array<ArrayBuffer> {
    const { components, width, height } = this;
    const frequencies = Array.from({ length: 4 }, () => new Uint32Array(256));
    this.encode((table, symbol) => {
      frequencies[table][symbol]++;
    });
    // Tables 0 and 1 are for averages, 2 and 3 for details. A single component uses only 0 and 2.
    const used = [0, 1, 2, 3].filter((table) => components.length > 1 || table % 2 === 0);
    const tables = new Map<number, CodeTable>(used.map((table) => [table, tableFor(frequencies[table])]));
    const encoders = new Map(Array.from(tables, ([table, codes]) => [table, encoderFor(codes)]));
    const writer = new BitWriter();
    this.encode((table, symbol, value) => {
      const code = encoders.get(table)?.[symbol] ?? 0;
      writer.write(code & 0xffff, code >>> 16);
      const size = symbol & 15;
      // Negative values are stored one lower, so that their first bit is zero: -5 in three bits
      // becomes 010, which `BitReader.value` turns back into 2 - 8 + 1 = -5.
      if (size > 0) writer.write((value < 0 ? value - 1 : value) & ((1 << size) - 1), size);
    });
    // A single step above 255 makes all tables two bytes wide, and baseline frames don't allow
    // that. A step of 300 is written as 1, 44.
    const hasWideSteps = this.quantizations.some((steps) => steps.some((step) => step > 255));
    const frame = [8, height >> 8, height & 0xff, width >> 8, width & 0xff, components.length];
    const scan = [components.length];
    for (const [index, { id, across, down, quantization }] of components.entries()) {
      frame.push(id, (across << 4) | down, quantization);
      // Both halves name the same table number, for averages and for details: 0x00 for the first
      // component, 0x11 for the others.
      scan.push(id, Math.min(index, 1) * 0x11);
    }
    return concatBytes([
      Uint8Array.of(0xff, Marker.start),
      ...this.header,
      ...this.quantizations.map((steps, id) =>
        segment(
          Marker.quantization,
          hasWideSteps ? [0x10 | id, ...Array.from(steps).flatMap((step) => [step >> 8, step & 0xff])] : [id, ...steps],
        ),
      ),
      segment(hasWideSteps ? Marker.extendedFrame : Marker.baselineFrame, frame),
      ...Array.from(tables, ([table, { counts, symbols }]) =>
        segment(Marker.huffmanTables, [((table >> 1) << 4) | (table & 1), ...counts, ...symbols]),
      ),
      segment(Marker.scan, [...scan, 0, blockSize - 1, 0]),
      writer.finish(),
      Uint8Array.of(0xff, Marker.end),
    ]);
  }
}

function readHuffmanTables(content: Uint8Array, decoders: Uint16Array[]) {
  for (let at = 0; at < content.length; ) {
    const counts = content.subarray(at + 1, at + 17);
    // One byte for the table's kind and number and 16 for the counts come before the symbols,
    // whose number is the sum of the counts. Another table may follow directly.
    const end = at + 17 + counts.reduce((sum, count) => sum + count, 0);
    decoders[content[at]] = decoderFor({ counts, symbols: content.subarray(at + 17, end) });
    at = end;
  }
}
