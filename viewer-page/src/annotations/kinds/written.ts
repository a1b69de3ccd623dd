/*
 * Converts notes, free texts and stamps between elements and the engine's annotations. `forFile`
 * gives the entries particular to a kind, and `fromFile` puts the values of an annotation back
 * into the element that it receives. The two must mirror each other, or a property would change
 * when a file is written and read again.
 */
import {
  PdfAnnotationName,
  type PdfFreeTextAnnoObject,
  PdfStandardFont,
  PdfTextAlignment,
  type PdfTextAnnoObject,
  PdfVerticalAlignment,
  PdfAnnotationSubtype as Subtype,
} from '@embedpdf/models';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { styleOf, withStyle } from '../markStyle';
import { withAttributes } from '../XfdfElement';
import type { MarkKind } from './MarkKind';
import { penFromFile } from './pen';

/** Notes, texts and pictures: what they show isn't made of lines. */
export const written: Record<string, MarkKind> = {
  text: {
    label: Label.COMMENT,
    subtype: Subtype.TEXT,
    // The state and its model are passed on for every note, and are undefined if the element has
    // none.
    forFile(element) {
      const { state, statemodel: stateModel } = element.attributes;
      const { color, opacity } = styleOf(element);
      return { type: Subtype.TEXT, strokeColor: color, opacity, state, stateModel, name: PdfAnnotationName.Comment };
    },
    fromFile(element, annotation: PdfTextAnnoObject) {
      const { state, stateModel, name } = annotation;
      // Turns the engine's number into the icon's name. Without a number, or with one that the
      // enum lacks, the icon is 'Comment'.
      const icon = name === undefined ? 'Comment' : (PdfAnnotationName[name] ?? 'Comment');
      return penFromFile(withAttributes(element, { icon, state, statemodel: stateModel }), annotation);
    },
  },
  freetext: {
    label: Label.FREE_TEXT,
    subtype: Subtype.FREETEXT,
    handles: 'all',
    forFile(element) {
      // The style's `width` holds the font size of a text. `fromFile` puts `fontSize` back into
      // `width`.
      const { color, width, opacity } = styleOf(element);
      return {
        type: Subtype.FREETEXT,
        fontFamily: PdfStandardFont.Helvetica,
        fontSize: width,
        fontColor: color,
        textAlign: PdfTextAlignment.Left,
        verticalAlign: PdfVerticalAlignment.Top,
        opacity,
        color: 'transparent',
      };
    },
    // Takes only colour, size and opacity from the annotation. Everything else stays as `element`
    // has it.
    fromFile: (element, { fontColor, fontSize, opacity }: PdfFreeTextAnnoObject) =>
      withStyle(element, { color: fontColor.toUpperCase(), width: fontSize, opacity }),
  },
  stamp: {
    label: Label.STAMP,
    subtype: Subtype.STAMP,
    handles: 'corners',
    forFile: () => ({ type: Subtype.STAMP }),
    fromFile: penFromFile,
  },
};
