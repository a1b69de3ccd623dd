import { createContext } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import type { DocumentDetail } from '@/state/document/documentState';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { PageChange } from '@/xfdf/pageSteps';
import type { DocumentAnnotationType, DocumentEventName } from '@/xfdf/xfdfVocabulary';
import type { AnnotationReference, Frame } from './document-view/messages';

/** Details of a comment that are sent with its change. */
export interface CommentPayload {
  mentionedEmails?: string[];
  content?: string;
  commentAuthor?: string;
  commentInteractionEvent?: DocumentEventName;
}

/** An annotation change before it is sent to the server. */
export interface EmittedChange {
  annotationType?: DocumentAnnotationType;
  action?: string;
  xfdfCommand?: XfdfCommand;
  comment?: CommentPayload;
  /** People to notify. By default, everyone mentioned in the comment. */
  newlyMentioned?: string[];
  imageRemoteId?: string;
  isSkipCheckRatingPrompt?: boolean;
  /** Revision to which the command's page number refers. By default, the current one. */
  pageRevision?: number;
}

/** A new comment annotation that still needs its text. */
export interface CreatedComment {
  action: string;
  xfdfCommand: XfdfCommand;
  /** Text that was restored after a reload. */
  text?: string;
  /** Revision to which the command's page number refers. */
  pageRevision?: number;
  /** Returns the page changes that were applied here after it was drawn. */
  changesSince?: () => PageChange[];
}

/** Functions of the viewer screen for the components in it. A page index starts at 0, a page number at 1. */
export interface ViewerContextValue {
  document: DocumentDetail;
  /** In upper case, or empty. */
  roleOfDocument: string;
  setFlagHiddenForAnnotation(id: string, pageIndex: number, flagValue: boolean): Promise<unknown>;
  /** Resolves to false if the server rejects the change. */
  emitAnnotation(change: EmittedChange): Promise<boolean>;
  removeAnnotation(id: string, pageNumber: number, option?: boolean): Promise<unknown>;
  /** People who can be mentioned. */
  suggestions: MentionCandidate[];
  /**
   * Reloads `suggestions`, because people may be invited while the document is open. Looks up each missing email only
   * once.
   */
  refreshSuggestions(missing?: string[]): void;
  importAnnotationCommand(command: XfdfCommand): Promise<unknown>;
  annotation?: CreatedComment;
  /** An empty ID clears the selection. */
  selectAnnotation(id: string, pageIndex: number): Promise<unknown>;
  /** Only needed for a deleted reply, because its command has no `name` attribute with the ID. */
  saveUndoRedoValue(command: XfdfCommand, action: string, id?: string): Promise<unknown>;
  /** Resolves to false if the comment no longer exists or the server rejects the change. */
  toggleResolveComment(root: AnnotationItem, isResolved: boolean): Promise<boolean>;
  /** If the user can't comment, this offers to request the permission. */
  checkCanComment(): boolean;
  /** True if the user can change annotations of this author. */
  canChangeAnnotationOf(author: string): boolean;
  exportAnnotations(choice: { annotList: AnnotationReference[] }): Promise<XfdfCommand | undefined>;
  getTopToolbarBottomY(): Promise<number>;
  getMoreButtonFrame(): Promise<Frame>;
}

const nothing = async () => undefined;

/** Default outside a viewer. */
export const emptyViewerContext: ViewerContextValue = {
  document: {},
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
