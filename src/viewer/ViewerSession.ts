import { createRef } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import { dispatch, getState } from '@/services/storeAccess';
import { addSocketsOn, removeSockets, type SocketRegistration } from '@/state/websocket/websocketSlice';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/viewerOperations';
import type { CreatedComment } from '@/viewer-bridge/ViewerContext';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { ViewerParams } from './opening/openingParams';

export const NO_TOOL = 'unknown tool';

/** What the session lets the screen show. */
export interface ViewerScreenActions {
  setIsFromSocket(isCollaboratorSyncing: boolean): void;
  setLoadingSyncThirdPartyFile(isSyncing: boolean): void;
  setPassword(password: string): void;
  /** Asks for the text of a comment that was drawn. */
  askForComment(comment: CreatedComment): void;
  openThread(kind: 'comments' | 'annotations', annotationId: string): void;
}

interface AnnotationChange extends AnnotationItem {
  isOwn: boolean;
  at: number;
}

/** One document open in the viewer: what its operations share, from the first drawing until the screen is gone. */
export class ViewerSession {
  readonly viewer = createRef<DocumentViewOperations>();
  /** With which the document is open. */
  password?: string;
  /** From the moment the document has loaded. */
  pageCount = 0;
  lastTool: string = NO_TOOL;
  mentionable: MentionCandidate[] = [];
  isReloadPending = false;
  passwordQuestion: 'none' | 'open' | 'answered' = 'none';
  isPasswordApplied = false;
  hasAccessChanged = false;
  /** Stamps that came in an import with their picture inside. */
  stampsAwaitingConversion: string[] = [];
  /** The stored annotations are in the document. */
  hasFirstImport = false;
  /** The last change of each annotation since the opening, made here or by a colleague. */
  private readonly changes = new Map<string, AnnotationChange>();

  private readonly listeners: SocketRegistration[] = [];

  constructor(
    readonly params: ViewerParams,
    /** Names this session's socket listeners, so that one that closes late leaves those of the next alone. */
    readonly owner: string,
    readonly screen: ViewerScreenActions,
    readonly scheduleMerge: (annotations: AnnotationItem[]) => void,
  ) {
    this.password = params.passwordProps;
  }

  noticeChange(annotationId: string, xfdf: XfdfCommand, isOwn: boolean) {
    this.changes.set(annotationId, { annotationId, xfdf, isOwn, at: Date.now() });
  }

  lastChange(annotationId: string) {
    return this.changes.get(annotationId);
  }

  allChanges() {
    return [...this.changes.values()];
  }

  /** Hears live events until `stopListening`. */
  listen(listeners: Omit<SocketRegistration, 'owner'>[]) {
    const owned = listeners.map((listener) => ({ ...listener, owner: this.owner }));
    this.listeners.push(...owned);
    dispatch(addSocketsOn(owned));
  }

  stopListening() {
    dispatch(removeSockets(this.listeners.splice(0)));
  }
}

export const openedDocument = () => getState().document.documentDetail;
export const signedInUser = () => getState().authentication.currentUser;
export const isSignedIn = () => Boolean(getState().authentication.accessToken);
