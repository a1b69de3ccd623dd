/*
 * Checks the way of annotations from XFDF through the engine's form and back, and the
 * transformation of their coordinates. Most tests parse a command, convert it with
 * `toPdfAnnotation` and compare the result, or what `fromPdfAnnotation` reads from it. Some change
 * the converted annotation in between, as another program would.
 */
import type { PdfInkAnnoObject } from '@embedpdf/models';
import type { PageInfo } from '../engine/protocol';
import { boxOf, transformAnnotation } from './geometry';
import { fromPdfAnnotation, toPdfAnnotation } from './pdfAnnotation';
import { makeElement, readCommand, withAttributes, withCustomData, type XfdfElement } from './XfdfElement';

/**
 * The corner isn't at zero and the page is turned, so a conversion that ignores either gives
 * different numbers.
 */
const page: PageInfo = { key: 7, left: 20, bottom: 30, width: 400, height: 600, turns: 1 };

/**
 * The cast hides that the result is undefined if the command can't be read or contains no
 * annotation.
 */
const parse = (inside: string): XfdfElement =>
  readCommand(`<xfdf><add>${inside}</add></xfdf>`)?.annotations[0] as XfdfElement;

const common = 'name="n" title="a@b.c" date="D:20240102030405Z" color="#FF0000" opacity="0.5" flags="print"';

/**
 * Includes kinds without an equivalent in PDF, such as the tick, which only survive through the
 * stored copy of the element.
 */
const commands = {
  highlight: `<highlight ${common} rect="30,40,130,60" coords="30,60,130,60,30,40,130,40"/>`,
  ink: `<ink ${common} width="3" rect="30,40,130,60"><inklist><gesture>31,41;60,55;129,59</gesture></inklist></ink>`,
  arrow: `<line ${common} width="2" rect="30,40,130,60" start="35,45" end="125,55" tail="OpenArrow"/>`,
  cloud: `<polygon ${common} width="2" style="cloudy" intensity="2" rect="30,40,130,90"><vertices>35,45;125,45;80,85</vertices></polygon>`,
  tick: `<tick ${common} rect="30,40,60,70"/>`,
  text: `<freetext ${common} TextColor="#112233" rect="30,40,130,60"><contents>Hello</contents></freetext>`,
  ellipse: `<zurava ${common} width="2" rect="30,40,130,60"/>`,
};

describe('annotations in files', () => {
  it.each(Object.entries(commands))('are read exactly as they were written: %s', (_, text) => {
    const element = parse(text);
    const annotation = toPdfAnnotation(element, page, 3);
    expect(annotation).toMatchObject({ id: 'n', pageIndex: 3, author: 'a@b.c' });
    // Date and box are unchanged here, so the element comes from the stored copy and not from the
    // standard entries.
    expect(fromPdfAnnotation('n', annotation, page)).toEqual(element);
  });

  it('are read again if another program has changed them', () => {
    const annotation = toPdfAnnotation(parse(commands.ink), page, 0);
    // Only the rect changes. It is then more than 0.5 away from the stored box, which makes the
    // stored copy invalid.
    const moved = { ...annotation, rect: { ...annotation.rect, origin: { x: 100, y: 100 } } };
    const read = fromPdfAnnotation('n', moved, page) as XfdfElement;
    expect(read.name).toBe('ink');
    // The engine measures y downwards from the top of the page: the left side is 20 + 100 = 120
    // and the top 30 + 600 - 100 = 530. The size of 100 by 20 is kept.
    expect(boxOf(read)).toEqual([120, 510, 220, 530]);
  });

  it('have enough room for line endings, which grow with the line width', () => {
    const thick = toPdfAnnotation(withAttributes(parse(commands.arrow), { width: '10' }), page, 0);
    // The element's rect measures 100 by 20. A line width of 10 adds 55 on each side.
    expect(thick.rect.size).toEqual({ width: 210, height: 130 });
  });

  it.each(['square', 'circle'])('keep the cloudy border of other programs: %s', (name) => {
    const cloud = parse(`<${name} ${common} width="2" style="cloudy" intensity="2" rect="30,40,130,90"/>`);
    // Without the custom entry, the annotation looks like that of another program, and only the
    // standard entries are read.
    const annotation = { ...toPdfAnnotation(cloud, page, 0), custom: undefined };
    expect(fromPdfAnnotation('n', annotation, page)?.attributes).toMatchObject({ style: 'cloudy', intensity: '2' });
  });

  it('keep their own rotation on a rotated page', () => {
    const corners = (rotation: number) => {
      const tick = parse(`<tick ${common} rotation="${rotation}" rect="20,30,120,130"/>`);
      return (toPdfAnnotation(tick, page, 0) as PdfInkAnnoObject).inkList[0].points;
    };
    // In the engine's space the box reaches from 0,500 to 100,600, with its centre at 50,550. Half
    // a turn around that centre takes x to 100 - x and y to 1100 - y.
    expect(corners(180)).toEqual(corners(0).map(({ x, y }) => ({ x: 100 - x, y: 1100 - y })));
  });

  it('are replies for other programs if the app has written them, and changes of status otherwise', () => {
    const status = parse(`<text ${common} rect="0,0,9,9" inreplyto="c" state="Accepted" statemodel="Review"/>`);
    // `styledComment` is what marks a reply as written by the app.
    const reply = withCustomData(status, { styledComment: '<p>Yes</p>' });
    expect(toPdfAnnotation(status, page, 0)).toMatchObject({ state: 'Accepted', stateModel: 'Review' });
    expect(toPdfAnnotation(reply, page, 0)).not.toHaveProperty('stateModel');
  });

  it('are positioned from the visible corner of the page', () => {
    // The left side is 30 - 20 = 10, and the upper edge 30 + 600 - 60 = 570.
    expect(toPdfAnnotation(parse(commands.ellipse), page, 0).rect).toEqual({
      origin: { x: 10, y: 570 },
      size: { width: 100, height: 20 },
    });
  });
});

it('transforms every coordinate of an annotation, and nothing else', () => {
  // The matrix adds 10 to x and takes 5 from y. Comparing the whole element shows that width,
  // colour and the other attributes stay the same.
  const moved = transformAnnotation(parse(commands.arrow), [1, 0, 0, 1, 10, -5]);
  expect(moved).toEqual(withAttributes(parse(commands.arrow), { rect: '40,35,140,55', start: '45,40', end: '135,50' }));
  expect(transformAnnotation(makeElement('square', { rect: '0,0,10,10' }), [2, 0, 0, 2, 0, 0]).attributes.rect).toBe(
    '0,0,20,20',
  );
});
