/** An XFDF document, as text, that changes annotations. */
export type XfdfCommand = string;

/** An annotation, reply or deletion, as stored on the server. */
export interface AnnotationItem {
  annotationId: string;
  xfdf: XfdfCommand;
}

/** JSON data in an annotation. Unknown keys are preserved. */
export interface AnnotationCustomData {
  styledComment?: string;
  'trn-annot-preview'?: string;
  pdfcoreSignatureStamp?: string;
  pdfcoreImageStamp?: string;
  remoteId?: string;
  [key: string]: unknown;
}

export interface AnnotationInfo {
  annotId: string;
  /** Starts at 0. */
  pageNumber: number;
  customDatas: AnnotationCustomData;
}

export interface StampInfo extends AnnotationInfo {
  /** Base64 data, or the URL of the uploaded image. */
  imageData: string;
}

/** An annotation or comment in the comment panels. */
export interface AnnotationDetail {
  annotationId: string;
  /** Starts at 0. Undefined if the page was deleted. */
  pageNumber?: number;
  /** The last command that was merged into it. */
  xfdf: XfdfCommand;
  /** Replies by ID. Empty in replies. */
  replyLists: AnnotationMap;
  isReplyComment?: boolean;
  email?: string;
  date?: Date;
  commentContent?: string;
  state?: string;
  isComplete?: boolean;
  color?: string;
  /** "stamp", "signature" or the name of the XML element. */
  annotationType?: string;
  subject?: string;
  stateModel?: string;
}

export type AnnotationMap = Record<string, AnnotationDetail>;

/** Page index by annotation ID. Indexes start at 0. */
export type PageMapping = Record<string, number>;
/** The annotation IDs of each page. */
export type PageGroups = string[][];
