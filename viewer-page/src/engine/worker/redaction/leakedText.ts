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
import { type Entry, isText, type Place, type WrittenFile } from '../fileSyntax/WrittenFile';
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
  ['AP', 'CharProcs'].includes(above ?? '') ||
  ['/Form', '/Image'].includes(String(dict.get(PDFName.of('Subtype')))) ||
  factsOfDrawing.some((fact) => dict.has(PDFName.of(fact)));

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

function withoutSeen(words: PhraseMatcher, pages: Iterable<string>): PhraseMatcher {
  const unseen = new Set(words.lines);
  for (const text of pages) {
    for (const { line } of words.find(text)) unseen.delete(line);
    if (unseen.size === 0) break;
  }
  return new PhraseMatcher(unseen);
}

/** What has to be known of the whole file before anything in it goes. */
function survey(file: WrittenFile) {
  const shown = new Set<PDFRawStream>();
  /** Streams that no page shows: attached files, descriptions, and what programs keep for themselves. */
  const hidden = new Map<PDFRawStream, Place>();
  const fieldNames = new Set<string>();
  /** Where links lead that call a place by its name. */
  const destinations = new Map<string, PDFArray>();
  const addDestination = (name: string, value: PDFObject | undefined) => {
    const place = value instanceof PDFDict ? value.lookup(PDFName.of('D')) : value;
    if (place instanceof PDFArray) destinations.set(name, place);
  };
  for (const entry of file.entries()) {
    const { value, name, key, above } = entry;
    if (value instanceof PDFRawStream) {
      if (isDrawnOrNeeded(value, entry)) shown.add(value);
      else hidden.set(value, entry);
    } else if (name === 'T' && isText(value) && has(entry, 'FT', 'Kids', 'Parent')) fieldNames.add(decodeText(value));
    else if (name === 'Names' && value instanceof PDFArray) {
      for (let at = 0; at < value.size(); at += 2) {
        const called = value.lookup(at);
        if (isText(called)) addDestination(decodeText(called), value.lookup(at + 1));
      }
    } else if (above === 'Dests' && key instanceof PDFName) addDestination(key.decodeText(), value);
  }
  for (const stream of shown) hidden.delete(stream);
  return { hidden, fieldNames, destinations };
}

/**
 * Takes out what keeps redacted contents unseen: copies of pages and fields, and every text that repeats the words where no
 * page shows it. `pages` gives what stands on them now. Returns the streams that no page shows.
 */
export function removeLeakedText(file: WrittenFile, read: ReadStream, words: string[], pages: Iterable<string>) {
  const any = new PhraseMatcher(words);
  const distinctive = new PhraseMatcher(words.filter(isDistinctive));
  const { hidden, fieldNames, destinations } = survey(file);
  /** Then links say themselves where they lead. */
  const isDestinationLeaked = [...destinations.keys()].some(distinctive.matches);

  const isLeaking = ([stream, { name, above }]: [PDFRawStream, Place]) => {
    // Attached files are somebody's own: where they say the words, nothing is blacked out.
    if (above === 'EF') return false;
    const texts = [...decodeWithCommonEncodings(read(stream))];
    // Some descriptions hold a small picture of the page.
    if (name === 'Metadata' && /\bthumbnails\b/i.test(texts[0])) return true;
    return texts.some((text) => isRepeatedIn(text, name === 'Metadata' ? any : distinctive));
  };
  const leaking = new Map([...hidden].filter(isLeaking));

  let unseen: PhraseMatcher | undefined;
  /** Links and scripts go only for what no page says any more: the others would lose more than they hide. */
  const isUnseen = (written: string) => {
    const text = readAddress(written);
    if (!distinctive.matches(text)) return false;
    unseen ??= withoutSeen(distinctive, pages);
    return unseen.matches(text);
  };
  /** Scripts call fields by their names, which stay. */
  const isFieldName = (text: string) => text.split('.').every((part) => fieldNames.has(part));
  const isInScript = (script: string) =>
    (script.match(anyScriptText) ?? []).some((text) => isUnseen(text) && !isFieldName(text.slice(1, -1)));
  const redactText = (text: string, place: Place) => {
    // Half an address would lead elsewhere, and half a script do something else.
    if (place.name === 'URI') return isUnseen(text) ? '' : text;
    if (place.name === 'JS') return isInScript(text) ? '' : text;
    if (alternativeTextKeys.has(place.name)) return any.redactText(text);
    return isShown(place) ? text : distinctive.redactText(text);
  };
  /** What takes the place of a value, if it can't stay. */
  const redact = (entry: Entry): PDFObject | undefined => {
    const { value, name, isInArray } = entry;
    const stream = value instanceof PDFRawStream ? value : undefined;
    if (!isInArray && (isRedundantCopy(entry) || (stream && leaking.has(stream)))) return PDFNull;
    const text = isText(value) ? decodeText(value) : stream && name === 'JS' ? decodeStream(read(stream)) : '';
    if (isDestinationLeaked && !isInArray) {
      if (name === 'Dests') return PDFNull;
      const isDestination = name === 'Dest' || (name === 'D' && has(entry, 'S') && !has(entry, 'F'));
      const called = value instanceof PDFName ? value.decodeText() : text;
      const destination = isDestination && destinations.get(called);
      if (destination) return destination;
    }
    const rest = text && redactText(text, entry);
    if (rest === text) return undefined;
    return rest ? PDFHexString.fromText(rest) : PDFString.of('');
  };
  for (const entry of file.entries()) {
    const changed = redact(entry);
    if (changed) file.set(entry.container, entry.key, changed);
  }
  return hidden.keys();
}
