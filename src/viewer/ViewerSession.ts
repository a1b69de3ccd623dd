import { createRef } from 'react';
import type { MentionCandidate } from '@/documents/documentsApi';
import { dispatch, getState } from '@/services/storeAccess';
import { addSocketsOn, removeSockets, type SocketRegistration } from '@/state/websocket/websocketSlice';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/viewerOperations';
import type { AnnotationItem, XfdfCommand } from '@/viewer-bridge/xfdf/annotationDetail';
import type { ViewerParams } from './opening/openingParams';
import type { CreatedComment } from './ViewerContext';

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
  /** Own changes of the last seconds by annotation, against which a colleague's are weighed. */
  readonly ownChanges = new Map<string, { xfdf: XfdfCommand; at: number }>();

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
