/*
 * Turns a laid-out text block into PDF drawing operators and makes them the appearance of an
 * annotation. Text becomes one-byte codes for Helvetica, is drawn over its fill and border, and
 * goes through a matrix for the block's rotation. An outer form then applies the opacity.
 */
import { widthOfText } from '../../../annotations/textLayout';
import { uprightMatrix } from '../../../annotations/upright';
import type { TextBlock } from '../../protocol';
import { firstObject, type PdfObject, setAppearance } from '../appearance';
import type { Pdfium } from '../pdfium';

/** PDF's "WinAnsiEncoding", by character. */
const codes = new Map(
  Array.from(
    new TextDecoder('windows-1252').decode(Uint8Array.from({ length: 256 }, (_, code) => code)),
    (text, code) => [text, code],
  ),
);

/**
 * NFC joins a letter and its combining accent into one character that `codes` can hold. Characters
 * without a code become spaces, so "é→" gives "e920".
 */
const hexOf = (text: string) =>
  Array.from(text.normalize('NFC').replaceAll('\t', ' '), (character) => codes.get(character) ?? 0x20)
    .map((code) => code.toString(16).padStart(2, '0'))
    .join('');

/** Rounded, because PDF files can't contain numbers such as 1e-7. */
const write = (...numbers: number[]) => numbers.map((number) => Math.round(number * 1000) / 1000).join(' ');

const rgb = (color: string) => write(...[1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16) / 255));

function contentOf({ width, height, border, fill, color, fontSize, side, x, lines }: TextBlock): string {
  // A stroke is centred on its path, hence the inset by half the border: 100 by 50 with border 2
  // gives `1 1 98 48 re`.
  const frame = `${write(border / 2, border / 2, width - border, height - border)} re`;
  const startOf = (text: string) => x - { left: 0, center: 0.5, right: 1 }[side] * widthOfText(text, fontSize);
  return [
    fill ? `${rgb(fill)} rg ${frame} f` : '',
    border ? `${rgb(color)} RG ${write(border)} w ${frame} S` : '',
    `${rgb(color)} rg BT /Helv ${write(fontSize)} Tf`,
    ...lines.map(({ text, y }) => `1 0 0 -1 ${write(startOf(text), y)} Tm <${hexOf(text)}> Tj`),
    'ET',
  ].join('\n');
}

/** PDFium would break the lines differently, and cut off what is outside the annotation then. */
export function setTextAppearance(pdfium: Pdfium, annotation: number, block: TextBlock) {
  const [left, bottom, right, top] = block.box;
  const size: [number, number] = [right - left, top - bottom];
  const form = `/Type/XObject/Subtype/Form/BBox[0 0 ${write(...size)}]`;
  const matrix = write(...uprightMatrix([0, 0, ...size], block.rotation));
  const opacity = write(block.opacity);
  const transparent = `/ExtGState<</Opacity<</ca ${opacity}/CA ${opacity}>>>>`;
  const font = '/Font<</Helv<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>>>';
  // The second object is a transparency group, so the opacity applies to the finished drawing and
  // the fill doesn't show through the text. The first refers to it by number, so their order
  // matters.
  const objects: PdfObject[] = [
    [`${form}/Resources<<${transparent}/XObject<</Text ${firstObject + 1} 0 R>>>>`, '/Opacity gs /Text Do'],
    [`${form}/Group<</S/Transparency>>/Resources<<${font}>>`, `${matrix} cm\n${contentOf(block)}`],
  ];
  setAppearance(pdfium, annotation, size, objects);
}
