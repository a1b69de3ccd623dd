/** An XFDF document as text that carries one change of the annotations. */
export type XfdfCommand = string;

/** One annotation, reply or removal with its command: what the service stores. */
export interface AnnotationItem {
  annotationId: string;
  xfdf: XfdfCommand;
}

/** JSON kept inside an annotation. Unknown keys are kept. */
export interface AnnotationCustomData {
  styledComment?: string;
  'trn-annot-preview'?: string;
  pdfcoreSignatureStamp?: string;
  pdfcoreImageStamp?: string;
  remoteId?: string;
  stampImageLocalPath?: string;
  [key: string]: unknown;
}

export interface AnnotationInfo {
  annotId: string;
  /** From 0. */
  pageNumber: number;
  customDatas: AnnotationCustomData;
}

export interface StampInfo extends AnnotationInfo {
  /** Base64 data, or the address of the uploaded picture. */
  imageData: string;
}

/** One annotation or comment as the panels list it. */
export interface AnnotationDetail {
  annotationId: string;
  /** From 0; missing once its page is gone. */
  pageNumber?: number;
  /** The last command merged for it. */
  xfdf: XfdfCommand;
  /** Replies or notes by their id; empty in replies. */
  replyLists: AnnotationMap;
  isReplyComment?: boolean;
  email?: string;
  date?: Date;
  commentContent?: string;
  state?: string;
  isComplete?: boolean;
  color?: string;
  /** "stamp", "signature" or the element's name. */
  annotationType?: string;
  subject?: string;
  stateModel?: string;
}

export type AnnotationMap = Record<string, AnnotationDetail>;

/** Annotation id to page, from 0. */
export type PageMapping = Record<string, number>;
/** For each page the ids of its annotations. */
export type PageGroups = string[][];
