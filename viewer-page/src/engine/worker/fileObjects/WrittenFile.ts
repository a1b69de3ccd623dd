import {
  IncrementalDocumentSnapshot,
  PDFArray,
  type PDFContext,
  PDFDict,
  PDFHexString,
  type PDFName,
  PDFNull,
  PDFNumber,
  type PDFObject,
  PDFParser,
  PDFRawStream,
  PDFRef,
  PDFString,
  PDFWriter,
} from '@cantoo/pdf-lib';
import { EngineError } from '../../protocol';
import { concatBytes } from './bytes';

type Container = PDFDict | PDFArray;
type Key = PDFName | number;

/** The key and the dictionary that contain a value, even if there is an array in between. */
export interface Slot {
  name: string;
  holder: PDFDict;
  /** The key of the dictionary itself. */
  above?: string;
  /** Number of the object that contains it. */
  id: number;
}

interface ContainerSlot extends Slot {
  /** The same container in the encrypted file. */
  twin?: Container;
}

export interface Entry extends Slot {
  value: PDFObject;
  isInArray: boolean;
  container: Container;
  key: Key;
}

export const isText = (value: unknown): value is PDFString | PDFHexString =>
  value instanceof PDFString || value instanceof PDFHexString;

const containerOf = (value: unknown): Container | undefined => {
  const inner = value instanceof PDFRawStream ? value.dict : value;
  return inner instanceof PDFDict || inner instanceof PDFArray ? inner : undefined;
};

/** A file that PDFium has written, parsed into objects. */
export class WrittenFile {
  /** Object numbers. */
  private readonly changed = new Set<number>();
  private readonly slots = new Map<Container, ContainerSlot>();

  private constructor(
    private readonly bytes: Uint8Array,
    private readonly written: PDFContext,
    /** The same objects, decrypted. */
    readonly context: PDFContext,
  ) {}

  static async read(bytes: Uint8Array, decrypted = bytes): Promise<WrittenFile> {
    const parse = (from: Uint8Array) => {
      // Otherwise, pdf-lib would copy the contents of every stream.
      const withoutCopies = Object.assign(from.subarray(), { slice: from.subarray });
      return PDFParser.forBytesWithOptions(withoutCopies, Number.POSITIVE_INFINITY, true).parseDocument();
    };
    const context = await parse(decrypted);
    return new WrittenFile(bytes, bytes === decrypted ? context : await parse(bytes), context);
  }

  get isChanged(): boolean {
    return this.changed.size > 0;
  }

  /**
   * Yields all values except numbers that can be reached from the file's root, once for each reference. Skips the
   * contents of values that are replaced meanwhile.
   */
  *entries(): Generator<Entry> {
    const { context, written, slots } = this;
    const [trailer, twin] = [context, written].map(({ trailerInfo: { Root, Info } }) => context.obj({ Root, Info }));
    slots.clear();
    // The loop adds containers while it runs.
    slots.set(trailer, { id: 0, twin, name: '', holder: trailer });
    for (const [container, slot] of slots) {
      const isInArray = container instanceof PDFArray;
      const entries: Iterable<[Key, PDFObject]> = isInArray ? container.asArray().entries() : container.entries();
      for (const [key, stated] of entries) {
        if (stated instanceof PDFNumber) continue;
        const value = context.lookup(stated) ?? PDFNull;
        const name = isInArray ? slot.name : String(key).slice(1);
        const holder = isInArray ? slot.holder : container;
        const above = isInArray ? slot.above : slot.name;
        yield { value, name, holder, above, isInArray, container, key, id: slot.id };
        const inner = containerOf(value);
        if (!inner || slots.has(inner) || container.get(key as never) !== stated) continue;
        const isOwn = stated instanceof PDFRef;
        const same = isOwn ? written.lookup(stated) : slot.twin?.get(key as never);
        const id = isOwn ? stated.objectNumber : slot.id;
        slots.set(inner, { id, twin: containerOf(same), name, holder, above });
      }
    }
  }

  /** `PDFNull` removes an entry from its dictionary. */
  set(container: Container, key: Key, value: PDFObject) {
    const { id = 0, twin } = this.slots.get(container) ?? {};
    if (!twin) throw new EngineError('other', 'The file could not be changed');
    this.changed.add(id);
    for (const target of new Set([container, twin])) {
      // The strings of an encrypted file are encrypted one by one, so a new one can only be empty.
      const entry = target !== container && isText(value) ? PDFString.of('') : value;
      if (target instanceof PDFArray) target.set(key as number, entry);
      else if (value === PDFNull) target.delete(key as PDFName);
      else target.set(key as PDFName, entry);
    }
  }

  /** Removes all `PDFNull` from a list. */
  closeGaps(list: PDFArray) {
    for (const target of new Set([list, this.slots.get(list)?.twin as PDFArray])) {
      for (let index = target.size() - 1; index >= 0; index--) if (target.get(index) === PDFNull) target.remove(index);
    }
  }

  /**
   * Appends the changed objects as an incremental update, so that all others keep their bytes. Until PDFium writes the
   * file again, it still contains the old ones.
   */
  async save(): Promise<Uint8Array<ArrayBuffer>> {
    const { bytes, written, changed } = this;
    const { prevStartXRef } = written.pdfFileDetails;
    const last = written.largestObjectNumber;
    const snapshot = new IncrementalDocumentSnapshot(last, changed, bytes.length, prevStartXRef, written);
    const update = await PDFWriter.forContextWithSnapshot(
      written,
      Number.POSITIVE_INFINITY,
      snapshot,
    ).serializeToBuffer();
    return concatBytes([bytes, update]);
  }
}
