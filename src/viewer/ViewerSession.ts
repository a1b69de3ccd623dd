import { type ComponentType, createRef } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import type { RequestedThread } from '@/comments/panel/panelModes';
import { ObservableValue } from '@/platform/observableValue';
import { randomId } from '@/platform/randomId';
import { SerialQueue } from '@/platform/serialQueue';
import { startLoading } from '@/services/requests/loading';
import { dispatch, getState } from '@/services/storeAccess';
import type { ModalAuthenHandle } from '@/session/ModalAuthen';
import type { ModalSignInForEnhancedFeatureHandle } from '@/session/ModalSignInForEnhancedFeature';
import { setLoadingApp } from '@/state/app/appSlice';
import { addSocketsOn, removeSockets, type SocketRegistration } from '@/state/websocket/websocketSlice';
import { MakeACopyOption } from '@/transfer/ModalSelectMakeACopy';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/viewerOperations';
import type { CreatedComment } from '@/viewer-bridge/ViewerContext';
import { LastChanges } from './annotations/LastChanges';
import { createMergeSchedule } from './annotations/mergeSchedule';
import { SharedPages } from './collaboration/SharedPages';
import type { ViewerParams } from './openingParams';

export const NO_TOOL = 'unknown tool';

export type ViewerDialog = ComponentType<{ session: ViewerSession; onClosed: () => void }>;

/** One document open in the viewer: what its operations share, from the first drawing until the screen is gone. */
export class ViewerSession {
  readonly viewer = createRef<DocumentViewOperations>();
  readonly signInSheet = createRef<ModalAuthenHandle>();
  /** For what needs an account; it leads to the sheet. */
  readonly signInPrompt = createRef<ModalSignInForEnhancedFeatureHandle>();
  /** Names this session's socket listeners, so that one that closes late leaves those of the next alone. */
  readonly owner = `viewer-${randomId()}`;

  /** With which the document is open. */
  readonly password: ObservableValue<string | undefined>;
  readonly isCollaboratorSyncing = new ObservableValue(false);
  /** The file that was edited here is on its way to the service. */
  readonly isStoring = new ObservableValue(false);
  readonly pages = new SharedPages();
  readonly lastChanges = new LastChanges();
  /** Drawn last, and in want of a text. */
  readonly drawnComment = new ObservableValue<CreatedComment | undefined>(undefined);
  readonly requestedThread = new ObservableValue<RequestedThread | undefined>(undefined);
  /** What the menu has opened over the document, for as long as it shows. */
  readonly dialog = new ObservableValue<ViewerDialog | undefined>(undefined);
  /** Where "Make a copy" was last set to put it. */
  readonly copyTarget = new ObservableValue<MakeACopyOption>(MakeACopyOption.Tavix);
  /** Bookmarked just now, and in want of a name. */
  readonly pagesToName = new ObservableValue<number[] | undefined>(undefined);
  readonly mentionCandidates = new ObservableValue<MentionCandidate[]>([]);

  /** From the moment the document has loaded. */
  pageCount = 0;
  lastTool: string = NO_TOOL;
  isReloadPending = false;
  passwordPrompt: 'none' | 'open' | 'answered' = 'none';
  isPasswordApplied = false;
  hasAccessChanged = false;
  /** By annotation, for those that the store lacks: not yet merged, or removed and perhaps brought back by Undo. */
  readonly lastContents = new Map<string, string>();
  /** Changes that go out once their picture is stored, by mark. */
  readonly pendingImageUploads = new Map<string, Promise<void>>();
  /** For the copy in a cloud drive. While it is behind, closing the document may lose changes there. */
  driveCopy = { isBehind: () => false, finishSync: async () => true };
  /** The person waits for that, and is asked nothing else meanwhile. */
  isLeaving = false;
  /** The stored annotations are in the document. */
  hasImportedAnnotations = false;
  private readonly listeners: SocketRegistration[] = [];
  private openQueue = () => {};
  private readonly queue = new SerialQueue(
    new Promise<void>((resolve) => {
      this.openQueue = resolve;
    }),
  );
  private endWaiting = () => {};
  /** For who waits for news of the room: none comes after the end. */
  readonly hasEnded = new Promise<void>((resolve) => {
    this.endWaiting = resolve;
  });
  private stopLoading?: () => void;

  constructor(
    readonly params: ViewerParams,
    /** Writes annotation changes into the lists of the comment panels. */
    readonly merges = createMergeSchedule(),
  ) {
    this.password = new ObservableValue(params.passwordProps);
  }

  /** What others do, and what needs the pages to stay as they are meanwhile, happens one after the other. */
  readonly runExclusive = this.queue.run;

  /** The document shows, with all that was stored. */
  startQueue() {
    this.openQueue();
  }

  /** Hears live events until the end. */
  listen(listeners: Omit<SocketRegistration, 'owner'>[]) {
    const owned = listeners.map((listener) => ({ ...listener, owner: this.owner }));
    this.listeners.push(...owned);
    dispatch(addSocketsOn(owned));
  }

  /** The viewer works on the whole file, for which the app waits. */
  setBusy(isBusy: boolean) {
    if (isBusy) this.stopLoading ??= startLoading(setLoadingApp);
    else {
      this.stopLoading?.();
      this.stopLoading = undefined;
    }
  }

  end() {
    dispatch(removeSockets(this.listeners.splice(0)));
    this.merges.stop();
    this.endWaiting();
    this.setBusy(false);
  }
}

export const openedDocument = () => getState().document.documentDetail;
export const signedInUser = () => getState().authentication.currentUser;
