/** Messages between the viewer and the web worker that runs PDFium. */

import type { PdfAnnotationObject } from '@embedpdf/models';
import type { PageStep } from '@/xfdf/pageSteps';
import type { Rotation } from '../annotations/upright';
import type { EncodedImage } from '../document/imageFile';
import type { ImageType } from '../images';
import type { Box, PageFrame, Point } from '../view/pageSpace';

export interface PageInfo extends PageFrame {
  /** Stays the same when pages are moved. */
  key: number;
}

export interface OpenedFile {
  pages: PageInfo[];
  isEncrypted: boolean;
  isLinearized: boolean;
  wasRepaired: boolean;
  /** True if the file has a valid digital signature. It becomes invalid when pages change. */
  isSigned: boolean;
}

/** Where links and outline entries lead. */
export interface Destination {
  /** 0-based. */
  pageIndex: number;
  /** Undefined if the destination is the whole page. */
  point?: Point;
}

export interface OutlineItem {
  title: string;
  /** Undefined if the entry leads to nothing in this file. */
  destination?: Destination;
  children: OutlineItem[];
}

/** The text of a page in reading order. Each character has a box: left, bottom, right, top. */
export interface PageText {
  characters: Uint32Array;
  boxes: Float32Array;
}

export interface SearchHit {
  pageIndex: number;
  /** One for each line of text. */
  boxes: Box[];
}

export interface PageLink {
  box: Box;
  url?: string;
  destination?: Destination;
}

export interface FileAnnotation {
  name: string;
  pageKey: number;
  annotation: PdfAnnotationObject;
  /** False if the file contains no appearance stream, or if the annotation is too complex. */
  hasAppearance: boolean;
  /** PDFium would block while rendering it, so the viewer has to do that. */
  isTooComplex: boolean;
  /** PDFium can't render the text, because neither an appearance stream nor its font is in the file. */
  lacksFont: boolean;
  /** PDFium renders fields above all annotations, so a field may cover it. */
  isOnField: boolean;
}

export type FieldKind = 'text' | 'check' | 'radio' | 'combo' | 'list';

/** A form field as it appears on a page. A field can have several widgets. */
export interface FormWidget {
  fieldName: string;
  /** The description for users; the name if there is none. */
  label: string;
  kind: FieldKind;
  box: Box;
  value: string;
  /** The value of the field while this check box or radio button is on. */
  onValue: string;
  /** True if the check boxes of this field may have different "on" values. At most one of them is on then. */
  isOneOfSeveral: boolean;
  options: { label: string; isSelected: boolean }[];
  isMultiline: boolean;
  isPassword: boolean;
  isMultiSelect: boolean;
  /** True if the user can also type a value that isn't among the options. */
  isEditable: boolean;
  isReadOnly: boolean;
  maxLength?: number;
  fontSize: number;
  fontColor: string;
}

export interface FormFieldValue {
  fieldName: string;
  /** "Off" clears a check box or a group of radio buttons. Several list entries are separated by line breaks. */
  value: string;
}

/**
 * Everything that is needed to draw a free text annotation. Except for those of `box`, coordinates start at the upper
 * left corner of the upright text and point down.
 */
export interface TextBlock {
  /** Contains all lines, so it can be larger than the annotation's `rect`. */
  box: Box;
  rotation: Rotation;
  width: number;
  height: number;
  /** Width of the border, which has the colour of the text. */
  border: number;
  fill?: string;
  color: string;
  opacity: number;
  fontSize: number;
  isRightToLeft: boolean;
  side: 'left' | 'center' | 'right';
  x: number;
  lines: { text: string; y: number }[];
  /** Lines in other fonts than the viewer's may be wider. They are squeezed. */
  maxLineWidth: number;
}

export interface ChangedFields {
  pageKeys: number[];
  /** Fields that the form calculates from others. */
  calculated: FormFieldValue[];
}

/** An annotation to write into the saved file. */
export interface WrittenAnnotation {
  pageIndex: number;
  annotation: PdfAnnotationObject;
  /** The image of a stamp. */
  picture?: { bytes: ArrayBuffer; type: ImageType };
  /** What a text annotation shows. */
  text?: TextBlock;
  /** The annotation stays in the file with its appearance. Only its position, text and state change. */
  isMoved?: boolean;
}

export interface RedactedArea {
  pageKey: number;
  boxes: Box[];
}

/**
 * A permanent change of the open file, which is applied again after PDFium was restarted. Contains page indexes,
 * because page keys may differ then.
 */
export type AppliedChange = PageStep | { kind: 'redact'; areas: { pageIndex: number; boxes: Box[] }[] };

export interface RedactedFile {
  bytes: ArrayBuffer;
  /** The fields that were cleared, with their previous values. */
  clearedFields: { pageIndex: number; field: FormWidget }[];
}

