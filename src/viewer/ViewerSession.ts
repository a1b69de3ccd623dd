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
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { MapPageIndex, PageChange } from '@/xfdf/pageSteps';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { createMergeSchedule } from './collaboration/mergeSchedule';
import type { ViewerParams } from './opening/openingParams';

export const NO_TOOL = 'unknown tool';

/** "crossed": somebody else changed the pages first. "lost": nobody can say, but it isn't there. */
export type PageChangeOutcome = 'done' | 'conflict' | 'rejected' | 'lost';

export type ViewerDialog = ComponentType<{ session: ViewerSession; onClosed: () => void }>;

/** The last that was done to an annotation since the opening. */
export interface LastChange extends AnnotationItem {
  isOwn: boolean;
  at: number;
}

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
  /** The service has another content than the screen: what others do from here on is for those who load it anew. */
  isOutdated = false;
  /** Nobody has stored another file between the reading of the record and that of the file. */
  isFileVerified = false;
  /** Applied to the pages here since the opening. The viewer, should it have to start again, would get them without. */
  readonly pageChanges: PageChange[] = [];
  /** When the record was last asked for its page steps, and when it came. */
  recordReadAt = { start: 0, end: Date.now() };
  /** Page changes made here of which the service hasn't told yet, by their id. */
  readonly pendingPageChanges = new Map<string, (outcome: PageChangeOutcome) => void>();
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
  /** Stamps that came in an import with their picture inside. */
  stampsAwaitingConversion: string[] = [];
  /** By annotation, for those that the store lacks: not yet merged, or removed and perhaps brought back by Undo. */
  readonly lastContents = new Map<string, string>();
  /** Changes that go out once their picture is stored, by mark. */
  readonly pendingImageUploads = new Map<string, Promise<void>>();
  /** A file in a drive lacks something: who leaves now may lose changes there. */
  isSyncing = () => false;
  /** Writes it, if that can be done soon. */
  finishSyncing = async () => true;
  /** The person waits for that, and is asked nothing else meanwhile. */
  isLeaving = false;
  /** An import that comes again brings them again. */
  readonly convertedStamps = new Set<string>();
  /** The stored annotations are in the document. */
  hasImportedAnnotations = false;
  /** The last change of each annotation since the opening, made here or by a colleague. */
  private readonly changes = new Map<string, LastChange>();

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
    private readonly merges = createMergeSchedule(),
  ) {
    this.password = new ObservableValue(params.passwordProps);
  }

  /** The comment panels hear of it, too. */
  scheduleMerge(annotations: AnnotationItem[]) {
    this.merges.schedule(annotations);
  }

  /** Before the pages get other numbers. */
  flushMerges() {
    this.merges.write();
  }

  /** What others do, and what needs the pages to stay as they are meanwhile, happens one after the other. */
  readonly runExclusive = this.queue.run;

  /** The document shows, with all that was stored. */
  startQueue() {
    this.openQueue();
  }

  recordChange(annotationId: string, xfdf: XfdfCommand, isOwn: boolean) {
    this.changes.set(annotationId, { annotationId, xfdf, isOwn, at: Date.now() });
  }

  /** Its last change doesn't count. */
  forgetChange(annotationId: string) {
    this.changes.delete(annotationId);
  }

  /** They follow their pages; those on a page that is gone don't count. */
  moveChanges(mapPageIndex: MapPageIndex) {
    for (const change of this.allChanges()) {
      const xfdf = withNewPageNumber(change.xfdf, mapPageIndex);
      if (xfdf === undefined) this.forgetChange(change.annotationId);
      else change.xfdf = xfdf;
    }
  }

  lastChange(annotationId: string) {
    return this.changes.get(annotationId);
  }

  allChanges() {
    return [...this.changes.values()];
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
