import type { PdfDocumentObject } from '@embedpdf/models';
import { readObjects, referencesIn } from '../fileSyntax/compactFile';
import { withDecodedStreams } from '../fileSyntax/decodedStreams';
import { type EntryPath, readValues, type Value } from '../fileSyntax/objectSyntax';
import {
  anyPdfString,
  decodeEntities,
  decodePdfName,
  decodePdfString,
  encodePdfString,
  readStreamText,
} from '../fileSyntax/pdfStrings';
import { readNamedDestinations } from '../namedDestinations';
import { isDistinctive, PhraseMatcher } from '../PhraseMatcher';
import type { Pdfium } from '../pdfium';
import { readPlainText } from '../text';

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

function isShown({ name, names }: EntryPath) {
  if (name === 'Title') return names.has('Parent');
  // Nobody sees what a link says of itself.
  if (name === 'Contents') return !names.has('A') && !names.has('Dest');
  // Some fields stand on no page, and parts of the text's structure have values, too.
  if (name === 'V') return names.has('Rect') || names.has('Kids');
  return visibleOrRequiredKeys.has(name);
}

const textOfItsOwn = /\/(JS|Metadata)\s+(\d+)\s+\d+\s+R\b/g;
/** What a script may repeat: the rest only tells what to do. */
const anyScriptText = /"(?:\\.|[^"\\\r\n])*"|'(?:\\.|[^'\\\r\n])*'|`[^`]*`|\/\/.*|\/\*[\s\S]*?\*\/|\b\d[\d.]*/g;
/** A text or list that doesn't stand in a dictionary. */
const isLoose = /^\d+ \d+ obj\s*([[(]|<(?!<))/;
const mayHide = /\/(JS|Metadata|URI)\b/;
const mayLead = /\/(Dest|D)\b/;

const referenceIn = (written: string) => Number(/^(\d+) \d+ R$/.exec(written)?.[1]);

/** Where the objects are referred to. */
function entryPathsOf(ids: ReadonlySet<number>, objects: Iterable<string>): Map<number, EntryPath> {
  const places = new Map<number, EntryPath>();
  for (const object of ids.size > 0 ? objects : []) {
    if (!referencesIn(object).some((id) => ids.has(id))) continue;
    for (const value of readValues(object)) {
      const id = referenceIn(value.written);
      if (ids.has(id)) places.set(id, value);
    }
  }
  return places;
}

function readAddress(written: string) {
  try {
    return decodeURIComponent(written);
  } catch {
    return written;
  }
}

function readFieldName(object: string) {
  const [, name] = (/\/(FT|Kids|Parent)\b/.test(object) && /\/T\s*(\(.*?[^\\]\)|<[^<>]+>)/s.exec(object)) || [];
  return name && decodePdfString(name);
}

/** The words that were blacked out, and whether something gives them away. */
class RedactedWords {
  readonly any: PhraseMatcher;
  readonly distinctive: PhraseMatcher;
  private unseen?: PhraseMatcher;
  private fieldNames?: Set<string | undefined>;

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    private readonly objects: ReadonlyMap<number, string>,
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
    for (const { index } of this.file.pages) {
      if (unseen.size === 0) break;
      for (const { line } of this.distinctive.find(readPlainText(this.pdfium, this.file, index))) unseen.delete(line);
    }
    return new PhraseMatcher(unseen);
  }

  /** Scripts call fields by their names, which stay. */
  private isFieldName(text: string): boolean {
    this.fieldNames ??= new Set(Array.from(this.objects.values(), readFieldName));
    return text.split('.').every((part) => this.fieldNames?.has(part));
  }
}

/** Scripts and descriptions that stand by themselves and give the words away. */
function findLeakingStreams(
  pdfium: Pdfium,
  decrypted: Uint8Array,
  objects: ReadonlyMap<number, string>,
  words: RedactedWords,
): Set<number> {
  const streams = new Map(
    Array.from(objects.values(), (object) =>
      Array.from(object.matchAll(textOfItsOwn), ([, name, id]) => [Number(id), name] as const),
    ).flat(),
  );
  const isLeaking = (name: string, text: string) => {
    if (name === 'JS') return words.isLeakedInScript(text);
    // Some descriptions hold a small picture of the page.
    return words.any.matches(decodeEntities(text)) || /\bthumbnails\b/i.test(text);
  };
  return withDecodedStreams(
    pdfium,
    decrypted,
    streams.keys(),
    (read) => new Set([...streams].flatMap(([id, name]) => (isLeaking(name, readStreamText(read(id))) ? id : []))),
  );
}

/**
 * Finds what repeats the words where no page shows it: what each object's values have to become, by their place in it.
 * `decrypted` is the file without protection.
 */
export function findLeakedText(pdfium: Pdfium, file: PdfDocumentObject, decrypted: Uint8Array, words: string[]) {
  const objects = readObjects(decrypted);
  const redactedWords = new RedactedWords(pdfium, file, objects, words);
  const { any, distinctive } = redactedWords;
  const leakingStreams = findLeakingStreams(pdfium, decrypted, objects, redactedWords);
  const containsOne = (object: string, matcher: PhraseMatcher) =>
    object.match(anyPdfString)?.some((written) => matcher.matches(decodePdfString(written)));
  const repeating = new Map([...objects].filter(([, object]) => containsOne(object, any)));
  const isNameTold =
    [...repeating.values()].some((object) => containsOne(object, distinctive)) ||
    [...objects.values()].some((object) => distinctive.matches(decodePdfName(object)));
  // Reports have thousands of places, and the engine takes long to tell them.
  const places = isNameTold ? readNamedDestinations(pdfium, file) : new Map<string, string>();
  /** Then links say themselves where they lead. */
  const isDestinationLeaked = [...places.keys()].some(distinctive.matches);

  const newValue = ({ written, isInArray }: Value, place: EntryPath): string | undefined => {
    const { name, names } = place;
    if (leakingStreams.has(referenceIn(written))) return name === 'JS' ? '()' : 'null';
    const isName = written.startsWith('/');
    if (!isName && !/^[(<]/.test(written)) return undefined;
    const text = isName ? decodePdfName(written.slice(1)) : decodePdfString(written);
    const isDestination = !isInArray && (name === 'Dest' || (name === 'D' && names.has('S') && !names.has('F')));
    if (isDestinationLeaked && isDestination && places.has(text)) return places.get(text);
    if (isName) return undefined;
    // Half an address would lead elsewhere, and half a script do something else.
    if (name === 'URI') return redactedWords.isLeakedIn(text) ? '()' : undefined;
    if (name === 'JS') return redactedWords.isLeakedInScript(text) ? '()' : undefined;
    if (!alternativeTextKeys.has(name) && isShown(place)) return undefined;
    const rest = (alternativeTextKeys.has(name) ? any : distinctive).redactText(text);
    return rest === text ? undefined : encodePdfString(rest);
  };

  // Taking an object apart takes much longer than a look at its texts.
  const concerned = Array.from(objects).filter(
    ([id, object]) => repeating.has(id) || mayHide.test(object) || (isDestinationLeaked && mayLead.test(object)),
  );
  const loose = entryPathsOf(
    new Set(concerned.flatMap(([id, object]) => (isLoose.test(object) ? id : []))),
    objects.values(),
  );
  const changes = new Map<number, ReadonlyMap<number, string>>();
  for (const [id, object] of concerned) {
    const found = readValues(object).flatMap((value, at) => {
      const next = newValue(value, (!value.name && loose.get(id)) || value);
      return next === undefined ? [] : [[at, next] as const];
    });
    if (found.length > 0) changes.set(id, new Map(found));
  }
  return { changes, isDestinationLeaked };
}
