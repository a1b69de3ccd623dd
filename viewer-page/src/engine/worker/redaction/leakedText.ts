import {
  PDFArray,
  PDFDict,
  PDFHexString,
  PDFName,
  PDFNull,
  type PDFObject,
  PDFRawStream,
  PDFString,
} from '@cantoo/pdf-lib';
import type { ReadStream } from '../fileSyntax/decodedStreams';
import { decodeEntities, decodeStream, decodeText, decodeWithCommonEncodings } from '../fileSyntax/decodeText';
import { isText, type Place, type WrittenFile } from '../fileSyntax/WrittenFile';
import { isDistinctive, PhraseMatcher } from '../PhraseMatcher';

const has = ({ holder }: Place, ...names: string[]) => names.some((name) => holder.has(PDFName.of(name)));

/**
 * What screen readers say in place of a picture, a sign, a short form or a field's own name; and what other programs list
 * beside the pages: the names of layers, and what stands before the pages' numbers.
 */
const alternativeTextKeys = new Set(['ActualText', 'Alt', 'E', 'TU', 'Name', 'P']);

/** What comments and fields show, where people see it, and what programs need to draw letters and to find fields. */
const visibleOrRequiredKeys = new Set([
  ...['Contents', 'RC', 'Subj', 'T', 'NM', 'DA', 'DS', 'State', 'StateModel', 'EPDFCustom'],
  ...['Opt', 'CA', 'AC', 'Fields', 'Registry', 'Ordering', 'CharSet', 'Lang'],
]);

function isShown(place: Place) {
  const { name } = place;
  if (name === 'Title') return has(place, 'Parent');
  // Nobody sees what a link says of itself.
  if (name === 'Contents') return !has(place, 'A', 'Dest');
  // Some fields stand on no page, and parts of the text's structure have values, too.
  if (name === 'V') return has(place, 'Rect', 'Kids');
  return visibleOrRequiredKeys.has(name);
}

/** What programs keep of a page or field beside what it shows: copies, small pictures, values to go back to, titles. */
function isRedundantCopy(place: Place) {
  const { name } = place;
  if (name === 'DV' || name === 'RV') return has(place, 'FT', 'T', 'Parent');
  if (name === 'I') return has(place, 'Opt');
  if (name === 'Thumb') return has(place, 'Parent');
  // Of a part of the text's structure: fields, which also have names, show no kind.
  if (name === 'T') return has(place, 'S') && has(place, 'P') && !has(place, 'Subtype');
  return ['PieceInfo', 'XFA', 'NeedsRendering'].includes(name);
}

/** What pages show, where people see it and can black it out themselves, and what only tells how to draw or to work. */
const drawnOrNeededKeys = new Set([
  ...['Contents', 'V', 'RC', 'FontFile', 'FontFile2', 'FontFile3', 'ToUnicode', 'CIDToGIDMap', 'CIDSet', 'Encoding'],
  ...['UseCMap', 'JBIG2Globals', 'DestOutputProfile', 'JS'],
]);
/** What only forms, patterns, shadings, functions, halftones and colour profiles say of themselves. */
const factsOfDrawing = ['BBox', 'PatternType', 'ShadingType', 'FunctionType', 'HalftoneType', 'N'];

const isDrawnOrNeeded = ({ dict }: PDFRawStream, { name, above }: Place) =>
  drawnOrNeededKeys.has(name) ||
  ['AP', 'CharProcs'].includes(above?.name ?? '') ||
  ['/Form', '/Image'].includes(String(dict.get(PDFName.of('Subtype')))) ||
  factsOfDrawing.some((fact) => dict.has(PDFName.of(fact)));

/** Streams that no page shows: attached files, descriptions, and what programs keep for themselves. */
export function findHiddenStreams(file: WrittenFile): Map<PDFRawStream, Place> {
  const shown = new Map<PDFRawStream, Place>();
  const hidden = new Map<PDFRawStream, Place>();
  file.forEachValue((value, place) => {
    if (value instanceof PDFRawStream) (isDrawnOrNeeded(value, place) ? shown : hidden).set(value, place);
    return undefined;
  });
  for (const stream of shown.keys()) hidden.delete(stream);
  return hidden;
}

/**
 * The names of an invoice's parts, say, aren't what was written into them. Office documents part words anywhere, and scans
 * put each word into a part of its own.
 */
export function isRepeatedIn(written: string, matcher: PhraseMatcher): boolean {
  const text = decodeEntities(written);
  if (matcher.matches(text.replace(/<\/?[\w:.-]+/g, ' '))) return true;
  return text.includes('<') && ['', ' '].some((gap) => matcher.matches(text.replace(/<[^<>]*>/g, gap)));
}

/** What a script may repeat: the rest only tells what to do. */
const anyScriptText =
  /"(?:\\.|[^"\\\r\n])*"?|'(?:\\.|[^'\\\r\n])*'?|`[^`]*`?|\/\/.*|\/\*[\s\S]*?(?:\*\/|$)|\b\d[\d.]*/g;

function readAddress(written: string) {
  try {
    return decodeURIComponent(written);
  } catch {
    return written;
  }
}

/** The words that were blacked out, and whether something gives them away. */
class RedactedWords {
  readonly any: PhraseMatcher;
  readonly distinctive: PhraseMatcher;
  private unseen?: PhraseMatcher;
  private fieldNames?: Set<string>;

  constructor(
    private readonly file: WrittenFile,
    private readonly pages: () => Iterable<string>,
    words: string[],
  ) {
    this.any = new PhraseMatcher(words);
    this.distinctive = new PhraseMatcher(words.filter(isDistinctive));
  }

