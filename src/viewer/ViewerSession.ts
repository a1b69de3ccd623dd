import { type ComponentType, createRef } from 'react';
import type { MentionCandidate } from '@/comments/commentsApi';
import type { AskedThread } from '@/comments/panel/panelModes';
import { randomId } from '@/platform/randomId';
import { cover } from '@/services/requests/covers';
import { dispatch, getState } from '@/services/storeAccess';
import type { ModalAuthenHandle } from '@/session/ModalAuthen';
import type { ModalSignInForEnhancedFeatureHandle } from '@/session/ModalSignInForEnhancedFeature';
import { setLoadingApp } from '@/state/app/appSlice';
import { addSocketsOn, removeSockets, type SocketRegistration } from '@/state/websocket/websocketSlice';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/viewerOperations';
import type { CreatedComment } from '@/viewer-bridge/ViewerContext';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import type { PlaceOf } from '@/xfdf/pageSteps';
import { createMergeSchedule } from './mergeSchedule';
import type { ViewerParams } from './opening/openingParams';
import { WatchedValue } from './watchedValue';

export const NO_TOOL = 'unknown tool';

export type ViewerDialog = ComponentType<{ session: ViewerSession; onClosed: () => void }>;

interface AnnotationChange extends AnnotationItem {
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
  readonly password: WatchedValue<string | undefined>;
  readonly isCollaboratorSyncing = new WatchedValue(false);
  /** The file that was edited here is on its way to the service. */
  readonly isStoring = new WatchedValue(false);
  /** Somebody has stored a newer file than the one on the screen. */
  isOutdated = false;
  /** Where the pages on the screen stand in a file into which others have merged theirs. */
  placeForOthers: PlaceOf = (pageIndex) => pageIndex;
  /** While a file is merged in here. The others go on with the pages as they were. */
  addingPages?: Promise<void>;
  /** Drawn last, and in want of a text. */
  readonly drawnComment = new WatchedValue<CreatedComment | undefined>(undefined);
  readonly askedThread = new WatchedValue<AskedThread | undefined>(undefined);
  /** What the menu has opened over the document, for as long as it shows. */
  readonly dialog = new WatchedValue<ViewerDialog | undefined>(undefined);
  /** Bookmarked just now, and in want of a name. */
  readonly pagesToName = new WatchedValue<number[] | undefined>(undefined);
  readonly mentionable = new WatchedValue<MentionCandidate[]>([]);

  /** From the moment the document has loaded. */
  pageCount = 0;
  lastTool: string = NO_TOOL;
  isReloadPending = false;
  passwordQuestion: 'none' | 'open' | 'answered' = 'none';
  isPasswordApplied = false;
  hasAccessChanged = false;
  /** Stamps that came in an import with their picture inside. */
  stampsAwaitingConversion: string[] = [];
  /** Changes that go out once their picture is stored, by mark. */
  readonly awaitingPicture = new Map<string, Promise<void>>();
  /** A file in a drive is being written: who leaves now may lose changes there. */
  isSyncing = () => false;
  /** An import that comes again brings them again. */
  readonly convertedStamps = new Set<string>();
  /** The stored annotations are in the document. */
  hasFirstImport = false;
  /** The last change of each annotation since the opening, made here or by a colleague. */
  private readonly changes = new Map<string, AnnotationChange>();

  private readonly listeners: SocketRegistration[] = [];
  private uncover?: () => void;

  constructor(
    readonly params: ViewerParams,
    private readonly merges = createMergeSchedule(),
  ) {
    this.password = new WatchedValue(params.passwordProps);
  }

  /** The comment panels hear of it, too. */
  scheduleMerge(annotations: AnnotationItem[]) {
    this.merges.schedule(annotations);
  }

  noticeChange(annotationId: string, xfdf: XfdfCommand, isOwn: boolean) {
    this.changes.set(annotationId, { annotationId, xfdf, isOwn, at: Date.now() });
  }

  /** Its last change doesn't count. */
  forgetChange(annotationId: string) {
    this.changes.delete(annotationId);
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
    if (isBusy) this.uncover ??= cover(setLoadingApp);
    else {
      this.uncover?.();
      this.uncover = undefined;
    }
  }

  end() {
    dispatch(removeSockets(this.listeners.splice(0)));
    this.merges.stop();
    this.setBusy(false);
  }
}

export const openedDocument = () => getState().document.documentDetail;
export const signedInUser = () => getState().authentication.currentUser;
