/** What the page and its engine worker say to each other. */

import type { PdfAnnotationObject } from '@embedpdf/models';
import type { PageStep } from '@/xfdf/pageSteps';
import type { EncodedImage } from '../document/imageFile';
import type { ImageType, Pixels } from '../images';
import type { Box, PageFrame } from '../view/pageSpace';

export interface PageInfo extends PageFrame {
  /** Stays the same however pages are moved. */
  key: number;
}

export interface OpenedFile {
  pages: PageInfo[];
  isEncrypted: boolean;
  isLinearized: boolean;
  wasRepaired: boolean;
}

export interface OutlineItem {
  title: string;
  /** 0-based; absent where the entry leads nowhere in this file. */
  pageIndex?: number;
  children: OutlineItem[];
}

/** The text of a page in reading order, one box a character: left, bottom, right, top. */
export interface PageText {
  characters: Uint32Array;
  boxes: Float32Array;
}

export interface SearchHit {
  pageIndex: number;
  /** One for each line that the hit touches. */
  boxes: Box[];
}

export interface PageLink {
  box: Box;
  address?: string;
  pageIndex?: number;
}

/** An annotation that the file brought along. */
export interface FileAnnotation {
  name: string;
  pageKey: number;
  annotation: PdfAnnotationObject;
  /** The file says how it looks; else the engine decides. */
  hasAppearance: boolean;
  /** The engine would draw it for ever: it has to be drawn on the page. */
  isTooComplex: boolean;
}

export type FieldKind = 'text' | 'check' | 'radio' | 'combo' | 'list';

/** One place on a page where a form field is filled in. */
export interface FormWidget {
  fieldName: string;
  kind: FieldKind;
  box: Box;
  value: string;
  /** What a check box or radio button stands for when it is on. */
  onValue: string;
  /** Check boxes of the same name may have other "on" values: then one of them is on at the most. */
  isOneOfSeveral: boolean;
  options: { label: string; isSelected: boolean }[];
  isMultiline: boolean;
  isPassword: boolean;
  isMultiSelect: boolean;
  isReadOnly: boolean;
  maxLength?: number;
  fontSize: number;
  fontColor: string;
}

export interface FormFieldValue {
  fieldName: string;
  /** "Off" leaves a check box or a group of radio buttons empty. Several list entries stand on lines of their own. */
  value: string;
}

/** An annotation as it is to stand in the saved file. */
export interface WrittenAnnotation {
  pageIndex: number;
  annotation: PdfAnnotationObject;
  /** What a stamp shows. */
  picture?: { bytes: ArrayBuffer; type: ImageType };
  /** The file's own annotation, which keeps its picture, lies elsewhere now. */
  isMoved?: boolean;
}

/** What is to disappear from one page. */
export interface RedactedArea {
  pageKey: number;
  boxes: Box[];
}

/** What was done to the open file for good: a new engine does it again. Areas go by page number, since keys may differ. */
export type AppliedChange = PageStep | { kind: 'redact'; areas: { pageIndex: number; boxes: Box[] }[] };

export interface RedactedFile {
  bytes: ArrayBuffer;
  /** The fields under the areas as they were. They are empty now. */
  clearedFields: { pageIndex: number; field: FormWidget }[];
}

/** The open file as it would be with more pages. */
export interface ExtendedFile {
  bytes: ArrayBuffer;
  pageCount: number;
}

/** A part of a page in device pixels, measured on the page as it is seen, turned. */
export interface RenderRequest {
  pageKey: number;
  scale: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface RenderedImage extends Pixels {
  /** How long the engine was busy with it. */
  milliseconds: number;
  /** Pieces of this page that are wider or higher take the engine much longer. */
  maxTileSize?: { width: number; height: number };
}

/**
 * "stopped": the engine broke down over it and starts again; whatever else waited for it is "cancelled". "repeated": the
 * file says the redacted words where no page shows them.
 */
export type FailureKind = 'password' | 'damaged' | 'memory' | 'cancelled' | 'stopped' | 'repeated' | 'other';

export interface WorkerRequest {
  id: number;
  method: keyof EngineMethods;
  parameters: unknown[];
  /** Drawings only: the lowest goes first. */
  priority?: number;
}

/** What a look into a file finds that isn't opened for the viewer. */
export interface FileInspection {
  state: 'open' | 'password' | 'damaged';
  /** A JPEG picture. */
  firstPage?: ArrayBuffer;
}

/** Packed text inside the page, or what the page had compiled already. */
export type EngineSource = { compressed: string } | { module: WebAssembly.Module };

/** An annotation of the open file that another one stands for by now. */
export interface ReplacedAnnotation {
  pageKey: number;
  name: string;
}

/** What the page may ask of its engine, and what it answers. */
export interface EngineMethods {
  start(source: EngineSource, pdfLibrary: string): void;

  openFile(bytes: ArrayBuffer, password: string): OpenedFile;
  openImage(picture: EncodedImage): OpenedFile;
  /** Without `wantsPartialImages` nothing is told before the drawing is whole. */
  render(request: RenderRequest, wantsPartialImages: boolean): RenderedImage;
  /** Takes the id of a drawing's call. */
  cancel(id: number): void;

  readPageText(pageIndex: number): PageText;
  readOutline(): OutlineItem[];
  readLinks(pageIndex: number): PageLink[];
  /** False when a newer search ended it. */
  search(words: string, firstPage: number): boolean;

  countFields(): number;
  readWidgets(pageIndex: number): FormWidget[];
  readFieldMaxLength(pageIndex: number, fieldName: string): number | undefined;
  /** Gives the keys of the pages that look different now. */
  setFieldValues(settings: FormFieldValue[]): number[];

  readAnnotations(): FileAnnotation[];
  /** The engine leaves the first out of its drawings, and draws the second again. */
  hideAnnotations(pageKey: number, hidden: string[], shown: string[]): void;
  /** The annotation as the file has it; nothing where it has no appearance there. */
  renderAnnotation(pageKey: number, name: string, box: Box): RenderedImage | undefined;

  saveFile(marks: WrittenAnnotation[], replaced: ReplacedAnnotation[]): ArrayBuffer;
  /** When anything fails, or the words are found again in what was written, the open file is as it was. */
  redact(areas: RedactedArea[], marks: WrittenAnnotation[], replaced: ReplacedAnnotation[]): RedactedFile;
  /** Gives the pages as they are now. */
  changePages(step: PageStep): PageInfo[];
  /** For a new engine: everything that was done to the file since it was opened. */
  reapplyChanges(changes: AppliedChange[]): PageInfo[];
  /** What the file would be with the added pages before the page at `index`. The open one stays as it is. */
  extendFile(
    index: number,
    added: ArrayBuffer | EncodedImage,
    marks: WrittenAnnotation[],
    replaced: ReplacedAnnotation[],
  ): ExtendedFile;

  inspectFile(bytes: ArrayBuffer, password: string, longSide: number): FileInspection;
  repairFile(bytes: ArrayBuffer): ArrayBuffer;
}

/** What some of them tell before they are done. */
export interface EngineProgress {
  render: RenderedImage;
  search: SearchHit[];
}

export type WorkerResponse =
  | { id: number; value: unknown }
  | { id: number; failure: { kind: FailureKind; message: string } }
  | { id: number; progress: unknown };

export class EngineError extends Error {
  constructor(
    readonly kind: FailureKind,
    message: string,
  ) {
    super(message);
    this.name = 'EngineError';
  }
}