  /** Links and scripts go only for what no page says any more: the others would lose more than they hide. */
  isLeakedIn(written: string): boolean {
    const text = readAddress(written);
    if (!this.distinctive.matches(text)) return false;
    this.unseen ??= this.findUnseen();
    return this.unseen.matches(text);
  }

  isLeakedInScript(script: string): boolean {
    const texts = script.match(anyScriptText) ?? [];
    return texts.some((text) => this.isLeakedIn(text) && !this.isFieldName(text.slice(1, -1)));
  }

  private findUnseen(): PhraseMatcher {
    const unseen = new Set(this.distinctive.lines);
    for (const text of this.pages()) {
      for (const { line } of this.distinctive.find(text)) unseen.delete(line);
      if (unseen.size === 0) break;
    }
    return new PhraseMatcher(unseen);
  }

  /** Scripts call fields by their names, which stay. */
  private isFieldName(text: string): boolean {
    if (!this.fieldNames) {
      const names = new Set<string>();
      this.file.forEachValue((value, place) => {
        if (place.name === 'T' && isText(value) && has(place, 'FT', 'Kids', 'Parent')) names.add(decodeText(value));
        return undefined;
      });
      this.fieldNames = names;
    }
    const names = this.fieldNames;
    return text.split('.').every((part) => names.has(part));
  }
}

/** Where links lead that call a place by its name. */
function readDestinations({ context }: WrittenFile): Map<string, PDFArray> {
  const found = new Map<string, PDFArray>();
  const entryOf = (value: PDFObject | undefined, name: string) =>
    value instanceof PDFDict ? value.lookup(PDFName.of(name)) : undefined;
  const add = (name: string, written: PDFObject) => {
    const value = context.lookup(written);
    const place = value instanceof PDFDict ? entryOf(value, 'D') : value;
    if (place instanceof PDFArray) found.set(name, place);
  };
  const catalog = context.lookup(context.trailerInfo.Root);
  const older = entryOf(catalog, 'Dests');
  if (older instanceof PDFDict) for (const [name, value] of older.entries()) add(name.decodeText(), value);
  const nodes = new Set([entryOf(entryOf(catalog, 'Names'), 'Dests')]);
  for (const node of nodes) {
    const [kids, names] = [entryOf(node, 'Kids'), entryOf(node, 'Names')];
    if (kids instanceof PDFArray) for (const kid of kids.asArray()) nodes.add(context.lookup(kid));
    const pairs = names instanceof PDFArray ? names.asArray() : [];
    for (let at = 0; at + 1 < pairs.length; at += 2) {
      const name = context.lookup(pairs[at]);
      if (isText(name)) add(decodeText(name), pairs[at + 1]);
    }
  }
  return found;
}

/**
 * Takes out what keeps redacted contents unseen: copies of pages and fields, and every text that repeats the words where no
 * page shows it. `pages` gives what stands on them now.
 */
export function removeLeakedText(file: WrittenFile, read: ReadStream, words: string[], pages: () => Iterable<string>) {
  const redactedWords = new RedactedWords(file, pages, words);
  const { any, distinctive } = redactedWords;
  const destinations = readDestinations(file);
  /** Then links say themselves where they lead. */
  const isDestinationLeaked = [...destinations.keys()].some(distinctive.matches);

  const destinationOf = (value: PDFObject, place: Place) => {
    const isMeant = place.name === 'Dest' || (place.name === 'D' && has(place, 'S') && !has(place, 'F'));
    if (!isDestinationLeaked || !isMeant || place.isInArray) return undefined;
    if (value instanceof PDFName) return destinations.get(value.decodeText());
    return isText(value) ? destinations.get(decodeText(value)) : undefined;
  };
  const isLeaking = ([stream, { name, above }]: [PDFRawStream, Place]) => {
    // Attached files are somebody's own: where they say the words, nothing is blacked out.
    if (above?.name === 'EF') return false;
    const texts = [...decodeWithCommonEncodings(read(stream))];
    // Some descriptions hold a small picture of the page.
    if (name === 'Metadata' && /\bthumbnails\b/i.test(texts[0])) return true;
    return texts.some((text) => isRepeatedIn(text, name === 'Metadata' ? any : distinctive));
  };
  const redactText = (text: string, place: Place) => {
    // Half an address would lead elsewhere, and half a script do something else.
    if (place.name === 'URI') return redactedWords.isLeakedIn(text) ? '' : text;
    if (place.name === 'JS') return redactedWords.isLeakedInScript(text) ? '' : text;
    if (alternativeTextKeys.has(place.name)) return any.redactText(text);
    return isShown(place) ? text : distinctive.redactText(text);
  };

  const leaking = new Map([...findHiddenStreams(file)].filter(isLeaking));
  file.forEachValue((value, place) => {
    const { name, isInArray } = place;
    if (!isInArray && (isRedundantCopy(place) || (isDestinationLeaked && name === 'Dests'))) return PDFNull;
    const destination = destinationOf(value, place);
    if (destination) return destination;
    const stream = value instanceof PDFRawStream ? value : undefined;
    if (stream && leaking.has(stream) && !isInArray) return PDFNull;
    const text = isText(value) ? decodeText(value) : stream && name === 'JS' && decodeStream(read(stream));
    if (!text) return undefined;
    const rest = redactText(text, place);
    if (rest === text) return undefined;
    return rest ? PDFHexString.fromText(rest) : PDFString.of('');
  });
}
