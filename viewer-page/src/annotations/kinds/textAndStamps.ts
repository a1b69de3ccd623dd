/*
 * Converts comments, free texts and stamps between XFDF elements and the engine's annotation
 * objects. Each entry pairs `toPdf` with `fromPdf`. `toPdfAnnotation` spreads the result of
 * `toPdf` over the entries common to all kinds, so a key given here replaces the common one.
 * `fromPdf` gets an element that already holds name, rect, author, dates and plain contents, and
 * adds what is particular to its kind.
 */
import {
  PdfAnnotationName,
  type PdfFreeTextAnnoObject,
  PdfStandardFont,
  type PdfTextAnnoObject,
  PdfVerticalAlignment,
  PdfAnnotationSubtype as Subtype,
} from '@embedpdf/models';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { explicitFontSize, fillOf, readColor, styleOf, textColorOf, withStyle } from '../annotationStyle';
import { backgroundOf, textBlock } from '../textBlock';
import {
  childNamed,
  customData,
  isReply,
  makeElement,
  textOf,
  withAttributes,
  withChild,
  writeElement,
  type XfdfElement,
} from '../XfdfElement';
import type { AnnotationKind } from './AnnotationKind';
import { penFromPdf } from './pen';

/**
 * The line breaks go in before the tags are removed, or neighbouring paragraphs would run
 * together: `<p>a</p><p>b</p>` first becomes `<p>a`, a line break and `<p>b</p>`.
 */
const textOfRichContent = (content: string) =>
  removeHTMLTag(content.replace(/<\/p>\s*(?=<p)|<br\s*\/?>/g, '\n')).trim();

/**
 * Writes one paragraph per line of text. An empty text still gives a body with one paragraph.
 */
export function writeStyledText(text: string): string {
  const paragraphs = text.split('\n').map((line) => makeElement('p', {}, line));
  return writeElement(makeElement('body', { xmlns: 'http://www.w3.org/1999/xhtml' }, ...paragraphs));
}

/**
 * For an empty text the element is returned as it is, without a new `contents` child.
 */
const withContents = (element: XfdfElement, text: string) =>
  text ? withChild(element, 'contents', makeElement('contents', {}, text)) : element;

export const callout = 'FreeTextCallout';

/** The index is the number that PDF files use. */
const alignments = ['left', 'centered', 'right'];

/** Annotations that aren't drawn as paths. */
export const textAndStamps = {
  text: {
    label: Label.COMMENT,
    subtype: Subtype.TEXT,
    styleControls: ['color'],
    toPdf(element) {
      const { state, statemodel: stateModel } = element.attributes;
      const { color, opacity } = styleOf(element);
      // The app's replies have a state model, too. Other programs would take them for changes of a comment's status.
      const status = isReply(element) && 'styledComment' in customData(element) ? {} : { state, stateModel };
      return { type: Subtype.TEXT, strokeColor: color, opacity, name: PdfAnnotationName.Comment, ...status };
    },
    fromPdf(element, annotation: PdfTextAnnoObject) {
      const { state, stateModel, name } = annotation;
      // The engine gives the icon as a number, and the enum's reverse lookup turns it into a name.
      // Numbers that the enum lacks become 'Comment'.
      const icon = name === undefined ? 'Comment' : (PdfAnnotationName[name] ?? 'Comment');
      return penFromPdf(withAttributes(element, { icon, state, statemodel: stateModel }), annotation);
    },
  },
  freetext: {
    label: Label.FREE_TEXT,
    subtype: Subtype.FREETEXT,
    styleControls: ['color', 'fontSize', 'opacity'],
    handles: 'all',
    // `toPdfAnnotation` takes this box instead of the element's own rect, both for the
    // annotation's place and for the box that it stores to detect later changes.
    pdfFrame: (element) => textBlock(element).box,
    toPdf(element) {
      // For texts, the style's `width` is the font size. The width of the border comes from
      // `backgroundOf`.
      const { color, width, opacity } = styleOf(element);
      return {
        type: Subtype.FREETEXT,
        fontFamily: PdfStandardFont.Helvetica,
        fontSize: width,
        fontColor: color,
        textAlign: Math.max(0, alignments.indexOf(element.attributes.justification ?? '')),
        verticalAlign: PdfVerticalAlignment.Top,
        opacity,
        color: fillOf(element) ?? 'transparent',
        strokeWidth: backgroundOf(element).line,
      };
    },
    fromPdf(element, annotation: PdfFreeTextAnnoObject) {
      const { fontColor, fontSize, opacity, defaultStyle = '', richContent = '', textAlign, strokeWidth } = annotation;
      // Some programs store colour, size and text only as rich text.
      const styled = withChild(element, 'defaultstyle', makeElement('defaultstyle', {}, defaultStyle));
      // A colour in the default style wins over the engine's `fontColor`, as does an explicit font
      // size below. `styled` only serves these lookups; the result is built from `element`.
      const color = textColorOf(styled) ?? fontColor.toUpperCase();
      // Plain contents win. The rich text is only read if they are empty.
      const text = textOf(childNamed(element, 'contents')) || textOfRichContent(richContent);
      const width = explicitFontSize(styled) ?? fontSize;
      const ground = withAttributes(element, {
        'interior-color': readColor(annotation.color),
        width: strokeWidth ? String(strokeWidth) : undefined,
        justification: textAlign ? alignments[textAlign] : undefined,
      });
      // Any intent other than a callout is dropped.
      const intent = annotation.intent === callout ? callout : undefined;
      return withContents(withAttributes(withStyle(ground, { color, width, opacity }), { intent }), text);
    },
  },
  stamp: {
    label: Label.STAMP,
    subtype: Subtype.STAMP,
    styleControls: [],
    handles: 'corners',
    toPdf: () => ({ type: Subtype.STAMP }),
    fromPdf: penFromPdf,
  },
} satisfies Record<string, AnnotationKind>;
