/** What the page and its engine worker say to each other. */

import type { PdfAnnotationObject } from '@embedpdf/models';
import type { PageStep } from '@/xfdf/pageSteps';
import type { PictureType } from '../pictures';
import type { Box } from '../view/pageSpace';

/** Quarter turns clockwise. */
export type Turns = 0 | 1 | 2 | 3;

/** A page as it lies in the file: measured in points, before any turning. */
export interface PageFacts {
  /** Stays the same however pages are moved. */
  key: number;
  /** The visible box in the page's own coordinates, which grow to the right and upwards. */
  left: number;
  bottom: number;
  width: number;
  height: number;
  turns: Turns;
}

export interface OpenedFile {
  pages: PageFacts[];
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
  hasPicture: boolean;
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

export interface FieldSetting {
  fieldName: string;
  /** "Off" leaves a check box or a group of radio buttons empty. Several list entries stand on lines of their own. */
  value: string;
}

/** An annotation as it is to stand in the saved file. */
export interface WrittenAnnotation {
  pageIndex: number;
  annotation: PdfAnnotationObject;
  /** What a stamp shows. */
  picture?: { bytes: ArrayBuffer; type: PictureType };
}

/** What is to disappear from one page. */
export interface RedactedArea {
  pageKey: number;
  boxes: Box[];
}

/** What was done to the open file for good: a new engine does it again. Areas go by page number, since keys may differ. */
export type DoneChange = PageStep | { kind: 'redact'; areas: { pageIndex: number; boxes: Box[] }[] };

/** The open file as it would be with more pages. */
export interface ExtendedFile {
  bytes: ArrayBuffer;
  pageCount: number;
}

/** A part of a page in device pixels, measured on the page as it is seen, turned. */
export interface DrawRequest {
  pageKey: number;
  scale: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Drawing {
  width: number;
  height: number;
  pixels: ArrayBuffer;
  /** How long the engine was busy with it. */
  milliseconds: number;
  /** Pieces of this page that are wider or higher take the engine much longer. */
  largestPiece?: { width: number; height: number };
}

/** "stopped": the engine broke down over it and starts again; whatever else waited for it is "cancelled". */
export type FailureKind = 'password' | 'damaged' | 'memory' | 'cancelled' | 'stopped' | 'other';

export interface ToWorker {
  id: number;
  method: string;
  parameters: unknown[];
  /** Drawings only: the lowest goes first. */
  priority?: number;
}

/** What a look into a file finds that isn't opened for the viewer. */
export interface FileLook {
  state: 'open' | 'password' | 'damaged';
  /** A JPEG picture. */
  firstPage?: ArrayBuffer;
}

export type FromWorker =
  | { id: number; value: unknown }
  | { id: number; failure: { kind: FailureKind; message: string } }
  | { id: number; progress: unknown };

export class EngineFailure extends Error {
  constructor(
    readonly kind: FailureKind,
    message: string,
  ) {
    super(message);
    this.name = 'EngineFailure';
  }
}
