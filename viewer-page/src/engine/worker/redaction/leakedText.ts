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
import type { ReadStream } from '../fileObjects/decodedStreams';
import { decodeEntities, decodeStream, decodeText, decodeWithCommonEncodings } from '../fileObjects/decodeText';
import { type Entry, isText, type Slot, type WrittenFile } from '../fileObjects/WrittenFile';
import { isDistinctive, PhraseMatcher } from '../PhraseMatcher';

const has = ({ holder }: Slot, ...names: string[]) => names.some((name) => holder.has(PDFName.of(name)));

/** Alternative text for screen readers, names of layers, and prefixes of page numbers. */
const alternativeTextKeys = new Set(['ActualText', 'Alt', 'E', 'TU', 'Name', 'P']);

/** Text of annotations and fields that the user can see and redact, and strings that fonts and forms need. */
const visibleOrRequiredKeys = new Set([
  ...['Contents', 'RC', 'Subj', 'T', 'NM', 'DA', 'DS', 'State', 'StateModel', 'EPDFCustom'],
  ...['Opt', 'CA', 'AC', 'Fields', 'Registry', 'Ordering', 'CharSet', 'Lang'],
]);

/** Other values aren't visible: those of groups of fields, of a field's separate widgets, and of structure elements. */
function hasWidget(field: PDFDict) {
  const kids = field.lookup(PDFName.of('Kids'));
  const widget = kids instanceof PDFArray ? kids.lookup(0) : field;
  const isNamed = (part: PDFDict) => part.has(PDFName.of('T'));
  if (!(widget instanceof PDFDict) || !widget.has(PDFName.of('Rect'))) return false;
  return isNamed(field) && (widget === field || !isNamed(widget));
}

function isShown(slot: Slot) {
  const { name } = slot;
  if (name === 'Title') return has(slot, 'Parent');
  // The description of a link isn't visible.
  if (name === 'Contents') return !has(slot, 'A', 'Dest');
  if (name === 'V') return hasWidget(slot.holder);
  return visibleOrRequiredKeys.has(name);
}

/** Data that programs store beside the visible page or field: copies, thumbnails, default values, titles. */
function isRedundantCopy(slot: Slot) {
  const { name } = slot;
  if (name === 'DV' || name === 'RV') return has(slot, 'FT', 'T', 'Parent');
  if (name === 'I') return has(slot, 'Opt');
  if (name === 'Thumb') return has(slot, 'Parent');
  // This is the title of a structure element. Fields have a `T`, too, but no `S`.
  if (name === 'T') return has(slot, 'S') && has(slot, 'P') && !has(slot, 'Subtype');
  return ['PieceInfo', 'XFA', 'NeedsRendering'].includes(name);
}

/** Streams that the user can see on the page and redact there, and those needed for rendering or scripts. */
const drawnOrNeededKeys = new Set([
  ...['Contents', 'V', 'RC', 'FontFile', 'FontFile2', 'FontFile3', 'ToUnicode', 'CIDToGIDMap', 'CIDSet', 'Encoding'],
  ...['UseCMap', 'JBIG2Globals', 'DestOutputProfile', 'JS'],
]);
/** Only form XObjects, patterns, shadings, functions, halftones and colour profiles have these entries. */
const factsOfDrawing = ['BBox', 'PatternType', 'ShadingType', 'FunctionType', 'HalftoneType', 'N'];

const isDrawnOrNeeded = ({ dict }: PDFRawStream, { name, above }: Slot) =>
  drawnOrNeededKeys.has(name) ||
  ['AP', 'CharProcs'].includes(above ?? '') ||
  ['/Form', '/Image'].includes(String(dict.get(PDFName.of('Subtype')))) ||
  factsOfDrawing.some((fact) => dict.has(PDFName.of(fact)));

/**
 * Ignores the names of XML elements. Also searches without the tags, because office documents split words anywhere, and
 * scans have one element for each word.
 */
export function isRepeatedIn(written: string, matcher: PhraseMatcher): boolean {
  const text = decodeEntities(written);
  if (matcher.matches(text.replace(/<\/?[\w:.-]+/g, ' '))) return true;
  return text.includes('<') && ['', ' '].some((gap) => matcher.matches(text.replace(/<[^<>]*>/g, gap)));
}

/** Strings, comments and numbers. Only these can repeat redacted text. */
const anyScriptText =
  /"(?:\\.|[^"\\\r\n])*"?|'(?:\\.|[^'\\\r\n])*'?|`[^`]*`?|\/\/.*|\/\*[\s\S]*?(?:\*\/|$)|\b\d[\d.]*/g;

