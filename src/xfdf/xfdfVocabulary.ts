/** Names of action elements, and actions of sent changes. "undo delete" is never an element. */
export const AnnotationEvent = {
  DELETE: 'delete',
  ADD: 'add',
  MODIFY: 'modify',
  UNDO_DELETE: 'undo delete',
} as const;

/**
 * The order matters: if a command contains several types, the first one is read. Only "text" comes before all others.
 */
export const AnnotationNodeName = {
  RedactText: 'reacttext',
  Comment: 'text',
  FreeHand: 'ink',
  Highlight: 'highlight',
  Underline: 'underline',
  Squiggly: 'squiggly',
  Strikeout: 'strikeout',
  Freetext: 'freetext',
  Square: 'square',
  Stamp: 'stamp',
  Zurava: 'zurava',
  /** Standard XFDF name for the same ellipse. */
  Circle: 'circle',
  Line: 'line',
  Polygon: 'polygon',
  Polyline: 'polyline',
  Tick: 'tick',
  Cross: 'cross',
  Star: 'star',
} as const;

export const DocumentAnnotationTypeEnum = {
  FREE_HAND: 'Free hand',
  FREE_TEXT: 'Free text',
  SIGNATURE: 'Signature',
  COMMENT: 'Comment',
  REMOVAL: 'Removal',
  HIGHLIGHT: 'Highlight',
  STAMP: 'Stamp',
  REDACTION: 'Redact',
  TEXT_REDACTION: 'Text Redaction',
  NO_NAME: 'Annotation',
  RECTANGLE: 'Rectangle',
  ELLIPSE: 'Ellipse',
  WIDGET: 'Widget',
  UNDERLINE: 'Underline',
  SQUIGGLY: 'Squiggly',
  STRIKEOUT: 'Strikeout',
  LINE: 'Line',
  POLYLINE: 'Polyline',
  POLYGON: 'Polygon',
  TICK: 'Tick',
  CROSS: 'Cross',
  STAR: 'Star',
} as const;

export type DocumentAnnotationType = (typeof DocumentAnnotationTypeEnum)[keyof typeof DocumentAnnotationTypeEnum];

/** Names of the two comment maps in the viewer's state. */
export const ViewerStateName = {
  commentsObject: 'commentsObject',
  normalAnnotationsObject: 'normalAnnotationsObject',
} as const;

export const DocumentEventNames = {
  DOCUMENT_UPLOADED: 'DOCUMENT_UPLOADED',
  DOCUMENT_OPENED: 'DOCUMENT_OPENED',
  DOCUMENT_DELETED: 'DOCUMENT_DELETED',
  DOCUMENT_ANNOTATED: 'DOCUMENT_ANNOTATED',
  DOCUMENT_SIGNED: 'DOCUMENT_SIGNED',
  DOCUMENT_MANIPULATED: 'DOCUMENT_MANIPULATED',
  DOCUMENT_COMMENTED: 'DOCUMENT_COMMENTED',
  COMMENT_REPLIED: 'COMMENT_REPLIED',
  COMMENT_MENTIONED: 'COMMENT_MENTIONED',
  COMMENT_DELETED: 'COMMENT_DELETED',
  DOCUMENT_SHARED: 'DOCUMENT_SHARED',
  DOCUMENT_REQUESTED_TO_ACCESS: 'DOCUMENT_REQUESTED_TO_ACCESS',
} as const;

export type DocumentEventName = keyof typeof DocumentEventNames;

export const CUSTOM_DATA_STAMP_ANNOTATION = { REMOTE_ID: 'remoteId' } as const;
