import { type PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib';

/** Random number generator from 0 to 1 with a seed, so that failures can be reproduced. */
function sequenceFrom(seed: number) {
  let state = Math.imul(seed, 0x9e37_79b9);
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}

const numbers = ['0', '-1', '12', '200', '0.01', '0.25', '-2800', '2800', '1e7', '1e-9'];
const words = ['cloudy', 'dash', 'dash', '90', 'OpenArrow', 'centered', '#FF0000', 'constructor', 'Infinity', 'NaN'];
const pieces = [
  ...[
    '4',
    '.',
    '<',
    '&',
    ' ',
    'i ',
    'a\n',
    '\r',
    '\u200b\ufeff',
    '語',
    'e\u0301',
    '😀',
    'שלום ',
    '1,',
    '{"a":',
    '. 4 1 rg ',
  ],
];

/** Generates random values, many of them invalid. */
class Random {
  constructor(private readonly next: () => number) {}

  happens = (share: number) => this.next() < share;
  oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(this.next() * values.length)];
  someOf = <Value>(values: readonly Value[]) => values.filter(() => this.happens(0.4));

  text() {
    const piece = this.oneOf(pieces);
    return piece.repeat(Math.ceil(this.oneOf([1, 30, 3000, 100_000]) / piece.length));
  }

  list(count = this.oneOf([2, 4, 8, 2000])): string[] {
    const isOrdinary = this.happens(0.5);
    return Array.from({ length: count }, () =>
      isOrdinary ? String(Math.floor(this.next() * 400)) : this.oneOf(numbers),
    );
  }

  strokes = () => Array.from({ length: this.oneOf([1, 3, 900]) }, () => this.list(4));
}

const kinds = [
  ...['text', 'freetext', 'stamp', 'ink', 'highlight', 'underline', 'squiggly', 'strikeout', 'square', 'circle'],
  ...['zurava', 'line', 'polyline', 'polygon', 'tick', 'cross', 'star', 'unknown', 'constructor'],
];
const lists = ['coords', 'vertices', 'start', 'end', 'callout', 'dashes'];
const values = [
  ...['width', 'style', 'intensity', 'rotation', 'opacity', 'color', 'TextColor', 'interior-color', 'head', 'tail'],
  ...['justification', 'icon', 'state', 'date', 'creationdate', 'title', 'subject', 'flags', 'unknown'],
];
const texts = ['contents', 'defaultappearance', 'defaultstyle', 'vertices', 'imagedata', 'unknown'];

const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '"': '&quot;' };
const escapeText = (text: string) => text.replace(/[&<"]/g, (character) => references[character]);

/** Returns an XFDF command with a random annotation on the first page, as if sent by another user. */
export function randomAnnotation(seed: number): string {
  const random = new Random(sequenceFrom(seed));
  const kind = kinds[seed % kinds.length];
  const attributes = [
    ['rect', random.list(4).join()],
    ...random.someOf(lists).map((name) => [name, random.happens(0.1) ? random.text() : random.list().join()]),
    ...random
      .someOf(values)
      .map((name) => [name, random.happens(0.1) ? random.text() : random.oneOf([...numbers, ...words])]),
  ].map(([name, value]) => `${name}="${escapeText(value)}"`);
  const inside = random.someOf(texts).map((name) => `<${name}>${escapeText(random.text())}</${name}>`);
  const strokes = random.strokes().map((stroke) => `<gesture>${stroke}</gesture>`);
  const data = `<trn-custom-data bytes="${escapeText(random.text())}"/>`;
  return `<${kind} name="${seed}" page="0" ${attributes.join(' ')}>${inside.join('')}<inklist>${strokes.join('')}</inklist>${data}</${kind}>`;
}

const subtypes = [
  ...['Text', 'FreeText', 'Stamp', 'Ink', 'Highlight', 'Underline', 'Squiggly', 'StrikeOut', 'Square', 'Circle'],
  ...['Line', 'PolyLine', 'Polygon'],
];

/** Adds a random annotation to the first page of the PDF, as if written by another program. */
export function addRandomAnnotation(file: PDFDocument, seed: number) {
  const random = new Random(sequenceFrom(seed));
  const list = (count?: number) => random.list(count).map(Number);
  const text = () => PDFHexString.fromText(random.text());
  const annotation = file.context.obj({
    Type: 'Annot',
    Subtype: subtypes[seed % subtypes.length],
    NM: PDFHexString.fromText(String(seed)),
    Rect: list(4),
    C: [1, 0, 0],
    BS: { W: list(1)[0], S: 'D', D: list(2) },
    BE: { S: random.oneOf(['S', 'C']), I: list(1)[0] },
    QuadPoints: list(),
    Vertices: list(),
    L: list(4),
    InkList: random.strokes().map((stroke) => stroke.map(Number)),
  });
  const names = random.someOf(['Contents', 'DA', 'DS', 'RC', 'T', 'Subj', 'M', 'CreationDate']);
  for (const name of names) annotation.set(PDFName.of(name), text());
  file.getPage(0).node.addAnnot(file.context.register(annotation));
}