/** A copy of the open file with additional pages. */
export interface ExtendedFile {
  bytes: ArrayBuffer;
  pageCount: number;
}

/** A part of a page in device pixels. The coordinates refer to the rotated page, as the user sees it. */
export interface RenderRequest {
  pageKey: number;
  scale: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface RenderedImage {
  width: number;
  height: number;
  pixels: ArrayBuffer;
  /** The time that PDFium needed. */
  milliseconds: number;
  /** Wider or higher tiles take PDFium much longer on this page. */
  maxTileSize?: { width: number; height: number };
}

/** A rendering as the worker hands it over, so that the viewer can show it without copying the pixels. */
export interface RenderedBitmap extends Omit<RenderedImage, 'pixels'> {
  bitmap: ImageBitmap;
}

/**
 * "stopped": PDFium crashed during the call and is restarting. Other pending calls fail with "cancelled". "repeated":
 * the file still contains redacted text outside its pages. "area": a marked area can't be redacted, but a larger one may.
 */
export type FailureKind = 'password' | 'damaged' | 'memory' | 'cancelled' | 'stopped' | 'repeated' | 'area' | 'other';

export interface WorkerRequest {
  id: number;
  method: keyof EngineMethods;
  parameters: unknown[];
  /** Only for `render`. The lowest comes first. */
  priority?: number;
}

/** Describes a file without opening it in the viewer. */
export interface FileInspection {
  state: 'open' | 'password' | 'damaged';
  /** As a JPEG. */
  firstPage?: ArrayBuffer;
}

/** PDFium as compressed Base64, or as a module that the viewer has already compiled. */
export type EngineSource = { compressed: string } | { module: WebAssembly.Module };

/** An annotation of the open file that the saved file must not contain, because it was changed or removed. */
export interface ReplacedAnnotation {
  pageKey: number;
  name: string;
}

/** The methods of the web worker, with their results. */
export interface EngineMethods {
  start(source: EngineSource, pdfLibrary: string): void;

  openFile(bytes: ArrayBuffer, password: string): OpenedFile;
  openImage(picture: EncodedImage): OpenedFile;
  /** `wantsPartialImages` also sends unfinished images while a page renders slowly. */
  render(request: RenderRequest, wantsPartialImages: boolean): RenderedImage;
  /** Takes the id of the `render` call. */
  cancel(id: number): void;

  readPageText(pageIndex: number): PageText;
  readOutline(): OutlineItem[];
  readLinks(pageIndex: number): PageLink[];
  /** Returns false if a newer search has cancelled this one. */
  search(words: string, firstPage: number): boolean;

  countFields(): number;
  readWidgets(pageIndex: number): FormWidget[];
  readFieldMaxLength(pageIndex: number, fieldName: string): number | undefined;
  setFieldValues(settings: FormFieldValue[]): ChangedFields;
  /** True if any field has got another value since the file was opened. */
  hasChangedFields(): boolean;

  readAnnotations(): FileAnnotation[];
  /** PDFium stops rendering the `hidden` annotations, and renders the `shown` ones again. */
  hideAnnotations(pageKey: number, hidden: string[], shown: string[]): void;
  /** Returns undefined if the file has no appearance for the annotation and PDFium can't generate one. */
  renderAnnotation(pageKey: number, name: string, box: Box): RenderedImage | undefined;

  saveFile(written: WrittenAnnotation[], replaced: ReplacedAnnotation[]): ArrayBuffer;
  /** Restores the open file if anything fails, or if the saved file still contains redacted text. */
  redact(areas: RedactedArea[], written: WrittenAnnotation[], replaced: ReplacedAnnotation[]): RedactedFile;
  /** Returns the pages after the change. */
  changePages(step: PageStep): PageInfo[];
  /** Repeats all permanent changes after PDFium was restarted. */
  reapplyChanges(changes: AppliedChange[]): PageInfo[];
  /** Returns a copy of the file with pages added before `index`. The open file doesn't change. */
  extendFile(
    index: number,
    added: ArrayBuffer | EncodedImage,
    written: WrittenAnnotation[],
    replaced: ReplacedAnnotation[],
  ): ExtendedFile;

  inspectFile(bytes: ArrayBuffer, password: string, longSide: number): FileInspection;
  repairFile(bytes: ArrayBuffer): ArrayBuffer;
}

/** Intermediate results of some methods. */
export interface EngineProgress {
  render: RenderedImage;
  search: SearchHit[];
}

export type WorkerResponse =
  | { id: number; value: unknown }
  | { id: number; failure: Pick<EngineError, 'kind' | 'message' | 'attachment'> }
  | { id: number; progress: unknown };

export class EngineError extends Error {
  constructor(
    readonly kind: FailureKind,
    message: string,
    /** The name of the embedded file that still contains redacted text. */
    readonly attachment?: string,
  ) {
    super(message);
    this.name = 'EngineError';
  }
}
