import {
  PDFArray,
  type PDFContext,
  PDFDict,
  PDFHexString,
  PDFName,
  PDFNull,
  PDFNumber,
  type PDFObject,
  PDFParser,
  PDFRawStream,
  PDFRef,
  PDFString,
} from '@cantoo/pdf-lib';
import { EngineError } from '../../protocol';
import { bytesToBinaryString } from './bytes';
import { keepReachable } from './compactFile';
import { type Change, readLayout, type StoredObject, writeFileOf } from './fileLayout';
import { type Part, partsOf, type Value } from './ValueReader';

type Container = PDFDict | PDFArray;
type Key = PDFName | number;

/** Under which name a value stands, also where a list lies between, and in which dictionary. */
export interface Place {
  name: string;
  holder: PDFDict;
  isInArray: boolean;
  /** That of the dictionary. */
  above?: Place;
}

interface Edit {
  path: Key[];
  /** Nothing where the entry goes. */
  text: string;
  isNew: boolean;
}

export const isText = (value: unknown): value is PDFString | PDFHexString =>
  value instanceof PDFString || value instanceof PDFHexString;

/** A name as the package reads it from a file, without its slash. */
export const readName = (written: string) =>
  PDFName.of(written.replace(/#([\dA-Fa-f]{2})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16))));

function changesFor({ bytes }: StoredObject, object: Value, edits: Edit[]): Change[] {
  const known = new Map<number, Map<Key, Part>>();
  const follow = (value: Value, key: Key): Part => {
    const keyOf = ({ nameStart, nameEnd }: Part, index: number) =>
      nameStart < nameEnd ? readName(bytesToBinaryString(bytes.subarray(nameStart + 1, nameEnd))) : index;
    const parts = known.get(value.start) ?? new Map(partsOf(bytes, value).map((part, at) => [keyOf(part, at), part]));
    known.set(value.start, parts);
    const part = parts.get(key);
    if (!part) throw new EngineError('other', 'The file could not be changed');
    return part;
  };
  return edits.map(({ path, text, isNew }) => {
    const container = path.slice(0, -1).reduce(follow, object);
    const [key] = path.slice(-1);
    const inside = container.start + 2;
    if (isNew) return { start: inside, end: inside, text: `${key}${text}` };
    const { nameStart, start, end } = follow(container, key);
    return { start: text ? start : nameStart, end, text };
  });
}

/** A file as the engine has written it, read as objects. All that isn't changed keeps its bytes. */
export class WrittenFile {
  private readonly edits = new Map<number, Edit[]>();
  /** The number of an object, or where it stands within another one. */
  private readonly places = new Map<unknown, PDFRef | { container: Container; key: Key }>();

  private constructor(
    private readonly bytes: Uint8Array,
    /** The same without protection. */
    readonly decrypted: Uint8Array,
    readonly context: PDFContext,
  ) {}

  static async read(bytes: Uint8Array, decrypted = bytes): Promise<WrittenFile> {
    const parser = PDFParser.forBytesWithOptions(decrypted, Number.POSITIVE_INFINITY, true);
    return new WrittenFile(bytes, decrypted, await parser.parseDocument());
  }

  get isChanged(): boolean {
    return this.edits.size > 0;
  }

  /**
   * Gives all values but numbers that can be reached from the file's root, each as often as something refers to it. What
   * `change` returns takes the place of the value.
   */
  forEachValue(change: (value: PDFObject, place: Place) => PDFObject | undefined) {
    const { context, places } = this;
    // It grows while it is gone through.
    const containers = new Map<Container, Place | undefined>();
    const enter = (written: PDFObject, value: PDFObject, container: Container, key: Key, place?: Place) => {
      const inner = value instanceof PDFRawStream ? value.dict : value;
      if (!(inner instanceof PDFDict || inner instanceof PDFArray) || containers.has(inner)) return;
      containers.set(inner, place);
      places.set(inner, written instanceof PDFRef ? written : { container, key });
    };
    const visit = (written: PDFObject, container: Container, key: Key, place: Place) => {
      const value = context.lookup(written) ?? PDFNull;
      const changed = change(value, place);
      if (changed) this.set(container, key, changed);
      else enter(written, value, container, key, place);
    };
    const trailer = context.obj({ Root: context.trailerInfo.Root, Info: context.trailerInfo.Info });
    containers.set(trailer, undefined);
    for (const [container, above] of containers) {
      if (container instanceof PDFDict) {
        for (const [key, written] of container.entries()) {
          if (written instanceof PDFNumber) continue;
          visit(written, container, key, { name: key.asString().slice(1), holder: container, isInArray: false, above });
        }
      } else if (above) {
        const place = { ...above, isInArray: true };
        for (let index = 0; index < container.size(); index++) {
          const written = container.get(index);
          if (!(written instanceof PDFNumber)) visit(written, container, index, place);
        }
      }
    }
  }

  /** Of an entry that becomes null, nothing stays. */
  set(container: Container, key: Key, value: PDFObject) {
    const path = [key];
    let place = this.places.get(container);
    for (; place && !(place instanceof PDFRef); place = this.places.get(place.container)) path.unshift(place.key);
    if (!place) throw new EngineError('other', 'The file could not be changed');
    const isGone = value === PDFNull && key instanceof PDFName;
    // A protected file's texts are locked one by one: new ones can only be empty.
    const text = isText(value) && this.bytes !== this.decrypted ? '()' : String(value);
    const isNew = container instanceof PDFDict && !container.has(key as PDFName);
    const edits = this.edits.get(place.objectNumber) ?? [];
    this.edits.set(place.objectNumber, edits);
    edits.push({ path, text: isGone ? '' : text, isNew });
    if (container instanceof PDFArray) container.set(key as number, value);
    else if (isGone) container.delete(key);
    else container.set(key as PDFName, value);
  }

  /** Without what nothing refers to any more. */
  save(): Uint8Array<ArrayBuffer> {
    const layout = readLayout(this.bytes);
    if (!layout) throw new EngineError('other', 'The file could not be written');
    keepReachable(layout, (object, value) => changesFor(object, value, this.edits.get(object.id) ?? []));
    return writeFileOf(layout);
  }
}
