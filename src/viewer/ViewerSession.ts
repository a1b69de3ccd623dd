import { type ComponentType, createRef } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import type { RequestedThread } from '@/comments/panel/panelModes';
import { ObservableValue } from '@/platform/observableValue';
import { randomId } from '@/platform/randomId';
import { SerialQueue } from '@/platform/serialQueue';
import { startLoading } from '@/services/requests/loading';
import { dispatch } from '@/services/storeAccess';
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

/** Shared state of one open document. Ends when the viewer closes. */
export class ViewerSession {
  readonly viewer = createRef<DocumentViewOperations>();
  readonly signInSheet = createRef<ModalAuthenHandle>();
  /** Shown for features that need an account. Leads to `signInSheet`. */
  readonly signInPrompt = createRef<ModalSignInForEnhancedFeatureHandle>();
  /** Identifies this session's socket listeners, so that closing it late doesn't remove those of the next session. */
  readonly owner = `viewer-${randomId()}`;

  readonly password: ObservableValue<string | undefined>;
  readonly isCollaboratorSyncing = new ObservableValue(false);
  /** True while the edited file is being saved on the server. */
  readonly isStoring = new ObservableValue(false);
  readonly pages = new SharedPages();
  readonly lastChanges = new LastChanges();
  /** A new comment annotation that still needs its text. */
  readonly drawnComment = new ObservableValue<CreatedComment | undefined>(undefined);
  readonly requestedThread = new ObservableValue<RequestedThread | undefined>(undefined);
  /** The dialog opened from the menu. */
  readonly dialog = new ObservableValue<ViewerDialog | undefined>(undefined);
  /** The last choice in "Make a copy". */
  readonly copyTarget = new ObservableValue<MakeACopyOption>(MakeACopyOption.Tavix);
  /** New bookmarks that still need a name, by page number. */
  readonly pagesToName = new ObservableValue<number[] | undefined>(undefined);
  readonly mentionCandidates = new ObservableValue<MentionCandidate[]>([]);

  /** 0 until the document has loaded. */
  pageCount = 0;
  lastTool: string = NO_TOOL;
  isReloadPending = false;
  passwordPrompt: 'none' | 'open' | 'answered' = 'none';
  isPasswordApplied = false;
  hasAccessChanged = false;
  /**
   * Texts by annotation ID, for annotations missing in the store: not merged yet, or deleted and possibly restored by
   * undo.
   */
  readonly lastContents = new Map<string, string>();
  /** Changes that are sent once their image is uploaded, by annotation ID. */
  readonly pendingImageUploads = new Map<string, Promise<void>>();
  /** State of the file in a cloud drive. If it is out of date, closing the document may lose changes there. */
  driveCopy = { isBehind: () => false, finishSync: async () => true };
  /** True while the user waits for `finishSync`. No other prompt is shown then. */
  isLeaving = false;
  /** True once the stored annotations have been imported into the viewer. */
  hasImportedAnnotations = false;
  private readonly listeners: SocketRegistration[] = [];
  private openQueue = () => {};
  private readonly queue = new SerialQueue(
    new Promise<void>((resolve) => {
      this.openQueue = resolve;
    }),
  );
  private endWaiting = () => {};
  /** Resolves when the session ends. */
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

  /** Runs remote changes, and work that needs the page order to stay the same, one after the other. */
  readonly runExclusive = this.queue.run;

  /** Call this when the document is displayed with its stored annotations. */
  startQueue() {
    this.openQueue();
  }

  /** Subscribes to socket events until the session ends. */
  listen(listeners: Omit<SocketRegistration, 'owner'>[]) {
    const owned = listeners.map((listener) => ({ ...listener, owner: this.owner }));
    this.listeners.push(...owned);
    dispatch(addSocketsOn(owned));
  }

  /** Shows the loading overlay while the viewer processes the whole file. */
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
