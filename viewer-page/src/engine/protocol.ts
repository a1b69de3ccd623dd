/** What the page and its engine worker say to each other. */

import type { PdfAnnotationObject, PdfWidgetAnnoField } from '@embedpdf/models';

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
  /** Left, bottom, right, top of each line that the hit touches. */
  boxes: number[][];
}

export interface PageLink {
  box: number[];
  address?: string;
  pageIndex?: number;
}

/** An annotation that the file brought along. */
export interface FileAnnotation {
  name: string;
  annotation: PdfAnnotationObject;
  /** Left, bottom, right, top. */
  box: number[];
}

export interface FormWidget {
  name: string;
  pageIndex: number;
  box: number[];
  field: PdfWidgetAnnoField;
  exportValue?: string;
  fontSize: number;
  fontColor: string;
}

/** An annotation as it is to stand in the saved file. */
export interface WrittenAnnotation {
  pageIndex: number;
  annotation: PdfAnnotationObject;
  /** The picture of a stamp. */
  picture?: { bytes: ArrayBuffer; mimeType: 'image/png' | 'image/jpeg' };
  isHidden: boolean;
}

/** A part of a page in device pixels, measured on the page as it is seen, turned. */
export interface DrawRequest {
  pageIndex: number;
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
}

export type FailureKind = 'password' | 'damaged' | 'memory' | 'cancelled' | 'other';

export interface ToWorker {
  id: number;
  method: string;
  parameters: unknown[];
  /** Drawings only: the lowest goes first. */
  priority?: number;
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