function decodeUrl(written: string) {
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

/** Collects what must be known about the whole file before anything is removed. */
function survey(file: WrittenFile) {
  const shown = new Set<PDFRawStream>();
  /** Streams that no page shows: embedded files, metadata and private data of other programs. */
  const hidden = new Map<PDFRawStream, Slot>();
  /** Names of embedded files. */
  const attachments = new Map<PDFObject | undefined, string>();
  const fieldNames = new Set<string>();
  /** Named destinations. */
  const destinations = new Map<string, PDFArray>();
  const addDestination = (name: string, value: PDFObject | undefined) => {
    const destination = value instanceof PDFDict ? value.lookup(PDFName.of('D')) : value;
    if (destination instanceof PDFArray) destinations.set(name, destination);
  };
  for (const entry of file.entries()) {
    const { value, name, key, above } = entry;
    if (value instanceof PDFRawStream) {
      if (isDrawnOrNeeded(value, entry)) shown.add(value);
      else hidden.set(value, entry);
    } else if (name === 'EF' && value instanceof PDFDict) {
      const called = ['UF', 'F'].map((key) => entry.holder.lookup(PDFName.of(key))).find(isText);
      for (const content of value.values())
        attachments.set(file.context.lookup(content), called ? decodeText(called) : '');
    } else if (name === 'T' && isText(value) && has(entry, 'FT', 'Kids', 'Parent')) fieldNames.add(decodeText(value));
    else if (name === 'Names' && value instanceof PDFArray) {
      for (let at = 0; at < value.size(); at += 2) {
        const called = value.lookup(at);
        if (isText(called)) addDestination(decodeText(called), value.lookup(at + 1));
      }
    } else if (above === 'Dests' && key instanceof PDFName) addDestination(key.decodeText(), value);
  }
  for (const stream of shown) hidden.delete(stream);
  return { hidden, attachments, fieldNames, destinations };
}

/**
 * Removes redacted content that no page shows: copies of pages and fields, and all text that repeats `words`. `pages`
 * is the text that the pages still contain. Returns the streams that no page shows, with the names of embedded files.
 */
export function removeLeakedText(file: WrittenFile, read: ReadStream, words: string[], pages: Iterable<string>) {
  const any = new PhraseMatcher(words);
  const distinctive = new PhraseMatcher(words.filter(isDistinctive));
  const { hidden, attachments, fieldNames, destinations } = survey(file);
  /** If the name of a destination repeats redacted text, links get explicit destinations instead of names. */
  const isDestinationLeaked = [...destinations.keys()].some(distinctive.matches);

  const isLeaking = ([stream, { name, above }]: [PDFRawStream, Slot]) => {
    // Embedded files are never changed. If one contains redacted text, the redaction fails.
    if (above === 'EF') return false;
    const texts = [...decodeWithCommonEncodings(read(stream))];
    // Some metadata contains a thumbnail of the page.
    if (name === 'Metadata' && /\bthumbnails\b/i.test(texts[0])) return true;
    return texts.some((text) => isRepeatedIn(text, name === 'Metadata' ? any : distinctive));
  };
  const leaking = new Map([...hidden].filter(isLeaking));

  let unseen: PhraseMatcher | undefined;
  /**
   * Links and scripts are only removed if no page contains the text any more. Otherwise, that would break them and hide
   * nothing.
   */
  const isUnseen = (written: string) => {
    const text = decodeUrl(written);
    if (!distinctive.matches(text)) return false;
    unseen ??= withoutSeen(distinctive, pages);
    return unseen.matches(text);
  };
  /** Scripts refer to fields by their names, which stay. */
  const isFieldName = (text: string) => text.split('.').every((part) => fieldNames.has(part));
  const isInScript = (script: string) =>
    (script.match(anyScriptText) ?? []).some((text) => isUnseen(text) && !isFieldName(text.slice(1, -1)));
  const redactText = (text: string, slot: Slot) => {
    // A partly redacted URL would lead elsewhere, and a partly redacted script would do something else.
    if (slot.name === 'URI') return isUnseen(text) ? '' : text;
    if (slot.name === 'JS') return isInScript(text) ? '' : text;
    if (alternativeTextKeys.has(slot.name)) return any.redactText(text);
    return isShown(slot) ? text : distinctive.redactText(text);
  };
  /** Returns the replacement for a value, or undefined if it can stay. */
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
  return Array.from(hidden.keys(), (stream) => ({ stream, name: attachments.get(stream) }));
}
