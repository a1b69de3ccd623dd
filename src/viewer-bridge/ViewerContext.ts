import { createContext } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { DocumentAnnotationType, DocumentEventName } from '@/xfdf/xfdfVocabulary';
import type { AnnotationReference, Frame } from './document-view/messages';

/** What an emitted change tells about a comment. */
export interface CommentPayload {
  mentionedEmails?: string[];
  content?: string;
  commentAuthor?: string;
  commentInteractionEvent?: DocumentEventName;
}

/** One change on its way to the service and to everybody who has the document open. */
export interface EmittedChange {
  annotationType?: DocumentAnnotationType;
  action?: string;
  xfdfCommand?: XfdfCommand;
  comment?: CommentPayload;
  /** Mentioned people who haven't been notified yet. Without it, everybody whom the comment mentions. */
  newlyMentioned?: string[];
  imageRemoteId?: string;
  isSkipCheckRatingPrompt?: boolean;
  /** Of which pages the command speaks; without it, of those that are open now. */
  pageRevision?: number;
}

/** A comment that was drawn and still lacks its text. */
export interface CreatedComment {
  action: string;
  xfdfCommand: XfdfCommand;
  /** What was written already, when a reload came between. */
  text?: string;
  /** Of which pages the command speaks. */
  pageRevision?: number;
}

/** What the viewer screen lends to the panels inside it. A page index counts from 0, a page number from 1. */
export interface ViewerContextValue {
  /** In capitals, or empty. */
  roleOfDocument: string;
  setFlagHiddenForAnnotation(id: string, pageIndex: number, flagValue: boolean): Promise<unknown>;
  /** Ends when the service has it, or with false when it refuses. */
  emitAnnotation(change: EmittedChange): Promise<boolean>;
  removeAnnotation(id: string, pageNumber: number, option?: boolean): Promise<unknown>;
  /** Who can be mentioned. */
  suggestions: MentionCandidate[];
  /** Fetches them again: people may be invited while the document is open. With addresses, only once for each. */
  refreshSuggestions(missing?: string[]): void;
  importAnnotationCommand(command: XfdfCommand): Promise<unknown>;
  annotation?: CreatedComment;
  /** An empty id clears the selection. */
  selectAnnotation(id: string, pageIndex: number): Promise<unknown>;
  /** The id is needed only for a deleted reply, whose command names none. */
  saveUndoRedoValue(command: XfdfCommand, action: string, id?: string): Promise<unknown>;
  /** Tells whether it was done. */
  toggleResolveComment(root: AnnotationItem, isResolved: boolean): Promise<boolean>;
  /** Whether the user may comment here. Who may not is offered to ask for it. */
  checkCanComment(): boolean;
  /** Whether the user may change what this person wrote. */
  canChangeAnnotationOf(author: string): boolean;
  exportAnnotations(choice: { annotList: AnnotationReference[] }): Promise<XfdfCommand | undefined>;
  getTopToolbarBottomY(): Promise<number>;
  getMoreButtonFrame(): Promise<Frame>;
}

const nothing = async () => undefined;

/** Outside a viewer nothing can be done. */
export const emptyViewerContext: ViewerContextValue = {
  roleOfDocument: '',
  setFlagHiddenForAnnotation: nothing,
  emitAnnotation: async () => false,
  removeAnnotation: nothing,
  suggestions: [],
  refreshSuggestions: () => {},
  importAnnotationCommand: nothing,
  selectAnnotation: nothing,
  saveUndoRedoValue: nothing,
  toggleResolveComment: async () => false,
  checkCanComment: () => false,
  canChangeAnnotationOf: () => false,
  exportAnnotations: nothing,
  getTopToolbarBottomY: async () => 0,
  getMoreButtonFrame: async () => ({ x: 0, y: 0, width: 0, height: 0 }),
};

export const ViewerContext = createContext(emptyViewerContext);
